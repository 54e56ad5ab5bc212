// The players' avatars: round portraits in a frame of 128 units around 0, 0. The head's centre is at 0, -4.
const { C, light, dark, circle, oval, box, shape, line, at, item } = require('./art');

const [FAIR, WARM, TAN, BROWN, DEEP] = ['#FFD9B8', '#FBCBA2', '#E2A777', '#A87250', '#80543C'];
const [CHESTNUT, BLACK, BLOND, GINGER, GREY] = ['#5A3A2E', '#2F2633', '#E8B04F', '#C9572F', '#E9E0DA'];
const WHITE = '#FFFFFF',
  NAVY = '#35508A',
  PINK = '#E86A9A',
  GOLD = '#FFC53D',
  EYE = '#3A2A3A';
const both = drawing => drawing + at(0, 0, drawing, 1, true);

// Each style has what lies behind the head and what lies on it.
const fringe = color =>
  shape('M-29-2Q-33-38 0-38T29-2Q24-20 5-22Q-18-21-29-2Z', color) +
  shape('M-24-16Q-20-32 0-33Q-16-28-20-18Z', light(color, 0.35));
const parted = color => both(shape('M1-38Q-33-38-29 0Q-10-10 1-28Z', color));
const hairStyles = {
  none: () => ['', ''],
  short: color => ['', fringe(color)],
  bob: color => [
    box(-35, -36, 70, 62, 26, dark(color, 0.15)),
    shape('M-30-6Q-32-38 0-38T30-6Q28-17 22-17H-22Q-28-17-30-6Z', color),
  ],
  long: color => [box(-35, -38, 70, 92, 30, dark(color, 0.15)), parted(color)],
  bun: color => [circle(0, -43, 13, dark(color, 0.12)), parted(color)],
  puffs: color => [both(circle(-31, -30, 16, color)), parted(color)],
  braids: color => [both([10, 22, 34, 46].map(y => circle(-31, y, 8, color)).join('')), parted(color)],
  curls: color => [
    [...Array(9)]
      .map((_, i) => circle(31 * Math.cos(2.7 + i * 0.5), -10 + 30 * Math.sin(2.7 + i * 0.5), 15, color))
      .join(''),
    [-18, -6, 6, 18].map(x => circle(x, -29 + Math.abs(x) / 4, 10, color)).join(''),
  ],
  spikes: color => [
    '',
    shape('M-29-4L-34-30-23-28-21-46-9-37 1-53 10-37 23-45 23-28 34-29 29-4Q22-21 0-21T-29-4Z', color),
  ],
};

const dome = (color, top = -50) => shape(`M-29-20Q-29 ${top} 0 ${top}T29-20Z`, color);
const brimmed = (color, band) =>
  oval(0, -21, 46, 9, dark(color, 0.14)) + dome(color) + line('M-26-25Q0-20 26-25', band, 6);
const glasses = (color, glass = 'none') =>
  both(circle(-11, -2, 9, glass, `stroke="${color}" stroke-width="2.6"`)) + line('M-2-3H2', color, 2.6);
const beard = color =>
  shape('M-27 0Q-30 36 0 38T27 0Q22 12 12 9Q0 4-12 9Q-22 12-27 0Z', color) + line('M-5 15q5 4 10 0', '#8A3B30', 3);
const moustache = color => both(shape('M0 6Q-9 2-17 11Q-7 15 0 10Z', color));
const stripes = color => line('M-40 44H40M-44 55H44', color, 5);
const collar = color => both(shape('M0 38L-12 27-20 34-9 46Z', color));
const scarf = color => box(-20, 24, 40, 13, 6, color) + box(6, 30, 12, 28, 4, dark(color, 0.12));
const thing = (name, x, y, size) => item(name, x, y, size, { flat: true });

