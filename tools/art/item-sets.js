// Kinds of items in sets that a row of dealt-maps.js can name. Their pictures are part of the interface's set, so they can be
// hidden in any area.
// A kind is { name, size, looks }: its height in map units, and drawings with the foot at (0, 0). The first look is also
// its icon. Without looks it is the illustration of its id. `reach` is the radius of a touch, if not the usual one.
const { C, item, light, dark, shadow, circle, oval, box, shape, line, at } = require('./art'),
  { person } = require('./props/park'),
  { eventSets } = require('./events'),
  { festSets } = require('./fest'),
  { names: illustrations } = require('./illustrations'),
  maps = require('./maps'),
  { rimmed } = require('./effects');

const balloon = color =>
  line('M0-14Q-4-9 0-6T-1 0', '#6E5D70', 1.3) +
  shape('M-3-12L0-17L3-12Z', dark(color, 0.25)) +
  shape('M0-15C-10-18-14-26-14-31C-14-39-8-44 0-44S14-39 14-31C14-26 10-18 0-15Z', dark(color, 0.2)) +
  shape('M-1-17C-10-20-14-26-14-31C-14-39-8-44 0-44C7-44 11.500-39 11.500-32C11.500-26 7-20-1-17Z', color) +
  oval(-6, -35, 3, 5, light(color, 0.75), 'transform="rotate(24 -6 -35)"');

const NIGHT = '#352A4A',
  SACK = '#C9A36B';
const thief = seed =>
  shape('M10-44Q27-47 28-30Q28-17 16-18Q6-20 10-44Z', SACK) +
  shape('M22-42Q28-38 28-30Q28-17 16-18Q25-24 22-42Z', dark(SACK, 0.18)) +
  circle(20, -29, 3.6, C.marigold) +
  person({ seed, top: NIGHT, pose: 'walk', dress: false }) +
  shape('M-8-38Q0-41 8-38L9.500-15Q0-12-9.500-15Z', NIGHT) +
  line('M-7-34H7M-7.500-27H7.500M-8-20H8', '#FFFFFF', 3.2) +
  box(-12, -54.5, 24, 8, 4, NIGHT) +
  line('M11-51l6-3M11-50l6 3', NIGHT, 2.4) +
  [-4.6, 4.6].map(x => oval(x, -50.4, 3, 2.3, '#FFFFFF') + circle(x - 1.1, -50.4, 1.3, NIGHT)).join('') +
  shape('M-12.500-56Q-12-68 0-68T12.500-56Z', NIGHT) +
  line('M-11.500-57H11.500', light(NIGHT, 0.2), 3.6);

const litter = (name, drawing) => ({ name, size: 30, looks: [shadow(2, -2, 14) + drawing] });
const turned = (degrees, drawing) => `<g transform="rotate(${degrees} 0 -12)">${drawing}</g>`;
const bananaPeel =
  shape('M-1-20Q-9-14-16-3Q-7-2-2-10Q-4-3 1 0Q7-4 4-11Q9-3 16-5Q10-16 4-21Z', '#E0A21F') +
  shape('M-1-21Q-9-15-15-5Q-7-5-1-13Q-3-5 1-2Q5-6 3-14Q9-6 14-7Q9-17 4-22Z', '#FFD84A') +
  line('M1.500-21L3-28', '#6B4A2A', 4) +
  [
    [-14, -4],
    [1, -1.5],
    [14.5, -6],
  ]
    .map(([x, y]) => circle(x, y, 1.9, '#6B4A2A'))
    .join('');
