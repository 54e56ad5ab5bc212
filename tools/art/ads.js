// Pictures of the test ads, of the ad breaks and of the games that the panel promotes. All products are made up.
const { C, item, circle, oval, box, shape, line, at } = require('./art'),
  U = require('./ui');

const figure = (name, x, y, size, turn = 0) =>
  `<g transform="rotate(${turn} ${x} ${y})">${item(name, x, y + size / 2, size, { flat: true })}</g>`;
const brand = (x, y, name, size, edge) => U.text(x, y, name, size, { fill: C.white, edge });
const testMark = (x, y, size) =>
  box(x - size * 2.2, y - size * 0.7, size * 4.4, size * 1.4, size * 0.7, C.plumDeep) +
  U.text(x, y, 'Test ad', size, { fill: C.white });
const sparkle = (x, y, r, color = C.white) =>
  at(x, y, shape(`M0 ${-r}Q0 0 ${r} 0Q0 0 0 ${r}Q0 0 ${-r} 0Q0 0 0 ${-r}Z`, color));
const halo = (x, y, r) => circle(x, y, r, C.white, 'opacity=".18"') + circle(x, y, r * 0.76, C.white, 'opacity=".25"');

const products = {
  lemonade: { name: 'Sunny Sip', hue: 'marigold', main: 'tropical-drink', side: 'lemon' },
  boots: { name: 'Puddlehop', hue: 'lagoon', main: 'hiking-boot', side: 'droplet' },
  cocoa: { name: 'Moonbean', hue: 'plum', main: 'hot-beverage', side: 'crescent-moon' },
};
const ground = (w, h, r, hue) => box(-w / 2, -h / 2, w, h, r, C[hue]);

// The game shows it at twice this size.
const poster = ({ name, hue, main, side }) =>
  ground(400, 460, 28, hue) +
  halo(0, -50, 165) +
  figure(main, 0, -50, 220) +
  figure(side, -135, 45, 76, -16) +
  figure(side, 138, -150, 60, 18) +
  sparkle(-140, -160, 20) +
  sparkle(145, 40, 15) +
  brand(0, 165, name, 66, C[hue + 'Deep']);

const banner = ({ name, hue, main, side }) =>
  ground(900, 130, 24, hue) +
  halo(-340, 0, 62) +
  figure(main, -340, 0, 104) +
  brand(-70, 0, name, 72, C[hue + 'Deep']) +
  figure(side, 170, 0, 72, 14) +
  testMark(345, 0, 32);

const wideBoard = ({ name, hue, main }) =>
  ground(360, 200, 12, hue) +
  halo(-100, 0, 78) +
  figure(main, -100, 0, 120) +
  brand(72, -22, name, 40, C[hue + 'Deep']) +
  testMark(72, 42, 24);

const tallBoard = ({ name, hue, main }) =>
  ground(200, 300, 12, hue) +
  halo(0, -55, 84) +
  figure(main, 0, -55, 125) +
  brand(0, 60, name, 36, C[hue + 'Deep']) +
  testMark(0, 114, 24);

// A sponsor's sign in the scenery. It stands on 0, 0.
const sign = ({ name, hue, side }) =>
  oval(0, 0, 46, 9, C.plumDeep, 'opacity=".18"') +
  line('M-32 0V-40M32 0V-40', '#A9713F', 7) +
  box(-58, -104, 116, 72, 10, '#A9713F') +
  box(-53, -99, 106, 62, 7, C[hue]) +
  figure(side, 0, -80, 32) +
  brand(0, -51, name, 20, C[hue + 'Deep']);

const praise = (main, hue) =>
  circle(0, 0, 112, C[hue + 'Light'], 'opacity=".45"') +
  figure(main, 0, 0, 180) +
  sparkle(-150, -50, 26, C.marigold) +
  sparkle(146, -70, 18, C.coral) +
  sparkle(140, 56, 28, C.lagoon) +
  sparkle(-132, 66, 15, C.leaf);

const marker = `<g stroke="${C.white}" stroke-width="7" stroke-linejoin="round" paint-order="stroke">${shape('M0-22L26 18H-26Z', C.coral)}</g>`;

// Adds the pictures with the functions of interface.js.
module.exports = ({ picture }) => {
  for (const id in products) picture('ad-' + id, poster(products[id]), 400, 460);
  picture('ad-banner', banner(products.boots), 900, 130);
  picture('ad-board-wide', wideBoard(products.lemonade), 360, 200);
  picture('ad-board-tall', tallBoard(products.cocoa), 200, 300);
  picture('ad-sponsor-sign', sign(products.lemonade));
  picture('break-applause', praise('clapping-hands', 'marigold'), 360, 230);
  picture('break-party', praise('party-popper', 'lagoon'), 360, 230);
  picture('break-medal', praise('sports-medal', 'marigold'), 360, 230);
  picture('multiplier-marker', marker, 64, 52);
  for (const name of ['rabbit', 'carrot', 'flying-saucer', 'ringed-planet'])
    picture('promo-' + name, figure(name, 0, 0, 128), 128);
};