// The order is that of the pictures' numbers, which content/avatars names.
const looks = [
  {
    ground: '#BFEAF2',
    skin: WARM,
    hair: ['short', CHESTNUT],
    top: C.coral,
    worn: scarf(C.marigold),
    head: brimmed('#E3C27E', C.lagoon),
  },
  { ground: '#FFE9AE', skin: BROWN, hair: ['puffs', BLACK], top: C.lagoon, worn: collar(WHITE) },
  {
    ground: '#CFEA9E',
    skin: FAIR,
    hair: ['braids', GINGER],
    top: '#4C8FD0',
    worn: both(line('M-17 34V64', C.marigold, 6)),
  },
  {
    ground: '#FFC9BC',
    skin: TAN,
    hair: ['short', BLACK],
    top: C.leaf,
    head: dome('#4C8FD0', -46) + oval(15, -20, 30, 6, NAVY) + circle(0, -33, 6, WHITE),
  },
  {
    ground: '#D9C6EC',
    skin: FAIR,
    hair: ['bun', GREY],
    top: PINK,
    worn: line('M-15 33Q0 50 15 33', WHITE, 5, 'stroke-dasharray="0 7"'),
    head: glasses(C.plum),
  },
  { ground: '#9FE0D5', skin: DEEP, hair: ['curls', BLACK], top: C.marigold, worn: stripes(C.coral) },
  {
    ground: '#F9D5E5',
    skin: WARM,
    hair: ['bob', BLACK],
    top: C.plum,
    worn: collar(WHITE),
    head: thing('hibiscus', 23, -12, 28),
  },
  {
    ground: '#74C8EC',
    skin: WARM,
    hair: ['short', GREY],
    top: WHITE,
    worn: stripes(NAVY),
    head:
      beard(GREY) +
      oval(0, -35, 35, 14, WHITE) +
      box(-28, -29, 56, 10, 3, NAVY) +
      oval(0, -19, 27, 4.5, BLACK) +
      circle(0, -34, 5.5, GOLD),
  },
  {
    ground: '#FFBC73',
    skin: TAN,
    hair: ['short', CHESTNUT],
    top: WHITE,
    worn: scarf(C.coral),
    head:
      moustache(CHESTNUT) +
      [-20, 0, 20].map(x => circle(x, -44 + Math.abs(x) / 5, 15, WHITE)).join('') +
      box(-25, -36, 50, 16, 3, '#F1E9E4'),
  },
  {
    ground: '#DCE8F7',
    skin: FAIR,
    hair: ['long', BLOND],
    top: C.lagoonDeep,
    worn: scarf(WHITE),
    head: circle(0, -51, 9, WHITE) + dome(C.coral, -47) + box(-31, -27, 62, 12, 6, C.coralDeep),
  },
  {
    ground: '#FFDB7A',
    skin: WARM,
    hair: ['spikes', '#8A5FD0'],
    top: BLACK,
    worn: thing('high-voltage', 0, 63, 26),
    head: glasses(BLACK, BLACK) + both(box(-37, -13, 12, 23, 6, C.coral)),
  },
  {
    ground: '#A5DB74',
    skin: BROWN,
    hair: ['long', CHESTNUT],
    top: WHITE,
    worn: circle(-16, 48, 5, PINK) + circle(3, 55, 4, '#4C8FD0') + circle(19, 45, 5, GOLD),
    head: oval(-5, -33, 35, 14, C.coralDeep) + line('M-5-46l2-6', C.coralDeep, 4),
  },
  {
    ground: '#3D3873',
    skin: TAN,
    hair: ['short', CHESTNUT],
    top: '#EEF1F7',
    worn: box(-11, 44, 22, 12, 3, C.coral),
    head:
      circle(0, -6, 37, '#BFEAF255', 'stroke="#EEF1F7" stroke-width="9"') +
      line('M-25-18Q-20-29-9-32', WHITE, 3.5) +
      both(box(-46, -15, 9, 20, 4, C.coral)),
  },
  {
    ground: '#63CFC2',
    skin: BROWN,
    hair: ['long', BLACK],
    top: C.coralDeep,
    worn: collar(WHITE),
    head:
      line('M-27 3L24-19', BLACK, 2.5) +
      circle(-11, -2, 7.5, BLACK) +
      shape(
        'M-48-16Q-40-38-24-38Q0-64 24-38Q40-38 48-16Q0-28-48-16Z',
        BLACK,
        `stroke="${GOLD}" stroke-width="3" stroke-linejoin="round"`,
      ) +
      thing('skull', 0, -27, 19),
  },
  {
    ground: '#B391CC',
    skin: FAIR,
    hair: ['long', GREY],
    top: NAVY,
    head:
      beard(WHITE) + shape('M-25-23L8-66 25-23Z', NAVY) + oval(0, -22, 43, 7, dark(NAVY)) + thing('star', 3, -29, 18),
  },
  {
    ground: '#FF9C86',
    skin: DEEP,
    hair: ['curls', CHESTNUT],
    top: C.leafDeep,
    worn: scarf(WHITE) + thing('ewe', 30, 62, 40),
    head: brimmed('#8C5A3B', C.marigold),
  },
  {
    ground: '#3F9F98',
    skin: FAIR,
    hair: ['short', GINGER],
    top: WHITE,
    worn: collar(GOLD),
    head: beard(GINGER) + box(-38, -20, 76, 52, 14, '#FFFFFF40') + brimmed(WHITE, GOLD) + thing('honeybee', 38, 22, 26),
  },
  {
    ground: '#6CB84A',
    skin: TAN,
    hair: ['braids', BLACK],
    top: C.coral,
    worn: box(-18, 44, 36, 22, 3, '#4C8FD0') + both(line('M-15 34V46', '#4C8FD0', 6)),
    head: brimmed('#FFE08A', C.coral) + thing('sunflower', -24, -16, 26),
  },
];

function face(skin) {
  return (
    both(circle(-27, 0, 5.5, dark(skin, 0.08))) +
    circle(0, -4, 28, skin) +
    both(circle(-10, -2, 3.5, EYE) + circle(-17, 7, 4.6, '#FF8F7A', 'opacity=".45"')) +
    circle(-11, -3.2, 1.1, WHITE) +
    circle(9, -3.2, 1.1, WHITE) +
    line('M-6 10q6 6 12 0', '#8A3B30', 3)
  );
}

function portrait({ ground, skin, hair: [style, color], top, worn = '', head = '' }) {
  const [behind, onHead] = hairStyles[style](color),
    body = shape('M-44 66Q-44 29 0 29T44 66Z', top) + shape('M18 31Q44 37 44 66H27Q29 44 18 31Z', dark(top, 0.14));
  return (
    '<clipPath id="portrait"><circle r="64"/></clipPath><g clip-path="url(#portrait)">' +
    circle(0, 0, 64, ground) +
    circle(-8, -10, 50, light(ground, 0.22)) +
    at(0, 3, behind + body + oval(0, 28, 11, 9, dark(skin, 0.14)) + worn + face(skin) + onHead + head) +
    '</g>'
  );
}

module.exports = Object.fromEntries(
  looks.map((look, i) => ['avatar-' + i, (x, y, size) => at(x, y, portrait(look), size / 128)]),
);