const crushedCan = turned(
  62,
  shape('M-8-25H8L5-14L9-10L7 0H-8L-5-10L-9-15Z', '#D8382F') +
    shape('M3-25H8L5-14L9-10L7 0H3L4-10L1-14Z', '#A42532') +
    line('M-7-14L5-12', '#FFFFFF', 3) +
    oval(0, -25, 8, 2.8, '#C9CDD8') +
    oval(1, -25, 3, 1.2, '#5B566E') +
    box(-8, -1.5, 15, 3, 1.5, '#9A9CB0'),
);
const appleCore = turned(
  18,
  shape('M-8-20Q-1-13-8-6H8Q1-13 8-20Z', '#FFF0C4') +
    shape('M-11-19Q-10-28 0-25Q10-28 11-19Q6-21 4-18Q0-21-4-18Q-6-21-11-19Z', '#D8382F') +
    shape('M-11-7Q-8 2 0 0Q8 2 11-7Q6-5 4-8Q0-5-4-8Q-6-5-11-7Z', '#B92C32') +
    oval(-1.6, -13, 1.1, 2, '#5A3A2A') +
    oval(1.8, -12, 1.1, 2, '#5A3A2A') +
    line('M0-25Q0-29 3-31', '#5A3A2A', 2.2),
);
const paperBag =
  shape('M-13-2L-11-14L-14-22L-7-20L-4-27L2-22L9-26L10-18L14-12L12-1Q0 2-13-2Z', '#B07A44') +
  shape('M2-22L9-26L10-18L14-12L12-1L4 0L7-11Z', '#8A5A36') +
  line('M-11-14L-3-11L-5-4M-4-21L-1-16L7-11', '#DDB07A', 1.6);
const emptyBottle = turned(
  -64,
  shape('M-3-27H3V-21Q7-18 7-14V2Q0 5-7 2V-14Q-7-18-3-21Z', '#1F7F5C') +
    box(-7, -11, 14, 8, 0, '#FFF0C4') +
    line('M-4-17V-13M-4-1V1', '#9FE3BE', 1.8) +
    box(-4, -29, 8, 3.5, 1.5, '#17604A'),
);

// The kinds of all worlds, and our own illustrations. A world shows its own kinds with pictures and sizes of its own.
const nameOf = id => id[0].toUpperCase() + id.slice(1).replaceAll('-', ' ');
const anywhere = Object.fromEntries([
  ...illustrations.map(id => [id, { name: nameOf(id), size: 34 }]),
  ...Object.values(maps).flatMap(({ kinds }) => Object.entries(kinds).map(([id, name]) => [id, { name, size: 34 }])),
]);

const sets = {
  anywhere,
  ...eventSets,
  ...festSets,
  balloons: {
    'party-balloon': {
      name: 'Balloon',
      size: 44,
      reach: 28,
      looks: ['#F0443A', '#FFC526', '#2F8FE8', '#9B59D8', '#FF6FB0', '#22B573'].map(balloon),
    },
  },
  thieves: { thief: { name: 'Thief', size: 68, reach: 36, looks: [3, 8, 14].map(thief) } },
  litter: {
    'banana-peel': litter('Banana skin', bananaPeel),
    'crushed-can': litter('Crushed can', crushedCan),
    'apple-core': litter('Apple core', appleCore),
    'paper-bag': litter('Paper bag', paperBag),
    'empty-bottle': litter('Empty bottle', emptyBottle),
  },
};
for (const set of Object.values(sets))
  for (const [id, kind] of Object.entries(set)) kind.looks ??= [item(id, 0, 0, kind.size)];

const spriteName = (kind, look) => `item-${kind}-${look + 1}`;

// Adds the pictures of all kinds to the interface's set. Icons have the size of those of the worlds.
function addPictures(picture) {
  for (const [id, { size, looks }] of Object.values(sets).flatMap(Object.entries)) {
    const icon = at(0, 0, looks[0].replace(/<ellipse [^>]*url\(#soft\)[^>]*>/g, ''), 80 / size);
    looks.forEach((drawing, look) => picture(spriteName(id, look), drawing));
    picture('icon-' + id, icon);
    picture('found-' + id, rimmed(icon, 4));
  }
}

module.exports = { sets, spriteName, addPictures };
