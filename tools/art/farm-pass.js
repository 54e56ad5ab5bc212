// The Farm pass: the farm at the head of its track, its token, and the pictures of its popups.
const { C, W, light, dark, item, shadow, circle, oval, box, shape, line, at } = require('./art'),
  P = require('./props');

const GOLD = '#FFCF3F',
  DEEP_GOLD = '#BC6F00',
  PALE_GOLD = '#FFF3A6',
  WHITE = '#FFF9EC';
const turned = (degrees, drawing) => `<g transform="rotate(${degrees})">${drawing}</g>`;
const around = (count, drawing) => [...Array(count)].map((_, i) => turned((i * 360) / count, drawing)).join('');
const rounded = (outline, color, width = 6) =>
  shape(outline, color, `stroke="${color}" stroke-width="${width}" stroke-linejoin="round"`);
const sparkle = (x, y, size, color = '#FFFFFF') =>
  at(x, y, shape('M0-10Q1.5-1.5 10 0Q1.5 1.5 0 10Q-1.5 1.5-10 0Q-1.5-1.5 0-10Z', color), size / 10);

// --- the token: a scalloped medal with a sheaf of wheat on green, 128 units wide

// An ear of wheat that grows from 0, 0.
const ear = color =>
  line('M0 18V-30', color, 3) +
  [-14, -23, -32]
    .map(y => [-1, 1].map(side => at(side * 4.2, y, turned(side * 32, oval(0, 0, 3.3, 6, color)))).join(''))
    .join('') +
  oval(0, -41, 3.2, 6.2, color);
const sheaf = (color, band) =>
  [-32, 0, 32].map(angle => turned(angle, ear(color))).join('') + box(-7, -3, 14, 7, 3, band);
const scallops = color => around(12, circle(0, -45, 14, color)) + circle(0, 0, 50, color);
const token =
  at(1, 4, scallops(DEEP_GOLD)) +
  at(0, -1, scallops(GOLD) + circle(0, 0, 44, '#F2A91A') + circle(0, 0, 39, '#23795B') + circle(0, 2, 37, '#2F9468')) +
  at(0, 12, sheaf(PALE_GOLD, C.coral), 0.98) +
  line('M-45-22A50 50 0 0 1-20-46', PALE_GOLD, 5);

// --- the farm, 1000 by 480 units

const BARN = '#D9503F';
const crossed = (x, y, w, h) =>
  box(x, y, w, h, 2, dark(BARN, 0.18)) +
  line(`M${x} ${y}h${w}v${h}h${-w}ZM${x} ${y}l${w} ${h}M${x + w} ${y}l${-w} ${h}`, WHITE, 5);
const barn =
  shadow(30, -2, 190, 26) +
  box(92, -176, 62, 176, 6, '#C9D3DE') +
  box(132, -176, 22, 176, 6, '#A9B4C8') +
  line('M93-140H153M93-100H153M93-60H153', '#98A3BA', 3) +
  shape('M88-174A35 35 0 0 1 158-174Z', C.lagoon) +
  shape('M-100 0V-108L-66-166 0-196 66-166 100-108V0Z', BARN) +
  line(
    [-80, -60, -40, -20, 0, 20, 40, 60, 80].map(x => `M${x}-2V${-188 + Math.abs(x) * 0.7}`).join(''),
    dark(BARN, 0.1),
    2,
  ) +
  line('M-110-98L-70-169 0-201 70-169 110-98', '#6E4A55', 17) +
  line('M-101-96L-64-159 0-188 64-159 101-96', WHITE, 5) +
  crossed(-50, -84, 50, 82) +
  crossed(0, -84, 50, 82) +
  box(-24, -152, 48, 44, 4, WHITE) +
  box(-19, -147, 38, 34, 2, '#5D3B45') +
  shape('M-19-113Q-12-132 0-127T19-113Z', GOLD) +
  item('rooster', 0, -206, 40, { flat: true });

const sail =
  line('M0 0V-112', W.woodDark, 5) +
  box(3, -112, 28, 84, 3, WHITE) +
  line('M3-91H31M3-70H31M3-49H31M17-112V-28', '#E2C79A', 2);
const windmill =
  shadow(14, -2, 80, 14) +
  shape('M-48 0L-30-140H30L48 0Z', '#F6E2C8') +
  shape('M22 0L14-140H30L48 0Z', '#E2C5A8') +
  rounded('M-36-140Q-32-176 0-186Q32-176 36-140Z', C.coralDeep) +
  shape('M-14 0V-28a14 14 0 0 1 28 0V0Z', C.lagoonDeep) +
  circle(0, -76, 9, C.lagoon) +
  at(0, -146, turned(24, around(4, sail)) + circle(0, 0, 9, W.woodDark));

