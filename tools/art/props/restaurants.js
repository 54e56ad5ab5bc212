// Furniture, kitchens and staff of the journey's restaurants. Their areas name these props, so no other world loads them.
const { C, W, mix, light, dark, item, shadow, circle, oval, box, shape, line, at } = require('../art'),
  { move, blink, smoke } = require('../life'),
  { person } = require('./park');

const steel = '#C3CEDA',
  iron = '#565064',
  cream = '#FFF6E4',
  glass = '#BFE9F0',
  brick = '#C8694A',
  lacquer = '#D0473C';
const times = (n, draw) => Array.from({ length: n }, (_, i) => draw(i)).join('');
const lettering = (words, x, y, size, fill) =>
  `<text x="${x}" y="${y}" font-family="Baloo 2" font-weight="800" font-size="${size}" text-anchor="middle" fill="${fill}">${words}</text>`;

// A piece of furniture seen from the front and above: w wide, h high and d deep.
const block = (w, h, d, top, front) =>
  shadow(10, -2, w * 0.58, 13, 0.4) +
  box(-w / 2, -h - 4, w, h + 4, 5, front) +
  box(w / 2 - 9, -h, 9, h, 4, dark(front, 0.14)) +
  box(-w / 2, -7, w, 7, 3, dark(front, 0.24)) +
  box(-w / 2 - 3, -h - d + 5, w + 6, d, 7, dark(top, 0.2)) +
  box(-w / 2 - 3, -h - d, w + 6, d, 7, top) +
  line(`M${-w / 2 + 6} ${-h - d + 6}h${w * 0.4}`, light(top, 0.5), 3);
const doors = (w, h, color) => {
  const n = Math.max(1, Math.round(w / 48)),
    each = (w - 12) / n;
  return times(n, i => {
    const x = -w / 2 + 8 + i * each;
    return box(x, -h + 10, each - 5, h - 20, 4, light(color, 0.22)) + box(x + each / 2 - 9, -h + 15, 13, 3.5, 2, cream);
  });
};
const dome = (x, y, color = steel, k = 1) =>
  at(
    x,
    y,
    oval(0, 0, 17, 5.5, cream) +
      shape('M-13-1Q-13-17 0-17T13-1Q0 3-13-1Z', color) +
      shape('M5-16Q13-13 13-1Q9 1 5 1Z', dark(color, 0.16)) +
      line('M-9-6Q-8-12-3-13', light(color, 0.7), 2) +
      circle(0, -18, 2.8, C.marigold),
    k,
  );
const pot = (x, y, color) =>
  line(`M${x - 21} ${y - 15}h42`, iron, 4) +
  box(x - 16, y - 22, 32, 23, 6, color) +
  box(x + 7, y - 21, 9, 22, 4, dark(color, 0.16)) +
  oval(x, y - 22, 16, 5.5, light(color, 0.45)) +
  circle(x, y - 26, 3, iron);
const wheel = (x, r) => circle(x, -r, r, '#4A3A4A') + circle(x, -r, r * 0.62, cream) + circle(x, -r, r * 0.34, steel);

// --- kitchens

const worktop = ({ w = 150, a = C.lagoon, top = W.woodLight } = {}) => block(w, 42, 36, top, a) + doors(w, 42, a);
const cooker = ({ a = C.coral } = {}) =>
  block(130, 42, 38, iron, steel) +
  box(-52, -28, 66, 19, 4, iron) +
  box(-47, -24, 56, 11, 3, '#FFB04A') +
  times(3, i => circle(28 + i * 12, -24, 4, a)) +
  pot(-32, -54, a) +
  pot(26, -56, '#E2A15C') +
  smoke(-32, -84, 1.2) +
  smoke(26, -86, 1);
