// The pictures of the development server's offer: node offer.js. Its texts and positions are in tools/server/answers.json.
const path = require('path'),
  { save } = require('./save'),
  { item, circle, svg } = require('./art'),
  { effect } = require('./effects'),
  U = require('./ui'),
  { C } = U;

const drawing = (width, height, body) => () => svg(width, height, `<defs>${U.filters}</defs>${body}`);

const contents = ['magnifying-glass-tilted-left', 'compass', 'hourglass-done']
  .map((name, i) => {
    const x = 270 + i * 230;
    return circle(x, 700, 78, C.plumLight, 'opacity=".5"') + item(name, x, 758, 118, { flat: true });
  })
  .join('');

const panel =
  U.face('popup', 50, 90, 900, 1120) +
  U.face('offer', 100, 180, 800, 690) +
  '<clipPath id="stage"><rect x="100" y="180" width="800" height="680" rx="40"/></clipPath>' +
  `<g clip-path="url(#stage)" opacity=".4">${effect('rays', 500, 410, 1.3, C.plumLight)}</g>` +
  item('treasure-chest', 500, 600, 390) +
  contents +
  U.sticker(820, 230) +
  U.ribbonFace(500, 32, 750);

save(path.join(__dirname, '../server/files'), {
  'offer-dimmer': drawing(16, 16, U.dimmer),
  'offer-panel': drawing(1000, 1240, panel),
  'offer-coins': drawing(
    420,
    160,
    U.buttonFace(20, 16, 380, 128, 'primary') + item('coin', 135, 110, 70, { flat: true }),
  ),
  'offer-videos': drawing(
    420,
    160,
    U.buttonFace(20, 16, 380, 128, 'second') + item('clapper-board', 170, 110, 72, { flat: true }),
  ),
  'offer-close': drawing(140, 140, U.round(70, 62, 44, ['close'], { kind: 'joy' })),
});