const cloud = (x, y, k) =>
  at(
    x,
    y,
    oval(0, 0, 62, 17, W.cloudShade) +
      circle(-22, -8, 20, '#FFFFFF') +
      circle(6, -16, 27, '#FFFFFF') +
      oval(0, -2, 60, 13, '#FFFFFF'),
    k,
  );
const wheatRows = [0, 1, 2, 3, 4]
  .flatMap(row =>
    [...Array(16)].map((_, i) =>
      at(
        i * 21 - 6 - row * 7 + (i % 3) * 2,
        306 + row * 19 - i * 1.2,
        turned(((i * 7 + row * 3) % 5) * 4 - 6, ear(row % 2 ? '#FFE58A' : '#E5A524')),
        0.52 + row * 0.04,
      ),
    ),
  )
  .join('');
const place = rows =>
  rows.map(([kind, x, y, o, k = 1]) => (P[kind] ? at(x, y, P[kind](o), k) : item(kind, x, y, o))).join('');

const farm =
  '<defs><linearGradient id="farm-sky" x2="0" y2="1"><stop stop-color="#86D3F0"/><stop offset="1" stop-color="#FFF1D6"/></linearGradient></defs>' +
  box(0, 0, 1000, 300, 0, 'url(#farm-sky)') +
  circle(400, 120, 150, 'url(#sun)') +
  circle(400, 120, 34, '#FFF6CF') +
  cloud(70, 150, 0.7) +
  cloud(740, 110, 0.9) +
  cloud(930, 170, 0.6) +
  shape('M0 230Q180 160 400 215T1000 195V480H0Z', '#A9D89A') +
  shape('M700 226Q860 228 1000 196V250L720 262Z', '#F3D36B') +
  place([
    ['tree', 30, 238, { seed: 3, kind: 'tall' }, 0.5],
    ['tree', 400, 240, { seed: 4, color: 'deep' }, 0.5],
    ['tree', 950, 250, { seed: 5, color: 'amber' }, 0.6],
  ]) +
  shape('M0 270Q260 226 520 262T1000 250V480H0Z', W.lawn) +
  at(290, 272, windmill, 0.74) +
  shape('M530 296H600Q570 370 680 480H400Q520 380 530 296Z', W.path) +
  shape('M0 290L322 270 300 372 0 396Z', '#F5C348') +
  wheatRows +
  at(566, 304, barn, 0.92) +
  place([
    ['tree', 790, 290, { seed: 7 }, 0.75],
    ['scarecrow', 130, 350, {}, 0.95],
    ['hay', 420, 316, {}, 0.9],
    ['fence', 790, 312, { w: 150 }],
    ['fence', 940, 312, { w: 150 }],
    ['horse', 900, 350, 78],
    ['cow', 790, 366, 84],
    ['ewe', 960, 388, 54],
    ['pig', 868, 398, 50],
    ['tractor', 385, 400, 104],
    ['person', 520, 372, { seed: 25, hat: '#FFE08A', top: C.lagoon, arm: 'up' }, 1.25],
    ['person', 580, 384, { seed: 12, dress: true, hold: 'basket', arm: 'out' }, 1.25],
    ['person', 690, 388, { seed: 21, child: true, hold: 'carrot', arm: 'out' }, 1.25],
    ['dog', 636, 402, 42],
    ['sunflower', 24, 430, 54],
    ['sunflower', 64, 436, 60],
    ['patch', 190, 450, {}, 1.05],
    ['pumpkin', 300, 446, {}],
    ['wheelbarrow', 380, 462, {}],
    ['rooster', 700, 448, 44],
    ['baby-chick', 738, 452, 22],
    ['baby-chick', 762, 456, 22],
    ['flowers', 860, 462, { seed: 4 }],
    ['bush', 970, 470, { seed: 2, flowers: '#FFFFFF' }],
  ]) +
  box(0, 0, 1000, 480, 0, 'url(#daylight)');

// --- the pictures of the popups, drawn in a frame of 128 units

const stub = (dy, color) =>
  rounded(`M-54 ${dy - 32}H54V${dy - 11}a11 11 0 0 0 0 22V${dy + 32}H-54V${dy + 11}a11 11 0 0 0 0-22Z`, color, 8);