const sink = ({ a = C.lagoon } = {}) =>
  block(130, 42, 36, steel, a) +
  doors(130, 42, a) +
  box(-54, -72, 62, 24, 9, W.waterDeep) +
  times(7, i => circle(-48 + i * 8, -62 - ((i * 5) % 3) * 4, 6 + (i % 3), '#FFFFFF', 'opacity=".92"')) +
  line('M-22-76V-96q0-8 10-8t8 10', '#8E9BB0', 5) +
  times(8, i => oval(36 + (i % 2) * 2, -54 - i * 5, 18, 5.5, i % 2 ? cream : '#E4D9E8')) +
  smoke(-30, -74, 0.6);
const fridge = ({ a = '#9ADBCB' } = {}) =>
  block(70, 104, 24, light(a, 0.3), a) +
  line('M-33-66H33', dark(a, 0.22), 2.5) +
  line('M-24-92v16M-24-56v24', cream, 5) +
  box(0, -94, 16, 18, 2, cream) +
  circle(8, -94, 3, C.coral) +
  circle(12, -44, 5, C.marigold);
const shelf = ({ w = 130, hues = [C.coral, C.marigold, C.leaf, C.plumLight] } = {}) =>
  box(-w / 2 + 3, -2, w, 9, 4, W.shadow, 'opacity=".18"') +
  times(Math.floor(w / 21), i => {
    const x = -w / 2 + 6 + i * 20,
      h = 17 + ((i * 7) % 3) * 5;
    return (
      box(x, -6 - h, 15, h, 4, hues[i % hues.length]) +
      box(x + 2, -10 - h, 11, 5, 2, cream) +
      box(x + 3, -18, 9, 7, 2, cream)
    );
  }) +
  box(-w / 2, -7, w, 8, 3, W.wood);
const utensils = () =>
  line('M-52-44H52', iron, 4) +
  times(4, i => {
    const x = -39 + i * 26,
      r = [11, 7, 12, 6][i];
    return line(`M${x}-44v20`, iron, 3.5) + circle(x, -24 + r, r, '#D98A4E') + circle(x - 1, -25 + r, r - 3, '#F0B073');
  });
const blades = (y, color) =>
  move(
    'spin',
    { period: 1.6, pivot: [0, y] },
    times(4, i => `<g transform="rotate(${i * 90} 0 ${y})">${oval(3, y - 11, 6.5, 10, color)}</g>`) +
      circle(0, y, 4, cream),
  );
const wallFan = () => box(-29, -58, 58, 58, 12, steel) + circle(0, -29, 24, iron) + blades(-29, light(steel));
const floorFan = ({ a = C.lagoon } = {}) =>
  shadow(6, 0, 22, 7) +
  oval(0, -3, 17, 6, a) +
  line('M0-4V-60', steel, 5) +
  circle(0, -74, 26, a) +
  circle(0, -74, 23, cream) +
  blades(-74, a);
const sacks = () =>
  shadow(8, 0, 46, 11) +
  [
    [-20, 0],
    [20, 2],
    [0, -22],
  ]
    .map(
      ([x, y]) =>
        box(x - 22, y - 28, 44, 28, 12, '#EAD6AE') +
        box(x - 20, y - 9, 40, 9, 5, '#D4BB8E') +
        line(`M${x - 9} ${y - 18}h18`, C.coral, 3),
    )
    .join('');

// --- dining rooms

const serviceCounter = ({ w = 300, a = C.coral, top = '#7CCDBE', stripe = cream } = {}) =>
  block(w, 46, 40, top, a) +
  box(-w / 2, -30, w, 7, 0, stripe) +
  times(Math.floor(w / 22), i => box(-w / 2 + 9 + i * 22, -20, 3, 13, 1, dark(a, 0.14)));
const till = () =>
  box(-20, -16, 40, 16, 4, C.plum) +
  shape('M-17-16L-13-34H13L17-16Z', C.plumLight) +
  box(-10, -44, 20, 11, 3, cream) +
  times(6, i => circle(-8 + (i % 3) * 8, -28 + Math.floor(i / 3) * 7, 2.2, cream));
