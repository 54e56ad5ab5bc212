// The picture of the jumble on its card and in its popups: a heap of its items. The template gives the background.
const { item } = require('./art');

const heap = [
  ['guitar', -150, -4, 92, -12],
  ['red-apple', -68, -16, 72, 8],
  ['parrot', 8, -6, 88, 0],
  ['doughnut', 88, -18, 72, -8],
  ['tulip', 158, -8, 80, 14],
  ['soccer-ball', -156, 82, 70, 0],
  ['teddy-bear', -76, 88, 92, -6],
  ['carrot', 4, 84, 76, 6],
  ['tractor', 82, 82, 88, 0],
  ['lollipop', 162, 86, 74, 10],
];

module.exports = ({ picture }) => {
  const drawing = heap.map(([name, x, y, size, turn]) => item(name, x, y, size, { flat: true, turn })).join('');
  picture('jumble-card', drawing, 400, 190);
};