const ticket =
  turned(
    -10,
    stub(3, DEEP_GOLD) +
      stub(-2, GOLD) +
      box(-34, -27, 68, 50, 8, C.plum) +
      at(0, 8, sheaf(PALE_GOLD, C.coral), 0.66) +
      line('M-50-28H-41', PALE_GOLD, 4),
  ) +
  sparkle(50, -46, 11, PALE_GOLD) +
  sparkle(-50, 46, 7, PALE_GOLD);

const bolt = 'M8-34L-20 6H-3L-10 36 20-8H3Z';
const booster =
  at(-20, -18, token, 0.62) +
  at(2, 8, token, 0.78) +
  at(40, 24, rounded(bolt, WHITE, 13) + rounded(bolt, C.coral, 4), 0.85);

const plus = circle(0, 0, 24, WHITE) + circle(0, 0, 20, C.leaf) + line('M-10 0H10M0-10V10', '#FFFFFF', 6);
const calendar =
  box(-52, -44, 96, 98, 14, '#D9C39A') +
  box(-52, -48, 96, 97, 14, '#FFFFFF') +
  shape('M-52-22V-34a14 14 0 0 1 14-14H30a14 14 0 0 1 14 14V-22Z', C.coral) +
  line('M-28-56V-40M20-56V-40', C.plum, 7) +
  at(-4, 13, token, 0.48) +
  at(40, 38, plus, 0.92);

const bar = (x, height, color) =>
  box(x, 58 - height, 36, height, 7, dark(color)) + box(x, 58 - height, 36, height - 5, 7, color);
const levels = bar(-58, 30, C.lagoon) + bar(-18, 50, C.lagoon) + bar(22, 72, C.marigold) + at(40, -38, token, 0.38);

// The great chest: farm green, with a token for its lock.
const CHEST = '#2F9468';
const bands = (y, height) => [-44, 32].map(x => box(x, y, 12, height, 2, GOLD)).join('');
const chestBody =
  box(-56, 6, 112, 50, 7, CHEST) +
  box(-56, 6, 112, 14, 0, dark(CHEST)) +
  line('M-54 32H54M-54 43H54', dark(CHEST, 0.25), 1.5) +
  bands(8, 46) +
  [3, 49].map(y => box(-60, y + 2, 120, 9, 4, DEEP_GOLD) + box(-60, y, 120, 9, 4, GOLD)).join('') +
  at(0, 16, token, 0.34);
const ground = oval(0, 59, 62, 5, 'url(#soft)', 'opacity=".35"');
const chest =
  ground +
  shape('M-56 6V-14Q-56-42-28-42H28Q56-42 56-14V6Z', light(CHEST, 0.12)) +
  line('M-54-10H54M-50-26H50', dark(CHEST, 0.15), 1.5) +
  bands(-41, 46) +
  line('M-24-35H8', light(CHEST, 0.55), 4) +
  chestBody +
  sparkle(54, -46, 9, GOLD) +
  sparkle(-56, -38, 6, GOLD);
const treasure = (name, x, y, size, turn) => item(name, x, y, size, { flat: true, turn });
const openChest =
  ground +
  box(-54, -58, 108, 66, 14, GOLD) +
  box(-47, -51, 94, 58, 9, dark(CHEST, 0.4)) +
  circle(0, -12, 50, 'url(#glow)') +
  treasure('red-paper-lantern', -34, 0, 40, -14) +
  treasure('compass', 34, 4, 38, 12) +
  treasure('wrapped-gift', 0, 0, 50, 0) +
  [-44, -28, -12, 4, 20, 36, 46]
    .map((x, i) => circle(x, 2 - (i % 2) * 4, 9, '#E09A16') + circle(x, 1 - (i % 2) * 4, 7.5, '#FFD84A'))
    .join('') +
  chestBody;
const lastChance = at(-8, -4, chest, 0.88) + item('alarm-clock', 34, 62, 60, { flat: true, turn: 10 });

const hues = [C.coral, C.marigold, C.lagoon, C.leaf, C.plumLight];
const sparks = [...Array(18)]
  .map((_, i) => turned(i * 20, sparkle(0, -(i % 2 ? 57 : 47), i % 3 ? 3.5 : 5.5, hues[i % hues.length])))
  .join('');

module.exports = ({ picture, scene }) => {
  const add = (name, drawing, size) => picture('pass-' + name, at(0, 0, drawing, size / 128), size);
  scene('pass-farm', farm, 1000, 480);
  add('token', token, 128);
  add('levels', levels, 140);
  add('sparks', sparks, 240);
  const prizes = { ticket, booster, chest, 'chest-open': openChest, 'extra-days': calendar, 'last-chance': lastChance };
  for (const name in prizes) add(name, prizes[name], 200);
};