const cloche = ({ a } = {}) => dome(0, -3, a);
const emptyPlate = () =>
  oval(1, -3, 13, 5.5, W.shadow, 'opacity=".18"') +
  oval(0, -5, 13, 5.5, '#FFFFFF') +
  oval(0, -5, 8, 3, '#E9E2EE') +
  line('M-17-9v8M17-9v8', '#8E9BB0', 2);
const stool = ({ a = C.coral } = {}) =>
  shadow(5, 0, 17, 6) +
  oval(0, -2, 12, 4, steel) +
  line('M0-3V-20', steel, 5) +
  oval(0, -20, 17, 8, dark(a)) +
  oval(0, -24, 17, 8, a);
const chair = ({ a = W.wood } = {}) =>
  shadow(5, 0, 21, 7) +
  line('M-14 0V-48M14 0V-48', dark(a, 0.15), 4.5) +
  box(-17, -52, 34, 16, 6, a) +
  box(-19, -20, 38, 11, 5, light(a, 0.25));
const roundTable = ({ a = C.coral, checked } = {}) =>
  shadow(10, 0, 54, 16, 0.4) +
  oval(0, -2, 19, 6, iron) +
  line('M0-3V-26', iron, 7) +
  shape('M-50-40V-26Q0 4 50-26V-40Z', dark(a, 0.18)) +
  oval(0, -40, 50, 23, a) +
  (checked
    ? line('M-30-57V-23M-10-61V-19M10-61V-19M30-57V-23M-42-50H42M-48-38H48M-36-26H36', cream, 5, 'opacity=".42"')
    : oval(-4, -42, 40, 16, light(a, 0.18)));
const longBoard = ({ w = 140, a = '#7CCDBE', legs = steel, h = 28 } = {}) =>
  shadow(10, 0, w * 0.58, 14, 0.4) +
  line(`M${-w / 2 + 14} -2V${-h}M${w / 2 - 14} -2V${-h}`, legs, 7) +
  box(-w / 2, -h - 30, w, 40, 9, dark(a, 0.22)) +
  box(-w / 2, -h - 36, w, 40, 9, a) +
  line(`M${-w / 2 + 10} ${-h - 29}h${w * 0.35}`, light(a, 0.5), 3);
const booth = ({ w = 180, a = '#E2504C' } = {}) =>
  shadow(10, 0, w * 0.58, 14) +
  box(-w / 2, -74, w, 66, 20, dark(a, 0.12)) +
  times(6, i => box(-w / 2 + 8 + (i * (w - 16)) / 6, -70, (w - 16) / 6 - 3, 48, 11, i === 2 || i === 3 ? cream : a)) +
  box(-w / 2, -26, w, 26, 9, light(a, 0.15)) +
  box(-w / 2 - 8, -44, 18, 58, 9, a) +
  box(w / 2 - 10, -44, 18, 58, 9, dark(a, 0.12));
const menuBoard = () =>
  shadow(6, 0, 28, 8) +
  line('M-20 0L-14-62M20 0L14-62', W.woodDark, 5) +
  box(-23, -68, 46, 54, 5, W.wood) +
  box(-18, -63, 36, 44, 3, '#3F6E73') +
  line('M-10-54H10M-12-44H4M-12-36H8M-12-28H2', cream, 2.4);
// The low front wall, which leaves the rooms open to the eye.
const lowWall = ({ w = 400, a = C.coral, cap = cream } = {}) =>
  box(-w / 2 + 6, -4, w, 14, 6, W.shadow, 'opacity=".2"') +
  box(-w / 2, -40, w, 40, 3, a) +
  box(-w / 2, -10, w, 10, 3, dark(a, 0.18)) +
  times(Math.floor(w / 40), i => box(-w / 2 + 8 + i * 40, -29 + (i % 2) * 8, 22, 7, 3, light(a, 0.22))) +
  box(-w / 2 - 3, -52, w + 6, 16, 6, cap);

// --- staff

