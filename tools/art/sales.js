// The headers of the offers and of the no-ads popup, and the pictures of their products.
const { C, item, shape, circle, oval, box, at, light, dark, rng } = require('./art'),
  pictures = require('./pictures');

const WIDTH = 860,
  HEIGHT = 340;

// An illustration or a picture of pictures.js, centred on x, y.
const thing = (name, x, y, size, turn = 0) =>
  `<g transform="translate(${x} ${y}) rotate(${turn})">${
    pictures[name] ? pictures[name](0, 0, size) : item(name, 0, size / 2, size, { flat: true })
  }</g>`;

const rays = (x, color) =>
  [...Array(14)]
    .map((_, i) => {
      const edge = angle => `${(x + 900 * Math.cos(angle)).toFixed(0)} ${(900 * Math.sin(angle)).toFixed(0)}`,
        from = (i * Math.PI) / 7;
      return shape(`M${x} 0L${edge(from)}L${edge(from + Math.PI / 14)}Z`, color);
    })
    .join('');

const sparkle = (x, y, size, color) => at(x, y, shape('M0-10Q1-1 10 0Q1 1 0 10Q-1 1-10 0Q-1-1 0-10Z', color), size);
const flake = (x, y, size, color) => circle(x, y, size * 4, color);

function header(color, things, { focus = 0, speck = sparkle, specks = C.marigoldLight, ground } = {}) {
  const random = rng(7),
    frame = fill => box(-WIDTH / 2, -HEIGHT / 2, WIDTH, HEIGHT, 40, fill),
    scattered = [...Array(speck === flake ? 46 : 16)]
      .map((_, i, all) =>
        speck(((i + random()) / all.length - 0.5) * 820, (random() - 0.6) * 260, 0.7 + random(), specks),
      )
      .join('');
  return (
    `<clipPath id="header">${frame(C.white)}</clipPath><g clip-path="url(#header)">` +
    frame(color) +
    rays(focus, light(color, 0.1)) +
    circle(focus, 0, 150, light(color, 0.2)) +
    scattered +
    oval(0, 215, 620, 105, ground || dark(color, 0.25)) +
    things.map(row => thing(...row)).join('') +
    '</g>'
  );
}

const headers = {
  'starter-pack': header(C.coral, [
    ['no-ads', -285, 0, 190, -10],
    ['compass', 300, -45, 130, 12],
    ['magnifier', 205, 40, 130],
    ['gift', 0, -12, 250],
    ['coins-2', -150, 60, 140],
  ]),
  starter: header(C.lagoon, [
    ['mode-classic', -270, -25, 170, -12],
    ['compass', 235, -40, 150, 10],
    ['backpack', 0, -12, 250],
    ['coins-3', -160, 50, 150],
    ['magnifier', 160, 50, 120],
  ]),
  pro: header(C.plum, [
    ['darts', -310, -55, 130, -8],
    ['lantern', 300, -70, 140, 8],
    ['bag-3', -190, 35, 190],
    ['coins-3', 180, 40, 170],
    ['crown', 0, -25, 250],
  ]),
  'black-friday': header('#3A2A4E', [
    ['balloon', -340, -60, 150, -12],
    ['label', 290, -65, 140, 10],
    ['gift', -200, 35, 160, -6],
    ['bag-2', 185, 35, 170],
    ['bags', 0, -15, 250],
  ]),
  // The game shows the next world in its right half.
  'almost-there': header(
    C.leaf,
    [
      ['chequered-flag', -150, -35, 200, 6],
      ['magnifier', -280, 20, 200],
      ['compass', -90, 85, 110, 8],
    ],
    { focus: -200 },
  ),
  'no-ads': header(
    '#4FB0DE',
    [
      ['sun', 320, -85, 120],
      ['palm-tree', -320, 10, 230],
      ['tropical-drink', -185, 75, 110],
      ['umbrella-on-ground', 235, 45, 190],
      ['no-ads', 0, -10, 280],
    ],
    { specks: C.white, ground: '#F9E3B4' },
  ),
  winter: header(
    '#35719A',
    [
      ['christmas-tree', -300, 5, 250],
      ['gift', -175, 85, 110, -6],
      ['snowman-without-snow', 260, 25, 220],
      ['no-ads', 0, -10, 280],
    ],
    { speck: flake, specks: C.white, ground: C.white },
  ),
};

const noAdsWith = extra => thing('no-ads', -9, -9, 122) + thing(extra, 30, 30, 68);
const products = {
  'no-ads-days': noAdsWith('hourglass'),
  'no-ads-maps': noAdsWith('mode-classic'),
  'no-ads-bundle': noAdsWith('gift'),
  backpack: thing('backpack', 0, 0, 128),
  crown: thing('crown', 0, 0, 128),
  lifebuoy: thing('ring-buoy', 0, 0, 128),
};

module.exports = ({ picture }) => {
  for (const name in headers) picture('sale-header-' + name, headers[name], WIDTH, HEIGHT);
  for (const name in products) picture('sale-' + name, products[name], 128);
};
