// Pictures of the publisher's start screen and popups. The game shows a popup's illustration if there is one named
// "publisher-<popup type>gameimage".
const { C, item, circle, box, shape, line, at } = require('./art'),
  U = require('./ui');

const illustrations = {
  tos: 'scroll',
  vppa: 'clapper-board',
  ccpa: 'megaphone',
  gdpr: 'shield',
  blocked: 'construction',
  forceupdate: 'rocket',
  ageblocked: 'birthday-cake',
  pin: 'key',
  error: 'warning',
  alert: 'bell',
  networkoffline: 'satellite-antenna',
  collectibles: 'wrapped-gift',
  social: 'love-letter',
};

// Plain symbols for what is shared on each social network.
const stroke = d => line(d, C.white, 8);
const networks = {
  photos: [
    C.coral,
    stroke('M-32-20H32V26H-32ZM-12-20L-7-29H7L12-20') + stroke('M-12 3a12 12 0 1 0 24 0a12 12 0 1 0-24 0'),
  ],
  friends: [
    C.lagoon,
    circle(-14, -14, 12, C.white) + circle(17, -9, 10, C.white) + stroke('M-32 27Q-14-3 4 27ZM15 13Q28 10 33 27H17'),
  ],
  videos: [C.plum, stroke('M-32-24H32V24H-32Z') + shape('M-9-13L15 0L-9 13Z', C.white)],
  forum: [C.leaf, stroke('M-31-25H31V15H-2L-17 30V15H-31ZM-15-11H15M-15 2H5')],
};

// A paper lantern over the studio's name.
const studioLogo =
  at(
    0,
    -110,
    circle(0, 0, 150, C.marigold, 'opacity=".1"') +
      circle(0, 0, 118, C.marigold, 'opacity=".14"') +
      line('M-22-96a22 24 0 0 1 44 0', C.paper, 9) +
      shape('M-42-76C-102-52-102 52-42 76H42C102 52 102-52 42-76Z', C.marigold) +
      shape('M-20-76C-52-44-52 44-20 76H20C52 44 52-44 20-76Z', C.marigoldLight) +
      shape('M0-36Q5-5 28 0Q5 5 0 36Q-5 5-28 0Q-5-5 0-36Z', C.white) +
      box(-48, -96, 96, 24, 10, C.coral) +
      box(-48, 72, 96, 24, 10, C.coral),
  ) + U.text(0, 120, 'Vantide', 150, { fill: C.paper });

const publisherLogo =
  [C.coral, C.marigold, C.lagoonLight]
    .map((color, i) => box(-172 + i * 26, 8 - i * 18, 18, 22 + i * 18, 8, color))
    .join('') + U.text(-84, 4, 'tembla', 80, { fill: C.white, anchor: 'start' });

// White faces, which the game tints with the colours of a remote style.
U.faces['popup-blank'] = ['#FFFFFF', '#C8C8C8', ...U.faces.popup.slice(2)];
U.ribbons.blank = ['#FFFFFF', '#B4B4B4'];
const blankFaces = {
  'popup-blank': [316, 316, U.face('popup-blank', 0, 0, 316, 316), { inset: [16, 16, 16, 26] }],
  'ribbon-blank': [300, 116, U.ribbonFace(150, 0, 300, 'blank'), { inset: [40, 0, 40, 7], flat: true }],
};

// Adds the pictures with the functions of interface.js.
module.exports = ({ face, picture }) => {
  for (const name in blankFaces) face(name, ...blankFaces[name]);
  for (const [type, name] of Object.entries(illustrations))
    picture(`publisher-${type}gameimage`, item(name, 0, 64, 128, { flat: true }), 128);
  picture('publisher-consent', item('cookie', 0, 64, 128, { flat: true }), 128);
  for (const [name, [color, symbol]] of Object.entries(networks))
    picture(`publisher-${name}`, circle(0, 0, 62, C.white) + circle(0, 0, 56, color) + symbol, 128);
  picture('publisher-studio-logo', studioLogo, 560, 520);
  picture('publisher-logo', publisherLogo, 360, 100);
  picture('icon-shield', line('M0-19L16-13V0Q16 13 0 20Q-16 13-16 0V-13Z', C.white, 6.5), 48);
  picture('icon-copy', line('M-6-6H16V17H-6ZM-16 7V-17H6', C.white, 6), 48);
  picture('icon-silent', line('M-19-6H-11L-1-15V15L-11 6H-19ZM10-6L21 6M21-6L10 6', C.white, 6), 48);
  picture('icon-still', line('M-9-17H9V17H-9ZM-19 17L19-17', C.white, 6), 48);
};