function cook({ band, ...o } = {}) {
  const hat = band
    ? line('M-12-57Q0-61 12-57', '#FFFFFF', 5) +
      circle(0, -59, 2.2, lacquer) +
      line('M12-57l6-4M12-57l6 3', '#FFFFFF', 3)
    : [-8, 0, 8].map(x => circle(x, x ? -71 : -75, 7.5, '#FFFFFF')).join('') + box(-10, -68, 20, 10, 2, '#F1EAF2');
  return person({ top: band ?? '#FFFFFF', dress: false, ...o }) + hat + shape('M-6-39H6L0-32Z', C.coral);
}
const waiter = ({ top = '#4A4660', ...o } = {}) =>
  person({ top, pose: 'walk', arm: 'out', ...o }) +
  shape('M-7-27H7L9-12H-9Z', cream) +
  shape('M0-38l-5-3v6ZM0-38l5-3v6Z', C.coral) +
  dome(-26, -35, steel, 0.75);
// Tosses a disc of dough.
const doughTosser = o =>
  cook({ arm: 'out', ...o }) +
  move('bob', { amount: 9, period: 1.3 }, oval(-24, -66, 20, 6, '#E8CB98') + oval(-24, -68, 20, 6, '#FBE9C4'));

// --- the diner

const jukebox = () =>
  shadow(10, 0, 52, 13) +
  shape('M-42 0V-78a42 42 0 0 1 84 0V0Z', '#A5523C') +
  line('M-32-6V-78a32 32 0 0 1 64 0V-6', C.marigold, 10) +
  line('M-23-6V-78a23 23 0 0 1 46 0V-6', '#F57FA8', 6) +
  shape('M-18-62V-78a18 18 0 0 1 36 0V-62Z', glass) +
  circle(0, -76, 11, iron) +
  circle(0, -76, 4, C.coral) +
  box(-18, -56, 36, 9, 3, cream) +
  box(-16, -42, 32, 36, 9, C.lagoon) +
  line('M-9-36V-12M0-38V-10M9-36V-12', C.lagoonLight, 3) +
  blink(-32, -70, 0.8, 1.4) +
  blink(32, -70, 0.8, 1.4, 0.5) +
  move(
    'rise',
    { amount: 50, grow: 1.2, period: 3, at: [30, -116, 1] },
    item('musical-notes', 0, 12, 24, { flat: true }),
  );
const pinball = () =>
  shadow(8, 0, 40, 11) +
  line('M-24 0V-30M24 0V-30', steel, 5) +
  box(-29, -124, 58, 50, 8, C.plum) +
  box(-23, -118, 46, 36, 5, '#F57FA8') +
  item('rocket', 0, -85, 30, { flat: true }) +
  shape('M-27-76H27L32-34H-32Z', C.lagoonLight) +
  box(-32, -36, 64, 14, 4, C.plum) +
  circle(-10, -62, 5, C.coral) +
  circle(11, -57, 5, C.marigold) +
  line('M-16-43l10 3M16-43l-10 3', cream, 4) +
  blink(11, -57, 0.6, 1.1);
const car = ({ a = '#F58FB0', open } = {}) =>
  shadow(10, -2, 112, 17, 0.45) +
  (open
    ? line('M-36-50L-22-76', steel, 5) + box(6, -62, 50, 16, 7, cream)
    : shape('M-48-48L-26-82H40Q58-80 66-48Z', cream) +
      shape('M-38-50L-22-75H4V-50ZM11-50V-75H37Q50-73 56-50Z', glass)) +
  shape('M-98-16V-36Q-96-50-70-51H66L102-62L98-16Z', a) +
  shape('M-98-26H99L98-14H-98Z', dark(a, 0.18)) +
  shape('M-20-38L99-48V-36Z', cream) +
  line('M-84-45H-40', light(a, 0.55), 3) +
  line('M-102-16h18M88-16h16', steel, 8) +
  circle(-93, -37, 5.5, '#FFF0B3') +
  wheel(-56, 17) +
  wheel(58, 17);
