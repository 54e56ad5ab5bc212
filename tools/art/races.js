// The items of the hunt frenzy, and the cups of the leagues.
const { C, item, light, dark, circle, oval, box, shape, line, at } = require('./art'),
  { rimmed } = require('./effects'),
  frenzyItems = require('../../content/items/Frenzy.json');

const starOutline = [...Array(10)]
  .map((_, i) => {
    const radius = i % 2 ? 4.6 : 10,
      angle = (i * Math.PI) / 5;
    return `${i ? 'L' : 'M'}${(radius * Math.sin(angle)).toFixed(1)} ${(-radius * Math.cos(angle)).toFixed(1)}`;
  })
  .join('');
const rounded = (outline, color, width) =>
  shape(outline, color, `stroke="${color}" stroke-width="${width}" stroke-linejoin="round"`);
const star = (x, y, size, color) => at(x, y, rounded(starOutline + 'Z', color, 2), size / 10);
const mirrored = drawing => drawing + `<g transform="scale(-1 1)">${drawing}</g>`;

const gem = color =>
  rounded('M-9-12H9L16-3L0 15L-16-3Z', dark(color, 0.2), 2) +
  shape('M-9-12H9L16-3H-16Z', light(color, 0.35)) +
  shape('M-6-3H6L0 15Z', color) +
  shape('M-9-12H0L-6-3H-16Z', light(color, 0.75));
const laurel = color =>
  mirrored(
    line('M-24 62Q-62 56-70 16', dark(color), 3) +
      [
        [-36, 58, -80],
        [-50, 50, -60],
        [-61, 38, -38],
        [-68, 23, -18],
        [-70, 9, 0],
      ]
        .map(([x, y, turn], i) =>
          oval(x, y, 6.5, 12, i % 2 ? color : light(color), `transform="rotate(${turn} ${x} ${y})"`),
        )
        .join(''),
  );
const wings = mirrored(
  shape('M-34-34Q-60-40-77-66Q-82-44-70-34Q-78-34-79-31Q-74-16-60-13Q-67-9-68-6Q-52 6-30-2Z', '#C9D6F0') +
    shape('M-34-36Q-60-42-77-66Q-79-46-62-35L-76-32Q-70-19-54-17L-63-9Q-50 0-30-6Z', '#FFFFFF'),
);
const crown = (metal, jewel) =>
  rounded('M-24-50L-28-70L-13-60L0-74L13-60L28-70L24-50Z', dark(metal, 0.12), 3) +
  [
    [-28, -70],
    [0, -74],
    [28, -70],
  ]
    .map(([x, y]) => circle(x, y, 4.5, jewel))
    .join('');

// A cup in a frame of 160 units. Each league adds something to the one before.
function cup({ metal, base, scale, emblem, hasHandles, behind = '' }) {
  const shade = dark(metal, 0.28);
  const body =
    behind +
    (hasHandles ? mirrored(line('M-36-34H-50Q-58-34-56-22Q-52-2-26 4', shade, 8)) : '') +
    shape('M-8 14H8Q7 38 20 48H-20Q-7 38-8 14Z', shade) +
    box(-15, 22, 30, 8, 4, metal) +
    shape('M-40-46H40Q42 16 0 20Q-42 16-40-46Z', dark(metal, 0.16)) +
    shape('M-40-46H28Q30 10-4 18Q-41 12-40-46Z', metal) +
    line('M-30-32Q-30-10-21 1', light(metal, 0.75), 5) +
    box(-45, -51, 90, 12, 6, shade) +
    box(-45, -53, 90, 10, 5, light(metal, 0.45)) +
    box(-27, 45, 54, 12, 4, metal) +
    box(-36, 54, 72, 22, 6, dark(base)) +
    box(-36, 54, 72, 17, 6, base) +
    box(-15, 59, 30, 8, 3, light(metal, 0.45)) +
    emblem;
  return at(0, 76 * (1 - scale), body, scale);
}

const GOLD = '#FFC53D';
const cups = {
  officer: {
    metal: '#D98E55',
    base: '#8F5A38',
    scale: 0.84,
    emblem: circle(0, -15, 12, '#A9622F') + circle(0, -15, 7, '#F5C08E'),
  },
  detective: { metal: '#C3CEDE', base: '#3F7FB5', scale: 0.92, hasHandles: true, emblem: star(0, -14, 16, '#6C7FA3') },
  inspector: {
    metal: GOLD,
    base: C.lagoon,
    scale: 1,
    hasHandles: true,
    emblem: star(0, -14, 18, '#C9820F') + star(0, -15, 13, '#FFF3A6'),
  },
  sergeant: {
    metal: '#4CC7A4',
    base: '#1B6F66',
    scale: 1,
    hasHandles: true,
    behind: laurel(GOLD),
    emblem: at(0, -14, gem(GOLD)),
  },
  chief: {
    metal: '#A273E0',
    base: C.plumDeep,
    scale: 1,
    behind: wings + laurel(GOLD),
    emblem: at(0, -14, gem('#6FE0F0'), 1.15),
  },
  sheriff: {
    metal: GOLD,
    base: C.coralDeep,
    scale: 1,
    hasHandles: true,
    behind: wings + laurel(C.coral) + crown(GOLD, '#F0445A'),
    emblem: star(0, -13, 23, '#C9820F') + at(0, -12, gem('#F0445A'), 0.85),
  },
};

module.exports = ({ picture }) => {
  // The rim sets them off from any ground, since the player has only a minute to find them.
  for (const { Icon } of Object.values(frenzyItems))
    picture(Icon, rimmed(item(Icon.replace('frenzy-', ''), 0, 58, 116, { flat: true }), 5), 128);
  for (const [league, look] of Object.entries(cups)) picture('cup-' + league, at(0, 0, cup(look), 1.6), 256);
  picture('league-edit', item('pencil', 0, 26, 52, { flat: true }), 52);
};
