// What the areas of the three restaurants share: floors and walls, seated guests, and the dishes' places.
const { W, light, dark, box, shape, line, oval } = require('./art');

// Indoors everything is a little larger than in the open, since the clock runs.
const LARGE = 1.25,
  DISH_SIZE = 40;

// Rectangles of w by h that fill [x, y, width, height] and are cut at its edges. `shift` moves every other row.
function tiles([x, y, width, height], w, h, colorAt, { gap = 0, shift = 0 } = {}) {
  let drawing = '';
  for (let row = 0; row * h < height; row++)
    for (let column = 0, left = row % 2 ? -shift : 0; left < width; column++, left += w) {
      const from = Math.max(0, left),
        wide = Math.min(width, left + w) - from - gap,
        high = Math.min(h, height - row * h) - gap;
      if (wide > 0) drawing += box(x + from, y + row * h, wide, high, gap, colorAt(column, row));
    }
  return drawing;
}

// A house without its roof: the back wall from `top` down to `foot`, the floors, and the side walls down to `front`.
function house({ top, foot, front, wall, trim, floors, onWall = '' }) {
  const side = x =>
    box(x, top - 12, 20, front - top + 12, 6, trim) + box(x + 13, top, 7, front - top, 3, dark(trim, 0.14));
  return [
    'painted',
    box(50, top + 10, 1004, front - top, 14, W.shadow, 'opacity=".2"') +
      floors +
      oval(400, (foot + front) / 2, 380, 330, 'url(#sun)', 'opacity=".3"') +
      box(50, top, 980, foot - top, 0, wall) +
      onWall +
      box(50, foot - 10, 980, 10, 0, dark(trim, 0.1)) +
      box(50, foot, 980, 16, 0, W.shadow, 'opacity=".14"') +
      box(56, foot, 16, front - foot, 0, W.shadow, 'opacity=".12"') +
      box(36, top - 14, 1008, 22, 8, trim) +
      line(`M48 ${top - 8}H1030`, light(trim, 0.45), 3) +
      side(36) +
      side(1024),
  ];
}
const wallWindow = (x, y, frame, radius = 8) =>
  box(x - 42, y, 84, 62, radius, frame) +
  box(x - 36, y + 6, 72, 50, radius - 3, W.sky) +
  shape(`M${x - 20} ${y + 56}l26-50h14l-26 50Z`, '#FFFFFF', 'opacity=".4"') +
  line(`M${x} ${y + 4}v54`, frame, 4);

const figure = (kind, x, y, seed, look = {}, depth) => [kind, x, y, { seed, ...look }, LARGE, depth];
const guest = (x, y, seed, look, depth) => figure('person', x, y, seed, look, depth);
const seated = (x, y, seed, look, depth) => guest(x, y, seed, { pose: 'bench', ...look }, depth);
// Something small that lies on the furniture whose foot is at `depth`.
const upon = (kind, x, y, depth, look = {}) => [kind, x, y, look, 1, depth + 0.5];

// A round table with a chair on each side. A seed puts a guest on that chair.
const tableForTwo = (x, y, cloth, chairs, seeds, looks = []) => [
  ['roundTable', x, y, cloth],
  ...[-1, 1].flatMap((side, i) => [
    ['chair', x + side * 70, y - 8, { a: chairs }],
    ...(seeds[i]
      ? [seated(x + side * 70, y - 6, seeds[i], looks[i]), upon('emptyPlate', x + side * 33, y - 36, y)]
      : []),
  ]),
];

// The rows of the items. A place is [x, y of the foot, the foot of what it lies on]. The dishes take turns.
const serve = (dishes, places) =>
  places.map(([x, y, on], i) => [dishes[i % dishes.length], x, y, DISH_SIZE, 1, on ? on + 1 : y]);

module.exports = { LARGE, tiles, house, wallWindow, figure, guest, seated, upon, tableForTwo, serve };