const petrolPump = ({ a = C.coral } = {}) =>
  shadow(8, 0, 30, 9) +
  line('M18-58q20 2 18 22t-14 10', iron, 4) +
  box(-20, -80, 40, 80, 11, a) +
  box(11, -74, 9, 74, 4, dark(a, 0.15)) +
  box(-13, -68, 26, 22, 4, cream) +
  line('M-7-60H7M-7-53H3', iron, 2.5) +
  circle(0, -92, 14, cream) +
  item('star', 0, -83, 18, { flat: true });
const neonSign = () =>
  shadow(10, 0, 50, 11) +
  line('M-24 0V-130M24 0V-130', steel, 9) +
  shape('M-92-214L96-232L84-132L-80-124Z', C.lagoonDeep) +
  shape('M-84-207L87-223L77-139L-73-132Z', C.lagoon) +
  lettering('DINER', 1, -161, 48, cream) +
  box(-52, -122, 104, 30, 15, C.coral) +
  lettering('OPEN', 0, -99, 23, cream) +
  item('star', 84, -210, 48, { flat: true }) +
  times(7, i => circle(-66 + i * 22, -143 - i, 3.5, '#FFE58A')) +
  times(4, i => blink(-66 + i * 44, -143 - i * 2, 0.6, 1.6, i / 4));

// --- the pizzeria

const stoneOven = () =>
  shadow(16, 0, 124, 22, 0.45) +
  box(22, -226, 38, 80, 4, dark(brick, 0.1)) +
  box(17, -234, 48, 14, 5, W.stone) +
  shape('M-96-56Q-98-176 0-178T96-56Z', brick) +
  shape('M40-170Q98-146 96-56H62Q70-124 40-170Z', dark(brick, 0.14)) +
  times(13, i =>
    box(-74 + ((i * 47) % 130) + (i > 8 ? 8 : 0), -84 - ((i * 23) % 62), 22, 9, 4, light(brick, 0.12 + (i % 3) * 0.1)),
  ) +
  shape('M-54-56V-78a54 48 0 0 1 108 0V-56Z', W.stone) +
  shape('M-41-56V-78a41 36 0 0 1 82 0V-56Z', '#5A3340') +
  box(-106, -56, 212, 56, 6, W.stoneDark) +
  box(-112, -62, 224, 16, 6, '#EFE7DF') +
  box(-56, -38, 112, 38, 10, '#6B5560') +
  times(9, i => circle(-40 + (i % 5) * 20 + (i > 4 ? 10 : 0), i > 4 ? -25 : -10, 9, i % 2 ? W.woodLight : W.wood)) +
  move('sway', { amount: 7, period: 1.1, pivot: [0, -62] }, item('fire', 0, -62, 44, { flat: true })) +
  blink(0, -82, 2, 2) +
  smoke(41, -238, 1.6);
const bottleRack = () =>
  block(104, 96, 20, W.woodLight, W.woodDark) +
  times(12, i => {
    const x = -34 + (i % 4) * 22,
      y = -76 + Math.floor(i / 4) * 26;
    return (
      box(x - 9, y - 11, 19, 22, 4, '#5A3340') + circle(x, y, 7, i % 3 ? '#5E9A56' : '#A63A55') + circle(x, y, 3, cream)
    );
  });
const scooter = ({ a = '#7CCDBE' } = {}) =>
  shadow(6, -1, 52, 10, 0.42) +
  wheel(-32, 12) +
  wheel(30, 12) +
  shape('M2-14Q0-42 26-42Q48-40 50-14Z', a) +
  line('M-24-58Q-26-14-12-14H8', a, 10) +
  shape('M-46-16Q-44-32-24-28V-16Z', dark(a, 0.12)) +
  line('M8-45H36', W.woodDark, 9) +
  line('M-26-62L-12-66', iron, 4.5) +
  circle(-30, -58, 6, '#FFF0B3') +
  line('M14-32Q24-38 34-34', light(a, 0.6), 3);
