// What appears on maps beside the items. These are pictures of the interface, so that they show on every world.
const { C, shape, line, circle, oval, box, at } = require('./art');

const star = [...Array(10)]
  .map((_, i) => {
    const radius = i % 2 ? 13 : 28,
      angle = (i * Math.PI) / 5;
    return `${i ? 'L' : 'M'}${(radius * Math.sin(angle)).toFixed(1)} ${(-radius * Math.cos(angle)).toFixed(1)}`;
  })
  .join('');
const filled = (outline, color) => shape(outline, color, `stroke="${color}" stroke-width="5" stroke-linejoin="round"`);

const coin = (deep, middle, face, light) =>
  circle(3, 5, 56, deep) +
  circle(0, -2, 56, face) +
  circle(0, -2, 43, middle) +
  at(1, 2, filled(star + 'Z', deep)) +
  at(0, -1, filled(star + 'Z', light)) +
  line('M-46-20A49 49 0 0 1-14-49', light, 6);

const horn =
  shape('M-34 14C-66 10-70-28-52-56C-52-32-44-20-26-16Z', '#D9BE8E') +
  shape('M-36 6C-62 0-66-30-52-56C-52-32-44-20-26-16Z', '#FFF4D8') +
  line('M-42 11L-33-16', C.marigoldDeep, 8);
const helmet =
  horn +
  `<g transform="scale(-1 1)">${horn}</g>` +
  shape('M-42 30C-44-46 44-46 42 30Z', '#566F94') +
  shape('M-42 30C-44-42 30-46 30 30Z', '#86A3C4') +
  line('M-30 6Q-28-10-17-17', '#DCEBF7', 6) +
  box(-7, -32, 14, 56, 6, C.marigold) +
  box(-8, 30, 16, 28, 7, C.marigoldDeep) +
  box(-48, 22, 96, 22, 9, C.marigoldDeep) +
  box(-48, 18, 96, 20, 9, C.marigold) +
  [-36, -18, 0, 18, 36].map(x => oval(x, 28, 3.5, 3.5, '#FFF4D8')).join('');

module.exports = ({ picture }) => {
  picture('pickup-coin', coin('#BC6F00', '#F2A91A', '#FFCF3F', '#FFF3A6'), 128);
  picture('pickup-coin-grey', at(0, 0, coin('#5E5A66', '#A5A2AC', '#CFCDD4', '#FAF9FC'), 0.5), 64);
  picture('pickup-vikings', helmet, 128);
};
