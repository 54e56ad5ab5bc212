// The store: packs of boosters and tickets, the rays of its banners and the pattern behind its cards.
const { light, dark, circle, oval, box, shape, line, at } = require('./art'),
  pictures = require('./pictures');

const WOOD = '#C48A58',
  WICKER = '#E0AF7C';

const thing = (name, x, y, size, turn = 0) =>
  `<g transform="translate(${x} ${y}) rotate(${turn})">${pictures[name](0, 0, size)}</g>`;
const sparkle = (x, y, size, color = '#FFF3A6') =>
  at(x, y, shape('M0-10Q1.5-1.5 10 0Q1.5 1.5 0 10Q-1.5 1.5-10 0Q-1.5-1.5 0-10Z', color), size / 10);
const shadow = width => oval(0, 56, width, 7, 'url(#soft)', 'opacity=".4"');

// Three things in a basket.
const basket = name =>
  shadow(52) +
  oval(0, 14, 47, 9, dark(WICKER, 0.5)) +
  thing(name, -28, -6, 52, -16) +
  thing(name, 28, -6, 52, 16) +
  thing(name, 0, -16, 66) +
  shape('M-46 18H46L38 48Q36 56 27 56H-27Q-36 56-38 48Z', WICKER) +
  shape('M-46 18H46L43 29H-43Z', dark(WICKER, 0.2)) +
  line('M-40 36H40M-37 46H37', dark(WICKER, 0.22), 2) +
  line('M-26 24L-22 54M-9 24L-8 54M9 24L8 54M26 24L22 54', dark(WICKER, 0.14), 2) +
  box(-51, 14, 102, 12, 6, light(WICKER, 0.3)) +
  sparkle(-46, -40, 7) +
  sparkle(44, -44, 5);

// Five things in a crate, with the first of them on its label.
const crate = ([front, left = front, right = front]) =>
  shadow(62) +
  box(-52, 2, 104, 16, 4, dark(WOOD, 0.5)) +
  thing(right, -20, -36, 46, -10) +
  thing(left, 21, -37, 46, 12) +
  thing(left, -37, -10, 48, -18) +
  thing(right, 37, -10, 48, 18) +
  thing(front, 0, -14, 56) +
  box(-54, 10, 108, 46, 5, WOOD) +
  line('M-52 27H52M-52 41H52', dark(WOOD, 0.25), 1.8) +
  [-56, 43].map(x => box(x, 10, 13, 47, 4, dark(WOOD, 0.2)) + circle(x + 6.5, 48, 2, WICKER)).join('') +
  box(-58, 8, 116, 10, 5, WICKER) +
  circle(0, 37, 16, '#FFF9EC') +
  thing(front, 0, 37, 23) +
  sparkle(-53, -46, 7) +
  sparkle(54, -48, 6);

// They spread from behind the product's picture.
const rays = [...Array(18)]
  .map((_, i) => {
    const end = angle => `${(190 + 900 * Math.cos(angle)).toFixed(1)} ${(175 + 900 * Math.sin(angle)).toFixed(1)}`,
      from = (i * Math.PI) / 9;
    return `M190 175L${end(from)}L${end(from + Math.PI / 18)}Z`;
  })
  .join('');
const fade =
  '<radialGradient id="fade" gradientUnits="userSpaceOnUse" cx="190" cy="175" r="620">' +
  '<stop offset="0" stop-color="#FFFFFF" stop-opacity=".26"/><stop offset="1" stop-color="#FFFFFF" stop-opacity=".02"/>' +
  '</radialGradient>';

// White, to be tinted. It repeats.
const pattern =
  sparkle(40, 40, 16, '#FFFFFF') +
  sparkle(130, 130, 11, '#FFFFFF') +
  circle(132, 44, 5, '#FFFFFF') +
  circle(42, 134, 9, 'none', 'stroke="#FFFFFF" stroke-width="4"');

module.exports = ({ picture, scene }) => {
  const tickets = Object.keys(pictures).filter(name => name.startsWith('ticket-'));
  for (const name of ['compass', 'lantern', 'darts', 'magnifier', 'hourglass', ...tickets]) {
    picture('pack-' + name, basket(name), 128);
    picture('crate-' + name, crate([name]), 128);
  }
  picture('crate-mix', crate(['compass', 'magnifier', 'hourglass']), 128);
  scene('store-rays', fade + shape(rays, 'url(#fade)'), 880, 350);
  scene('store-pattern', pattern, 180, 180);
};