const boxStack = ({ n = 6 } = {}) =>
  shadow(6, 0, 32, 9) +
  times(n, i => {
    const x = -23 + ((i * 5) % 7) - 3;
    return (
      box(x, -9 - i * 8, 46, 9, 2, i % 2 ? cream : '#F1DDB8') +
      box(x + 14, -6 - i * 8, 18, 3, 1, i % 2 ? C.leaf : C.coral)
    );
  });
const nameBoard = ({ words, w = 210, a = '#3F7F55' }) =>
  box(-w / 2 + 4, -46, w, 52, 16, W.shadow, 'opacity=".2"') +
  box(-w / 2, -52, w, 52, 16, cream) +
  box(-w / 2 + 5, -47, w - 10, 42, 12, a) +
  lettering(words, 0, -15, 32, cream);

// --- the sushi house

// The belt is an oval around the cooks. Its far half and its near half are two props, so that the cooks stand between.
const BELT = { rx: 250, ry: 96, high: 34 };
function sushiBelt({ near } = {}) {
  const { rx, ry, high } = BELT,
    half = (y, grow = 0) => `M${-rx - grow} ${y}A${rx + grow} ${ry + grow * 0.6} 0 0 ${near ? 0 : 1} ${rx + grow} ${y}`,
    band = (d, color, width, more = '') =>
      `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" ${more}/>`;
  return (
    band(half(4), W.shadow, 72, 'opacity=".14"') +
    times(5, i => band(half(-i * 7), i ? '#8F3A36' : '#6E3038', 66)) +
    band(half(-high), '#F6DDB2', 70) +
    band(half(-high, -14), iron, 30) +
    band(half(-high, -14), '#767088', 24, 'stroke-dasharray="15 4"')
  );
}
const beltPlates = () =>
  times(10, i => {
    const rx = BELT.rx - 14,
      ry = BELT.ry - 8,
      from = [rx * Math.cos((i * Math.PI) / 5), ry * Math.sin((i * Math.PI) / 5)].map(Math.round),
      color = [lacquer, C.marigold, C.lagoonLight, C.plumLight, C.leafLight][i % 5];
    return move('ride', { period: 40, pivot: [0, 0], from, flat: 0.373 }, dome(...from, color, 0.85));
  });
const paperScreen = ({ n = 3 } = {}) =>
  shadow(8, 0, n * 28, 9) +
  times(n, i =>
    at(
      (i - (n - 1) / 2) * 46,
      0,
      box(-23, -92, 46, 92, 2, W.woodDark) +
        box(-19, -88, 38, 68, 1, i % 2 ? '#F6E8CC' : cream) +
        line('M0-88V-20M-19-71H19M-19-54H19M-19-37H19', W.wood, 2) +
        box(-19, -16, 38, 12, 1, W.wood),
    ),
  );
const cushion = ({ a = C.plum } = {}) => box(-23, -15, 50, 22, 9, dark(a)) + box(-24, -19, 50, 22, 9, a);
const paperLamp = ({ a = lacquer } = {}) =>
  move(
    'sway',
    { amount: 5, period: 3.4, pivot: [0, -56] },
    line('M0-56V-42', iron, 2) +
      circle(0, -22, 30, 'url(#glow)', 'opacity=".5"') +
      oval(0, -22, 16, 20, a) +
      oval(-4, -24, 8, 15, light(a, 0.3)) +
      line('M-14-29H14M-16-21H16M-13-13H13', dark(a, 0.15), 1.2) +
      box(-8, -44, 16, 5, 2, iron) +
      box(-8, -5, 16, 5, 2, iron),
  );
const stoneLantern = () =>
  shadow(8, 0, 28, 8) +
  box(-18, -9, 36, 9, 4, W.stoneDark) +
  box(-8, -36, 16, 28, 3, W.stone) +
  box(-18, -42, 36, 8, 3, W.stoneDark) +
  box(-13, -62, 26, 21, 3, W.stone) +
  box(-7, -58, 14, 13, 3, '#FFE58A') +
  shape('M-27-60Q-8-66 0-80Q8-66 27-60Z', W.stoneDark) +
  circle(0, -81, 4.5, W.stone) +
  blink(0, -52, 0.9, 4);
