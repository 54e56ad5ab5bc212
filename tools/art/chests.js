// The three chests, each closed and open. They are drawn in a frame of 160 units around 0, 0.
const { mix, light, dark, circle, oval, box, shape, line, at } = require('./art');

const looks = {
  bronze: { wood: '#8F5A38', metal: '#E39B5E', gem: null, coins: 2 },
  silver: { wood: '#3F8FB5', metal: '#D5DDE8', gem: '#63CFC2', coins: 3 },
  gold: { wood: '#8A4FA8', metal: '#FFC53D', gem: '#FF5F6D', coins: 4 },
};
const BANDS = [-46, 30],
  BAND = 16;

// A metal part with its shade below and a highlight on its upper edge.
const plate = (x, y, w, h, metal) =>
  box(x, y + 2.5, w, h, 4, dark(metal, 0.35)) +
  box(x, y, w, h, 4, metal) +
  box(x + 3, y + 1.5, w - 6, 3, 1.5, light(metal, 0.6));
const rivet = (x, y, metal) => circle(x, y + 0.8, 2.4, dark(metal, 0.4)) + circle(x, y, 2.2, light(metal, 0.7));
const coin = (x, y) =>
  circle(x, y + 1.5, 9, '#C9820F') +
  circle(x, y, 9, '#FFD84A') +
  circle(x, y, 5.5, '#F5B61F') +
  oval(x - 3, y - 4, 2.6, 1.4, '#FFF6C8');
const sparkle = (x, y, size) =>
  at(x, y, shape('M0-10Q1.5-1.5 10 0Q1.5 1.5 0 10Q-1.5 1.5-10 0Q-1.5-1.5 0-10Z', '#FFFFFF'), size / 10);

function body({ wood, metal }) {
  return (
    box(-62, 12, 124, 58, 8, wood) +
    box(-62, 12, 124, 16, 0, dark(wood)) +
    line('M-60 38H60M-60 52H60', dark(wood, 0.25), 1.8) +
    BANDS.map(
      x =>
        box(x + 2, 14, BAND, 54, 0, dark(wood)) +
        box(x, 14, BAND, 54, 0, metal) +
        rivet(x + 8, 34, metal) +
        rivet(x + 8, 50, metal),
    ).join('') +
    plate(-66, 60, 132, 11, metal) +
    plate(-66, 10, 132, 11, metal)
  );
}

function lock({ metal, gem }) {
  const outline = 'M-14 4H14V24Q14 35 0 40Q-14 35-14 24Z',
    round = color => `stroke="${color}" stroke-width="4" stroke-linejoin="round"`;
  return (
    at(0, 3, shape(outline, dark(metal, 0.4), round(dark(metal, 0.4)))) +
    shape(outline, light(metal, 0.25), round(light(metal, 0.25))) +
    (gem
      ? shape('M0 9L9 20L0 33L-9 20Z', dark(gem)) +
        shape('M0 9L9 20H-9Z', gem) +
        shape('M0 9L0 20H-9Z', light(gem, 0.6))
      : circle(0, 17, 4.5, dark(metal, 0.75)) + shape('M-2 18H2L4 29H-4Z', dark(metal, 0.75)))
  );
}

function closedLid({ wood, metal }) {
  const dome = 'M-62 8V-10Q-62-46-30-46H30Q62-46 62-10V8Z';
  return (
    `<clipPath id="dome"><path d="${dome}"/></clipPath><g clip-path="url(#dome)">` +
    box(-62, -46, 124, 56, 0, wood) +
    box(-62, -46, 124, 17, 0, light(wood, 0.25)) +
    line('M-62-29H62M-62-14H62', dark(wood, 0.25), 1.8) +
    BANDS.map(
      x =>
        box(x + 2, -46, BAND, 56, 0, dark(wood)) +
        box(x, -46, BAND, 56, 0, metal) +
        box(x, -46, BAND, 17, 0, light(metal, 0.45)) +
        rivet(x + 8, -16, metal),
    ).join('') +
    '</g>' +
    line('M-20-38H4', '#FFFFFF', 3, 'opacity=".5"') +
    plate(-66, -2, 132, 11, metal)
  );
}

function openLid({ wood, metal, gem, coins }) {
  const inside = 'M-54 6L-61-42Q-62-62-38-62H38Q62-62 61-42L54 6Z',
    heap = [];
  for (let row = coins - 1; row >= 0; row--) {
    const count = 7 - row - (row > 1 ? 1 : 0);
    for (let i = 0; i < count; i++) heap.push(coin((i - (count - 1) / 2) * 15.5, 6 - row * 10 + ((i * 5) % 3) * 1.5));
  }
  return (
    shape(inside, dark(wood, 0.4), `stroke="${dark(metal, 0.3)}" stroke-width="13" stroke-linejoin="round"`) +
    shape(inside, dark(wood, 0.45), `stroke="${metal}" stroke-width="9" stroke-linejoin="round"`) +
    line('M-53-42H53M-52-24H52', dark(wood, 0.6), 1.8) +
    oval(0, -8, 58, 50, 'url(#glow)') +
    plate(-9, -72, 18, 14, light(metal, 0.25)) +
    box(-58, 0, 116, 14, 3, mix(wood, '#C9820F', 0.7)) +
    heap.join('') +
    (gem ? shape('M22-16H36L41-9L29 5L17-9Z', dark(gem, 0.15)) + shape('M22-16H36L41-9H17Z', light(gem, 0.35)) : '') +
    sparkle(-32, -26, 9) +
    sparkle(30, -38, 7) +
    sparkle(-6, -46, 5)
  );
}

const SIZE = 240;
const ground = oval(0, 72, 76, 8, 'url(#soft)', 'opacity=".35"');

// Adds the pictures with the function of interface.js.
module.exports = ({ picture }) => {
  for (const [name, look] of Object.entries(looks)) {
    const add = (suffix, lid) =>
      picture(`chest-${name}${suffix}`, at(0, 0, ground + lid + body(look) + lock(look), SIZE / 160), SIZE);
    add('', closedLid(look));
    add('-open', openLid(look));
  }
};