const archedBridge = () =>
  shadow(8, 4, 110, 16, 0.3) +
  line('M-100-52Q0-118 100-52', dark(lacquer, 0.15), 6) +
  times(5, i => line(`M${-96 + i * 48} ${[-24, -50, -58, -50, -24][i]}v-30`, dark(lacquer, 0.15), 6)) +
  shape('M-108 0Q0-66 108 0V-28Q0-94-108-28Z', W.woodLight) +
  line('M-108 0Q0-66 108 0', lacquer, 10) +
  line('M-100-30Q0-92 100-30', lacquer, 6) +
  times(5, i => {
    const x = -98 + i * 49,
      y = [-4, -26, -33, -26, -4][i];
    return line(`M${x} ${y}v-32`, lacquer, 7) + circle(x, y - 36, 5, C.marigold);
  });
const gardenGate = () =>
  shadow(10, 0, 84, 11, 0.3) +
  line('M-52-4L-47-128M52-4L47-128', lacquer, 14) +
  line('M-52-2v-10M52-2v-10', iron, 16) +
  box(-68, -108, 136, 11, 3, lacquer) +
  box(-6, -130, 12, 24, 2, C.marigold) +
  line('M-76-134Q0-122 76-134', lacquer, 11) +
  line('M-84-145Q0-131 84-145', iron, 10);
const fishTank = () =>
  block(150, 30, 14, W.woodDark, W.woodDark) +
  box(-72, -108, 144, 70, 7, W.waterLight) +
  box(-68, -98, 136, 56, 5, W.waterDeep) +
  box(-68, -50, 136, 8, 3, W.sand) +
  line('M-52-48q-8-14 0-24t-2-16M54-48q8-12 0-20t4-14', C.leafLight, 5) +
  move('drift', { amount: [22, 4], period: 9, ahead: true }, item('tropical-fish', -12, -64, 26, { flat: true })) +
  move('drift', { amount: [-14, 5], period: 12, ahead: true }, item('blowfish', 22, -52, 22, { flat: true }));
const bigDrum = () =>
  shadow(8, 0, 42, 11) +
  line('M-28 0L18-44M28 0L-18-44', W.woodDark, 7) +
  oval(7, -58, 36, 34, '#8F3A36') +
  circle(-3, -58, 31, iron) +
  circle(-3, -58, 27, '#F6E2B8') +
  circle(-3, -58, 10, lacquer);
const bonsai = () =>
  shadow(6, 0, 26, 7) +
  line('M0-12q-12-12 2-20t-6-16', W.woodDark, 6) +
  [
    [-13, -34, 14],
    [14, -40, 13],
    [-2, -54, 16],
  ]
    .map(
      ([x, y, r]) =>
        oval(x, y, r, r * 0.55, '#4E9560') + oval(x - 2, y - 2, r * 0.7, r * 0.34, mix('#4E9560', cream, 0.3)),
    )
    .join('') +
  box(-20, -13, 40, 13, 4, '#4C6FB0');

module.exports = {
  worktop,
  cooker,
  sink,
  fridge,
  shelf,
  utensils,
  wallFan,
  floorFan,
  sacks,
  serviceCounter,
  till,
  cloche,
  emptyPlate,
  stool,
  chair,
  roundTable,
  longBoard,
  booth,
  menuBoard,
  lowWall,
  cook,
  waiter,
  doughTosser,
  jukebox,
  pinball,
  car,
  petrolPump,
  neonSign,
  stoneOven,
  bottleRack,
  scooter,
  boxStack,
  nameBoard,
  sushiBelt,
  beltPlates,
  paperScreen,
  cushion,
  paperLamp,
  stoneLantern,
  archedBridge,
  gardenGate,
  fishTank,
  bigDrum,
  bonsai,
};
