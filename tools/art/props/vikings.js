// The Vikings: fjord, village and highland, each thing with its foot (or waterline) at (0, 0).
const { W, rng, mix, light, dark, item, shadow, circle, oval, box, shape, line, at } = require('../art');
const { person } = require('./park'),
  { move, alive, blink, smoke } = require('../life');

const tar = '#553C36',
  timber = '#7C5440',
  oak = '#AC7A50',
  pale = '#E6C391',
  turf = '#7FAE58',
  slate = '#929CB2',
  iron = '#AEB9C9',
  linen = '#FBF1DC',
  gold = '#F2B93F',
  red = '#D24B3F',
  blue = '#3F72AE',
  green = '#2F8C78',
  plum = '#8A5CA6',
  ink = '#3A2A3A',
  ember = '#FFC65C';
const dyes = [red, blue, gold, green, plum, '#E58440'];

const times = (count, draw) => [...Array(count)].map((_, i) => draw(i)).join('');
const mirrored = drawing => drawing + at(0, 0, drawing, 1, true);
const rounded = (d, fill, width = 6) =>
  shape(d, fill, `stroke="${fill}" stroke-width="${width}" stroke-linejoin="round"`);
const shade = (d, opacity = 0.16) => shape(d, W.shadow, `opacity="${opacity}"`);
const noShadow = drawing => drawing.replace(/<ellipse[^>]*url\(#soft\)[^>]*>/, '');
const foam = (w, y = 0) =>
  line(`M${-w} ${y}` + times(Math.round(w / 14), () => `q14 8 28 0`), '#FFFFFF', 4, 'opacity=".85"');
const flame = (x, y, size) =>
  move('sway', { amount: 6, period: 0.8, pivot: [x, y] }, item('fire', x, y, size, { flat: true })) +
  blink(x, y - size * 0.35, size / 22, 1.4);
const roundShield = (x, y, r, hue, other = linen) =>
  circle(x + 0.8, y + 1, r + 1, tar) +
  circle(x, y, r, other) +
  shape(`M${x} ${y}v${-r}a${r} ${r} 0 0 1 ${r} ${r}ZM${x} ${y}v${r}a${r} ${r} 0 0 1 ${-r} ${-r}Z`, hue) +
  circle(x, y, r * 0.32, dark(iron, 0.25)) +
  circle(x - 0.5, y - 0.5, r * 0.22, light(iron, 0.5));
// Looks to the left; its neck ends at (0, 0).
const dragonHead = (hue, crest = red) =>
  shape('M2-26l14-10l-4 12l12-3l-9 11l10 3l-14 7Z', crest) +
  shape('M8 2Q14-26-6-28Q-14-28-18-23L-34-21Q-39-17-34-12L-16-11L-29-5Q-27 0-20-1L-8-4L-6 2Z', hue) +
  line('M-31-19L-17-21Q-12-26-5-25', light(hue, 0.4), 2.4) +
  shape('M-31-12l2 4l2-4l2 4l2-4Z', '#FFFFFF') +
  line('M-17-9q-12 0-20 3', crest, 2.2) +
  circle(-9, -19, 3.6, '#FFFFFF') +
  circle(-10, -19, 1.8, ink);

// ---- People

const hairs = ['#5A3A2E', '#2F2633', '#D99445', '#B8502F', '#E9E0DA'];
// The hair colour that person() picks for a seed: its fourth random number.
function hairOf(seed, child) {
  const r = rng(seed * 131 + 7);
  times(3, r);
  return hairs[Math.floor(r() * (child ? 4 : 5))];
}
const headgear = {
  horns:
    mirrored(shape('M9-62Q21-61 19-77Q27-60 12-55Z', linen) + line('M13-56Q23-60 21-71', '#D9C7A6', 1.4)) +
    shape('M-13-55Q-13-70 0-70T13-55Z', iron) +
    shape('M3-70Q13-68 13-55H6Q8-64 3-70Z', dark(iron, 0.16)) +
    line('M-8-61q1-5 5-6', '#FFFFFF', 2) +
    line('M-12.500-55.500H12.500', gold, 3.4),
  cone:
    shape('M-13-55Q-11-68 0-74Q11-68 13-55Z', iron) +
    shape('M0-74Q11-68 13-55H3Z', dark(iron, 0.16)) +
    line('M-12.500-55.500H12.500M0-72V-50', dark(iron, 0.36), 2.8),
  fur: shape('M-11-58Q-10-71 0-71T11-58Z', green) + box(-14, -61, 28, 7.5, 3.7, '#A9805C'),
  band: line('M-12-55Q0-60 12-55', gold, 2.6),
};
const gear = {
  shield: hue => roundShield(13, -25, 10.5, hue),
  spear: () => line('M14 0V-72', oak, 2.6) + shape('M14-88l4.500 12l-4.500 6l-4.500-6Z', iron),
  crook: () => line('M14 0V-62q0-10 7-10t6 9', oak, 3),
  horn: () => shape('M8-33l10-2q2 13 11 14q-17 7-21-12Z', linen) + line('M8-33l10-2', gold, 3),
  lyre: () =>
    line('M-1-37V-24M3-37V-24M7-37V-24', linen, 1) +
    line('M-5-38V-24Q3-13 11-24V-38Z', gold, 3.4) +
    circle(12, -26, 3, '#FBCBA2'),
};
// One of our people in northern dress. The seed picks beard or braids, helmet and cloak, unless they are named.
function viking({ seed = 1, helmet, cloak, carry, beard, ...o } = {}) {
  const woman = beard === undefined ? seed % 5 === 1 || seed % 5 === 3 : !beard,
    hair = hairOf(seed, o.child),
    top = o.top || dyes[seed % 6],
    k = o.child ? 0.78 : 1,
    drop = { sit: 10, bench: 7 }[o.pose] || 0,
    worn = drawing => at(0, drop * k, drawing, k);
  helmet ??= (woman ? ['band', 'horns', 'none', 'band'] : ['horns', 'cone', 'horns', 'fur'])[seed % 4];
  cloak ??= seed % 3 === 0 && !o.child && dyes[(seed + 1 + (seed % 4)) % 6];

  const behind = cloak
    ? shape(`M-10-39H10L20 ${-9 - drop * 0.6}Q0 ${-3 - drop * 0.6} -19 ${-9 - drop * 0.6}Z`, dark(cloak, 0.18))
    : '';
  let front = woman
    ? shape('M-5-35H5L8-13Q0-11-8-13Z', linen) + mirrored(circle(4.5, -34, 2.2, gold))
    : line('M-8.500-21H8.500', tar, 3.4) + box(-2.2, -23.2, 4.4, 4.4, 1, gold);
  if (cloak) front += times(5, i => circle(i * 5.5 - 11, -37.5 + (i % 4 ? 1.5 : 0), 4, i % 2 ? '#E2D2B8' : '#F4E9D6'));
  if (woman)
    front += mirrored(
      times(4, i => oval(11.5 + i * 0.3, -45 + i * 4.6, 3.2, 3.1, i % 2 ? light(hair, 0.2) : hair)) +
        circle(12.5, -27.5, 2, red),
    );
  else if (!o.child)
    front +=
      shape(
        `M-11.500-50Q-13-36 ${seed % 2 ? '-4-31L0-25L4-31' : '-6-30L0-33L6-30'}Q13-36 11.500-50Q8-45 0-47.500Q-8-45-11.500-50Z`,
        hair,
      ) +
      line('M-7-44Q-3-47.500 0-46.500Q3-47.500 7-44', light(hair, 0.3), 2.4) +
      shape('M-2.600-43q2.600 4 5.200 0Z', '#F7B9A6');
  front += (headgear[helmet] || '') + (carry ? gear[carry](dyes[(seed + 2) % 6]) : '');

  // The raised arm is a moving part and stays last.
  const [body, arm = ''] = person({ ...o, seed, top, dress: woman }).split(/(?=<g data-life)/);
  return worn(behind) + body + worn(front) + arm;
}
const aboard = (x, y, o, k = 1) => at(x, y, noShadow(viking(o)), k);

// ---- Plants, stones and animals

function birch({ hue = '#B5CE5C', seed = 1 } = {}) {
  const r = rng(seed * 19),
    puffs = [...Array(10)].map((_, i) => [[-1, 1, 0][i % 3] * (16 + r() * 12 - i), -72 - i * 8, 25 - i * 0.6]),
    layer = (fill, grow, dx, dy) =>
      puffs.map(([x, y, s]) => circle((x + dx).toFixed(1), y + dy, s * grow, fill)).join('');
  return (
    shadow(16, 2, 46, 14) +
    shape('M-7 0Q-2-40-5-90H4Q4-40 8 0Q0 4-7 0Z', '#F7F3EA') +
    shade('M3-90Q4-40 8 0L3 2Q0-40 1-90Z') +
    line('M-5-10h5M2-22h3M-3-33h4M1-45h3', tar, 2.4) +
    layer(dark(hue, 0.28), 1, 2, 4) +
    layer(hue, 0.92, -1, -1) +
    layer(light(hue, 0.32), 0.52, -6, -7) +
    puffs.map(([x, y]) => line(`M${x.toFixed()} ${y + 4}q3 4 7 0`, dark(hue, 0.3), 2.2, 'opacity=".5"')).join('')
  );
}
const spruce = ({ hue = '#3F8471' } = {}) =>
  shadow(16, 2, 46, 14) +
  box(-6, -24, 12, 26, 4, tar) +
  times(5, i => {
    const y = -16 - i * 28,
      w = 48 - i * 8;
    return (
      rounded(
        `M0 ${y - 50}Q${w * 0.4} ${y - 16} ${w} ${y}l${-w * 0.4}-3L${w * 0.3} ${y + 5}L0 ${y}L${-w * 0.3} ${y + 5}L${-w * 0.6} ${y - 3}L${-w} ${y}Q${-w * 0.4} ${y - 16} 0 ${y - 50}Z`,
        dark(hue, 0.22),
        4,
      ) +
      rounded(
        `M0 ${y - 50}Q4 ${y - 20} ${w * 0.3} ${y - 4}L0 ${y - 7}L${-w * 0.3} ${y - 1}L${-w * 0.6} ${y - 7}L${-w + 3} ${y - 2}Q${-w * 0.4} ${y - 16} 0 ${y - 50}Z`,
        hue,
        3,
      ) +
      line(`M${-w * 0.25} ${y - 24}q${-w * 0.15} 10 ${-w * 0.45} 16`, light(hue, 0.3), 3)
    );
  });
const heatherBush = ({ hue = '#B377C2' } = {}) =>
  shadow(6, 0, 34, 8) +
  shape('M-28 0Q-28-18 0-20T28 0Q0 6-28 0Z', '#62895C') +
  times(11, i => {
    const x = i * 5 - 25,
      y = -8 - (i % 2) * 8 - (25 - Math.abs(x)) * 0.3;
    return (
      line(`M${x} ${y}l${x / 7}-11`, i % 3 ? hue : dark(hue, 0.18), 5.5) +
      circle(x + x / 7 - 1, y - 11, 1.8, light(hue, 0.6))
    );
  });
const fern = () =>
  shadow(5, 0, 24, 6) +
  times(
    7,
    i =>
      line(
        `M0 0q${(i - 3) * 3} -22 ${(i - 3) * 9} ${Math.abs(i - 3) * 6 - 32}`,
        i % 2 ? '#4F9468' : '#6FB070',
        7,
        'stroke-dasharray="1 5"',
      ) + line(`M0 0q${(i - 3) * 3} -22 ${(i - 3) * 9} ${Math.abs(i - 3) * 6 - 32}`, '#3F7D5C', 1.6),
  );
const lupins = () =>
  shadow(4, 0, 20, 5) +
  shape('M-18 0Q-14-13 0-11T18 0Q0 4-18 0Z', '#5E9A62') +
  times(4, i =>
    times(5, j =>
      oval(
        i * 9 - 13 + j * (i - 1.5) * 0.5,
        -13 - (i % 2) * 7 - j * 4.5,
        4.8 - j * 0.7,
        3,
        light(i % 2 ? '#6E6FD0' : '#D06FB0', j * 0.12),
      ),
    ),
  );
const cottonGrass = () =>
  times(
    5,
    i =>
      line(`M${i * 3 - 6} 0q0-10 ${i * 3 - 6} ${-16 - (i % 2) * 7}`, '#6E9559', 1.8) +
      circle(i * 6 - 12, -18 - (i % 2) * 7, 3.8, '#FFFFFF'),
  );
const boulder = (hue = slate) =>
  rounded('M-30-2L-25-24L-8-36L16-31L30-12L28-1Z', dark(hue, 0.16)) +
  rounded('M-29-4L-25-24L-8-36L12-32L8-14L-6-4Z', hue, 4) +
  rounded('M-22-24L-8-33L6-31L-6-22Z', light(hue, 0.36), 3);
const slateRock = ({ mossy = true } = {}) =>
  shadow(8, 1, 44, 10) +
  boulder() +
  (mossy ? shape('M-14-35Q2-44 20-32Q16-24 9-28Q3-22-2-29Q-10-27-14-35Z', turf) : '') +
  at(32, 4, boulder(), 0.4);
const cairn = () =>
  shadow(6, 0, 26, 7) +
  times(
    5,
    i =>
      oval(i % 2 ? 2 : -1, -7 - i * 10, 20 - i * 3.6, 7.5, dark(slate, 0.15)) +
      oval(i % 2 ? 0 : -3, -9 - i * 10, 17 - i * 3.3, 5, light(slate, 0.25)),
  );
const peak = () =>
  rounded('M-190 0L-96-130L-60-104L10-214L80-116L112-140L196 0Q0 22-190 0Z', dark(slate, 0.1), 10) +
  rounded('M-190 0L-96-130L-84-70L-60-104L10-214L-6-120L24-70L-4 10Q-100 10-190 0Z', light(slate, 0.16), 8) +
  rounded('M10-214L52-154L30-162L14-138L-4-160L-30-150ZM-96-130L-76-114L-94-100L-112-108Z', '#FFFFFF', 9) +
  shape('M-200 4Q-160-34-110-14Q-60-40-10-12Q60-42 110-14Q170-34 204 4Q0 30-200 4Z', '#9DBB7C');
const runes = [
  'M0 0V-14M0-14l6 4l-6 4l6 6',
  'M0 0V-14M0-6l6-5M0-10l5-4',
  'M2 0V-14M-3-9l5-5l5 5',
  'M5-14l-6 5l6 4l-6 5',
  'M2 0V-14M-3-14l5 6l5-6',
];
function runeStone({ seed = 1 } = {}) {
  const h = 70 + (seed % 3) * 12;
  return (
    shadow(12, 1, 36, 9) +
    rounded(`M-20-2L-18 ${16 - h}L-4 ${-h}L14 ${8 - h}L21-2Z`, dark(slate, 0.16), 8) +
    rounded(`M-20-2L-18 ${16 - h}L-4 ${-h}L9 ${7 - h}L13-2Z`, light(slate, 0.2), 6) +
    line(`M-15-10V${20 - h}Q-4 ${-2 - h} 7 ${16 - h}L9-12`, red, 2, 'opacity=".8"') +
    times(2 + (seed % 3 ? 1 : 0), i => at(-6, 33 - h + i * 18, line(runes[(seed + i) % 5], '#E6FFF6', 2.4))) +
    shape('M-25 2Q-18-12-8-3Q0-9 6 3Z', turf) +
    blink(-3, -h / 2, 1.1, 5, seed / 5, 'glow', 0.5)
  );
}
const altarStone = () =>
  shadow(10, 2, 60, 13) +
  mirrored(box(16, -30, 20, 31, 6, dark(slate, 0.25))) +
  box(-50, -42, 100, 20, 9, dark(slate, 0.1)) +
  oval(-1, -40, 49, 11, light(slate, 0.35));
const woolly = ({ hue = '#FFFBF0', shorn } = {}) =>
  shadow(4, 0, 23, 6) +
  line('M-9-10V-1M-3-10V0M7-10V0M12-10V-1', '#5D5166', 3.4) +
  (shorn
    ? oval(1, -16, 15, 8, '#F8C9BC') + circle(17, -20, 4.5, hue)
    : times(8, i => circle(2 + Math.cos(i * 0.785) * 13, -18 + Math.sin(i * 0.785) * 7, 7.5, dark(hue, 0.12))) +
      times(7, i => circle(Math.cos(i * 0.9) * 11, -21 + Math.sin(i * 0.9) * 5, 7, hue)) +
      oval(0, -21, 10, 6, hue)) +
  oval(-18, -21, 6.5, 8, '#5D5166') +
  line('M-24-25l-4 2M-12-25l4 2', '#5D5166', 3.4) +
  circle(-18, -28, 4.6, hue) +
  circle(-20.5, -21.5, 1.4, '#FFFFFF') +
  circle(-15.5, -21.5, 1.4, '#FFFFFF');
const puffin = () =>
  line('M-4-1h-3M2-1h3', '#F58A3C', 3) +
  oval(1, -12, 8, 11, '#3F3A52') +
  oval(-2, -10, 5, 8, '#FFFFFF') +
  circle(-1, -23, 6.5, '#3F3A52') +
  circle(-2.5, -22.5, 4.4, '#FFFFFF') +
  shape('M-6-26Q-13-24-13-21L-6-19Z', '#F5683C') +
  circle(-2.5, -23.5, 1.1, ink);
const skerry = () =>
  oval(8, 4, 112, 20, '#1F6C76', 'opacity=".35"') +
  at(-58, 0, boulder(), 1.3) +
  at(60, 2, boulder(), 1.15) +
  at(0, 2, boulder(), 2) +
  shape('M-46-56Q-16-88 38-66Q30-52 14-58Q0-46-12-56Q-30-46-46-56Z', turf) +
  foam(98, 4);

// ---- Ships

// The shell of a ship, w from its middle to either stem.
const hull = (w, hue) =>
  shape(
    `M${-w}-74Q${-w + 6}-38 ${-w * 0.6}-36H${w * 0.6}Q${w - 6}-38 ${w}-74Q${w + 14}-10 ${w * 0.62} 2H${-w * 0.62}Q${-w - 14}-10 ${-w}-74Z`,
    hue,
  ) +
  shade(
    `M${-w * 0.9}-16Q${-w * 0.7}-8 0-8T${w * 0.9}-16Q${w * 0.8}-2 ${w * 0.62} 2H${-w * 0.62}Q${-w * 0.8}-2 ${-w * 0.9}-16Z`,
    0.22,
  ) +
  times(2, i =>
    line(
      `M${-w + i * 3} ${-48 + i * 16}Q${-w * 0.85} ${-24 + i * 11} ${-w * 0.55} ${-24 + i * 11}H${w * 0.55}Q${w * 0.85} ${-24 + i * 11} ${w - i * 3} ${-48 + i * 16}`,
      dark(hue, 0.3),
      2,
    ),
  ) +
  line(`M${-w}-72Q${-w + 6}-38 ${-w * 0.6}-36H${w * 0.6}Q${w - 6}-38 ${w}-72`, gold, 4);
const stems = (w, hue, head) =>
  line(`M${-w + 1}-44Q${-w - 10}-80 ${-w + 2}-108`, hue, 14) +
  line(`M${w - 1}-44Q${w + 8}-76 ${w}-98q-6-14-16-8t0 14`, hue, 9) +
  line(`M${-w - 7}-66l9 2M${-w - 8}-78l10 1M${-w - 6}-90l10 2`, gold, 2.4) +
  at(-w + 1, -104, dragonHead(head), 1.15);
function longship({ hue = red, wood = timber, seed = 1, furled } = {}) {
  const w = 150,
    edge = (i, y, belly) => `${(i - 3.5) * belly} ${y}`,
    sail =
      times(7, i =>
        shape(
          `M${edge(i, -262, 26)}Q${(i - 3.5) * 32 - 14}-190 ${edge(i, -112 - Math.sin((i / 7) * 3.14) * 12, 27)}L${edge(i + 1, -112 - Math.sin(((i + 1) / 7) * 3.14) * 12, 27)}Q${(i - 2.5) * 32 - 14}-190 ${edge(i + 1, -262, 26)}Z`,
          i % 2 ? linen : hue,
        ),
      ) +
      shade('M56-262H91Q98-190 94.500-112L60-120Q72-190 56-262Z', 0.13) +
      circle(-8, -192, 30, gold) +
      circle(-8, -192, 25, linen) +
      at(-1, -176, dragonHead(dark(hue, 0.2), gold), 0.85) +
      line('M-100-262H100', tar, 7),
    top = furled ? -210 : -290;
  return (
    oval(12, 6, w + 6, 16, '#1F6C76', 'opacity=".35"') +
    line(`M${-w + 4}-80L0 ${top + 12}L${w - 4}-76`, '#EFE0C6', 1.6) +
    box(-4, top, 8, -top - 30, 3, oak) +
    move('flutter', { amount: 9, period: 1.3, pivot: [3, top] }, shape(`M3 ${top}h44l-12 8l12 8H3Z`, gold)) +
    (furled
      ? line('M-92-182H92', tar, 6) + times(7, i => box(i * 25 - 87, -181, 25, 17, 8, i % 2 ? linen : hue))
      : move('sway', { amount: 2.2, period: 4.4, pivot: [0, -262] }, sail)) +
    move(
      'bob',
      { amount: 1.2, period: 4.4 },
      times(furled ? 2 : 5, i => aboard(i * (furled ? 130 : 40) - 74, -18, { seed: seed + i, cloak: false })) +
        (furled
          ? item('pig', 14, -28, 40, { flat: true }) + item('goat', -32, -26, 42, { flat: true })
          : aboard(-112, -30, { seed: seed + 9, helmet: 'horns', carry: 'spear' })) +
        stems(w, wood, gold) +
        hull(w, wood) +
        times(9, i => roundShield(i * 24 - 96, -31, 11, i % 2 ? gold : hue)),
    ) +
    foam(112, 1) +
    (furled
      ? ''
      : move(
          'sway',
          { amount: 20, period: 2.6, pivot: [0, -16] },
          times(6, i => line(`M${i * 32 - 84}-16l9 30`, pale, 3.4) + line(`M${i * 32 - 75} 14l3 11`, pale, 7)),
        ))
  );
}
const faering = ({ hue = blue, crew = [], hold } = {}) =>
  oval(6, 3, 62, 10, '#1F6C76', 'opacity=".35"') +
  crew
    .map((seed, i) =>
      aboard(i * 36 - (crew.length - 1) * 18, -2, { seed, cloak: false, ...(hold && !i && { hold, arm: 'out' }) }),
    )
    .join('') +
  shape('M-62-40Q-52-18-30-18H30Q52-18 62-40Q66-4 34 2H-34Q-66-4-62-40Z', oak) +
  line('M-58-18Q-48-8-30-8H30Q48-8 58-18', timber, 2) +
  line('M-62-40Q-52-18-30-18H30Q52-18 62-40', hue, 5) +
  foam(42, 1);
const shipOnStocks = () =>
  shadow(14, 6, 170, 22) +
  times(5, i => box(i * 52 - 114, -6, 20, 18, 8, timber) + oval(i * 52 - 104, 6, 9, 7, pale)) +
  times(9, i => line(`M${i * 26 - 104}-20Q${i * 28 - 116}-50 ${i * 27 - 108}-88`, timber, 6)) +
  aboard(40, -38, { seed: 12, hold: 'hammer', arm: 'out' }) +
  at(
    0,
    -8,
    stems(140, oak, pale) +
      shape('M-140-74Q-134-44-84-42H-10V-30H50V-18H128Q116-2 87 2H-87Q-154-10-140-74Z', oak) +
      line('M-138-46Q-120-30-84-30H-10M-130-26Q-110-18-84-18H50M-104-7H108', timber, 2.2),
  ) +
  times(5, i => line(`M${i * 26 + 4} ${i < 2 ? -38 : -26}Q${i * 29 + 8}-50 ${i * 28 + 4}-76`, '#C9975F', 6)) +
  line('M-70-34L-92 14M84-26L104 14', timber, 5) +
  line('M-46 16L-34-62M-26 16L-14-62M-44 2h19M-41-14h19M-39-30h19M-36-46h19', tar, 3.4);
function serpent() {
  const skin = '#8C68BE',
    // Churned water hides the part that has sunk.
    swell = (x, w) =>
      [14, 9, 4]
        .map(more => box(x - w - more, -3, (w + more) * 2, 38 + more, 22, '#4FAEA2', 'opacity=".35"'))
        .join('') +
      box(x - w, -4, w * 2, 38, 12, '#4FAEA2') +
      at(x, 0, foam(Math.round(w / 14) * 14, -3) + line(`M${-w * 0.6} 16q8 5 16 0t16 0M0 26q8 5 16 0`, '#C4EBDA', 3)),
    surfacing = (phase, drawing) => move('drift', { amount: [0, 15], period: 12, phase }, drawing),
    hump = (x, r) =>
      times(
        5,
        i =>
          `<g transform="translate(${x} ${-r * 0.4}) rotate(${i * 32 - 64})">${rounded(`M-8 ${-r - 12}L0 ${-r - 28}L8 ${-r - 12}Z`, gold, 3)}</g>`,
      ) +
      shape(
        `M${x - r - 15} 17V${-r * 0.4}a${r + 15} ${r + 15} 0 0 1 ${r * 2 + 30} 0V17h-30V${-r * 0.4}a${r - 15} ${r - 15} 0 0 0 ${30 - r * 2} 0V17Z`,
        skin,
      ) +
      line(
        `M${x - r - 6} ${-r * 0.5}a${r + 6} ${r + 6} 0 0 1 ${r} ${-r}`,
        light(skin, 0.35),
        6,
        'stroke-dasharray="2 12"',
      );
  return (
    surfacing(
      0,
      times(5, i => rounded(`M${-112 + [0, 2, 6, 8, 0][i]} ${-30 - i * 28}l20-14l-18-10Z`, gold, 3)) +
        shape('M-152 17Q-160-40-140-84T-150-140L-112-160Q-92-120-106-76T-110 17Z', skin) +
        line('M-146 8Q-152-40-134-82Q-126-104-132-122', '#EBD9F4', 10) +
        line('M-138-176l6-22M-120-170l14-18', linen, 7) +
        oval(-138, -152, 34, 28, skin) +
        oval(-172, -142, 30, 19, light(skin, 0.14)) +
        line('M-196-136Q-170-124-148-140', dark(skin, 0.5), 3) +
        shape('M-182-131l3 8l4-7Z', '#FFFFFF') +
        circle(-190, -149, 2.4, dark(skin, 0.5)) +
        circle(-132, -142, 6, '#FF9FB0', 'opacity=".6"') +
        [-158, -138]
          .map(
            x =>
              circle(x, -165, 9.5, '#FFFFFF') + circle(x - 3, -163, 4.4, ink) + circle(x - 4.5, -165, 1.4, '#FFFFFF'),
          )
          .join(''),
    ) +
    surfacing(0.42, hump(-20, 42)) +
    surfacing(0.34, hump(104, 30)) +
    surfacing(
      0.26,
      shape('M180 17Q178-24 198-46L208-40Q198-16 204 17Z', skin) + rounded('M202-40L186-68L204-60L226-68Z', gold),
    ) +
    swell(-131, 42) +
    swell(-20, 72) +
    swell(104, 58) +
    swell(192, 30)
  );
}
const fishRack = ({ w = 170 } = {}) =>
  shadow(10, 0, w * 0.6, 10) +
  mirrored(line(`M${w / 2 - 14} 0L${w / 2 + 4}-104M${w / 2 + 14} 0L${w / 2 - 4}-104`, timber, 5)) +
  [-90, -50]
    .map(
      (y, row) =>
        line(`M${-w / 2 - 10} ${y}H${w / 2 + 10}`, oak, 5) +
        move(
          'sway',
          { amount: 5, period: 3, phase: row * 0.2, pivot: [0, y] },
          times(Math.floor(w / 18) - 1, i =>
            at(
              i * 18 - w / 2 + 22,
              y,
              shape('M-5 2h10l-4 7Q10 22 0 35Q-10 22-1 9Z', (i + row) % 3 ? '#8FA9BD' : '#E2A56E') +
                line('M-2 14q-2 7 0 12', '#F4F1E8', 2) +
                circle(1, 29, 1.1, ink),
            ),
          ),
        ),
    )
    .join('');
const timberPile = () =>
  shadow(8, 0, 50, 10) +
  [4, 3, 2]
    .map((count, row) =>
      times(count, i =>
        at(
          (i - (count - 1) / 2) * 20,
          -10 - row * 17,
          circle(0, 0, 10.5, timber) +
            circle(-0.5, -0.5, 8, pale) +
            circle(0, 0, 3.5, 'none', `stroke="${oak}" stroke-width="1.4"`),
        ),
      ),
    )
    .join('');

// ---- Buildings

const planks = (x, y, w, h, hue = timber) =>
  box(x, y, w, h, 3, hue) +
  line(
    times(Math.floor(w / 13), i => `M${x + 8 + i * 13} ${y + 2}v${h - 4}`),
    dark(hue, 0.28),
    1.8,
  ) +
  box(x + w * 0.9, y, w * 0.1, h, 0, W.shadow, 'opacity=".16"') +
  box(x, y, w, 18, 0, W.shadow, 'opacity=".22"');
const footing = w =>
  times(Math.round(w / 20), i =>
    box((i * w) / Math.round(w / 20) - w / 2 - 1, -12, 21, 13, 5, i % 2 ? slate : light(slate, 0.25)),
  );
const litWindow = (x, y, hue) =>
  box(x - 13, y - 3, 26, 24, 4, hue) + box(x - 9, y, 18, 17, 2, '#FFE39A') + line(`M${x} ${y}v17`, tar, 2.4);
const doorway = (w, h, hue) =>
  shape(`M${-w - 5} 0V${w - h}a${w + 5} ${w + 5} 0 0 1 ${w * 2 + 10} 0V0Z`, hue) +
  shape(`M${-w} 0V${w - h}a${w} ${w} 0 0 1 ${w * 2} 0V0Z`, '#43303A') +
  oval(0, -h * 0.35, w, h * 0.35, 'url(#glow)', 'opacity=".8"');
// Boards along a gable whose top is at (0, y); they cross and end in dragon heads.
const gable = (y, w, h, hue, k = 0.6) =>
  mirrored(
    line(`M${w} ${y + h}L${(-14 * w) / h} ${y - 14}`, hue, 11 * k + 2) + at((-14 * w) / h, y - 12, dragonHead(hue), k),
  );
function turfRoof(w, y, h, seed = 1) {
  const r = rng(seed * 5),
    half = w / 2;
  return (
    shape(
      `M${-half - 14} ${y + 6}Q${-half - 2} ${y - h * 0.7} ${-half + 26} ${y - h + 6}Q0 ${y - h - 14} ${half - 26} ${y - h + 6}Q${half + 2} ${y - h * 0.7} ${half + 14} ${y + 6}Z`,
      turf,
    ) +
    shade(
      `M${half - 26} ${y - h + 6}Q${half + 2} ${y - h * 0.7} ${half + 14} ${y + 6}H${half - 26}Q${half - 20} ${y - h * 0.5} ${half - 44} ${y - h + 3}Z`,
      0.13,
    ) +
    shape(
      `M${-half + 2} ${y - h * 0.35}Q${-half + 8} ${y - h * 0.75} ${-half + 30} ${y - h + 10}Q0 ${y - h - 8} ${half * 0.4} ${y - h + 5}Q${-half * 0.4} ${y - h * 0.8} ${-half + 2} ${y - h * 0.35}Z`,
      light(turf, 0.28),
    ) +
    line(`M${-half - 14} ${y + 9}H${half + 14}`, tar, 6) +
    times(Math.round((w + 24) / 14) + 1, i =>
      circle(-half - 12 + (i * (w + 24)) / Math.round((w + 24) / 14), y + (i % 2) * 2, 8, dark(turf, 0.14)),
    ) +
    times(Math.round(w / 9), i => {
      const u = ((r() - 0.5) * (w - 40)).toFixed(),
        v = (y - 12 - r() * (h - 26)).toFixed();
      return i % 2
        ? line(`M${u} ${v}l-3-6M${u} ${v}l3-7`, dark(turf, 0.25), 2)
        : circle(u, v, 2.8, ['#FFFFFF', '#FFDD6B', '#E2B4EE'][i % 3]);
    })
  );
}
const longhouse = ({ w = 230, hue = red, wood = timber, seed = 1 } = {}) =>
  shadow(22, 0, w * 0.64, 20) +
  planks(-w / 2, -66, w, 66, wood) +
  footing(w) +
  mirrored(litWindow(w * 0.36, -46, hue)) +
  (w > 200 ? mirrored(roundShield(w * 0.22, -34, 10, hue)) : '') +
  turfRoof(w, -66, 80, seed) +
  box(w * 0.22, -156, 24, 20, 4, slate) +
  box(w * 0.22 - 3, -160, 30, 7, 3, light(slate, 0.3)) +
  shape('M-32 0V-62L0-102L32-62V0Z', light(wood, 0.16)) +
  doorway(15, 54, hue) +
  circle(0, -74, 5, gold) +
  gable(-104, 42, 50, pale, 0.5) +
  smoke(w * 0.22 + 12, -166);
// A steep roof of wooden scales with its eaves at y.
const shingles = (y, low, high, h, hue = tar) =>
  rounded(`M${-low} ${y}L${-high} ${y - h}H${high}L${low} ${y}Z`, hue) +
  times(Math.floor(h / 13), j => {
    const half = low - ((low - high) * (j + 0.6) * 13) / h,
      count = Math.max(1, Math.round(half / 8));
    return line(
      `M${-half} ${y - 8 - j * 13}` + times(count, () => `q${half / count} 10 ${(half * 2) / count} 0`),
      light(hue, 0.22),
      2,
    );
  }) +
  shade(`M${low + 3} ${y + 3}L${high + 3} ${y - h}H${high * 0.6}L${low * 0.75} ${y + 3}Z`) +
  line(`M${-low} ${y + 2}H${low}`, oak, 5);
const knotwork = (x, y, count, hue) =>
  line(
    `M${x} ${y}q6-9 12 0` + times(count - 1, () => 't12 0') + `M${x} ${y}q6 9 12 0` + times(count - 1, () => 't12 0'),
    hue,
    2.2,
  );
const greatHall = () =>
  shadow(30, 2, 290, 30) +
  planks(-220, -96, 440, 96) +
  footing(440) +
  mirrored(litWindow(186, -62, red) + litWindow(116, -62, red) + roundShield(151, -50, 13, blue)) +
  turfRoof(440, -96, 96, 4) +
  planks(-130, -226, 260, 46, oak) +
  mirrored(litWindow(100, -207, red)) +
  shingles(-222, 152, 116, 62, '#8E4A3E') +
  mirrored(line('M-112-286q-16-2-20-20', gold, 10) + at(-132, -302, dragonHead(gold), 0.9)) +
  line('M-114-286H114', gold, 7) +
  shape('M-80 0V-120L0-236L80-120V0Z', oak) +
  line(
    times(11, i => `M${i * 14 - 70}-2V${-228 + Math.abs(i - 5) * 20}`),
    dark(oak, 0.22),
    1.8,
  ) +
  box(-84, -122, 168, 20, 4, red) +
  knotwork(-72, -112, 12, gold) +
  roundShield(0, -160, 22, red, gold) +
  doorway(32, 88, gold) +
  mirrored(
    box(58, -104, 17, 104, 4, red) +
      line(
        times(7, i => `M60 ${-92 + i * 13}l13-6`),
        gold,
        2.4,
      ),
  ) +
  gable(-240, 100, 136, pale, 0.95) +
  box(-64, -4, 128, 11, 4, light(slate, 0.3)) +
  blink(0, -34, 2, 2.2) +
  smoke(70, -296, 1.2);
const staveTower = () =>
  shadow(22, 2, 126, 20) +
  planks(-86, -58, 172, 58) +
  footing(172) +
  mirrored(litWindow(58, -40, gold)) +
  planks(-52, -140, 104, 44) +
  shingles(-58, 104, 58, 44) +
  times(3, i => circle(i * 28 - 28, -116, 6, '#FFE39A')) +
  planks(-24, -208, 48, 34) +
  shingles(-136, 72, 34, 44) +
  mirrored(at(-42, -178, dragonHead(gold), 0.6) + at(-68, -100, dragonHead(gold), 0.6)) +
  shingles(-204, 38, 2, 58) +
  circle(0, -268, 6, gold) +
  shape('M-26 0V-50L0-84L26-50V0Z', oak) +
  doorway(13, 46, red) +
  gable(-86, 34, 44, pale, 0.4);
const storehouse = ({ hue = blue } = {}) =>
  shadow(14, 2, 70, 14) +
  times(3, i => box(i * 34 - 40, -24, 12, 24, 3, slate)) +
  planks(-42, -72, 84, 52) +
  shape('M-54-68V-104L0-146L54-104V-68Z', oak) +
  line('M-52-80H52M-52-92H52M-50-104H50M-34-116H34', dark(oak, 0.25), 2) +
  litWindow(0, -110, hue) +
  at(0, -22, doorway(11, 38, hue)) +
  line('M-68-98L0-152L68-98', turf, 15) +
  gable(-144, 66, 53, pale, 0.45) +
  line('M-10-20L-14 4M10-20L14 4M-11-12H11M-13-3H13', pale, 3);
const boatHouse = () =>
  shadow(20, 2, 124, 18) +
  shape('M-112 0Q-98-120 0-158Q98-120 112 0Z', turf) +
  shade('M0-158Q98-120 112 0H80Q74-110 0-158Z') +
  shape('M-88 0Q-76-104 0-138Q76-104 88 0Z', timber) +
  line(
    times(9, i => `M${i * 16 - 64}-2V${-132 + (i - 4) ** 2 * 3.6}`),
    tar,
    1.8,
  ) +
  doorway(44, 92, pale) +
  shape('M0-66Q6-34 34-30Q28-4 0 2Q-28-4-34-30Q-6-34 0-66Z', oak) +
  line('M0-68V0M-28-20Q-8-18 0-34Q8-18 28-20', timber, 2.6) +
  mirrored(line('M88-2Q76-104-10-144', pale, 7) + at(-12, -142, dragonHead(pale), 0.55) + at(100, 3, boulder(), 0.6)) +
  roundShield(0, -114, 10, blue);
const smithy = () =>
  shadow(20, 2, 140, 18) +
  planks(-104, -96, 208, 92, tar) +
  line('M-80-70v22M-66-70v26M-52-70v18', iron, 3.4) +
  times(2, i => line(`M${i * 22 - 34}-52q-4-16 5-16t5 16`, iron, 3.4)) +
  mirrored(box(98, -98, 11, 100, 3, oak)) +
  turfRoof(208, -98, 58, 7) +
  rounded('M24-2V-66L42-100V-178H72V-100L90-66V-2Z', slate) +
  shade('M62-180H75V-100L93-66V1H78V-66L62-100Z') +
  line('M42-160H72M42-140H72M42-120H72M40-98H74M30-78H84M56-160v20M50-120v22M64-98v20', dark(slate, 0.25), 2) +
  box(36, -186, 42, 10, 4, light(slate, 0.3)) +
  shape('M36-18V-42a21 21 0 0 1 42 0V-18Z', '#43303A') +
  oval(57, -20, 20, 6, '#F5683C') +
  flame(57, -18, 36) +
  smoke(57, -192, 1.2);
const anvil = () =>
  shadow(6, 0, 24, 7) +
  box(-13, -17, 26, 18, 4, oak) +
  shape('M-26-34H18V-27Q8-26 8-21L13-16H-11L-6-21Q-8-27-14-27Q-22-28-26-34Z', '#5F6880') +
  line('M-10-36H12', '#FF8A3C', 4) +
  blink(2, -42, 0.8, 1.1, 0, 'glint', 1);
function turfMill() {
  const pivot = [-92, -44];
  return (
    shadow(20, 2, 104, 18) +
    planks(-64, -96, 134, 96) +
    at(3, 0, footing(134) + at(0, -12, footing(134)) + turfRoof(134, -96, 70, 9)) +
    at(26, 0, doorway(14, 58, green)) +
    litWindow(-22, -70, green) +
    move(
      'spin',
      { period: 9, pivot },
      at(
        ...pivot,
        times(
          12,
          i => `<g transform="rotate(${i * 30})">${box(-2.5, -48, 5, 48, 1, oak) + box(-8, -58, 16, 14, 2, pale)}</g>`,
        ) +
          circle(0, 0, 43, 'none', `stroke="${tar}" stroke-width="8"`) +
          circle(0, 0, 9, tar) +
          circle(0, 0, 4, gold),
      ),
    ) +
    at(
      -92,
      10,
      times(5, i => circle(i * 15 - 30, (i % 2) * 4, 10, '#FFFFFF', 'opacity=".92"')),
    )
  );
}
const cascade = () =>
  shape('M-36-150Q0-158 36-150Q46-80 48 0H-48Q-46-80-36-150Z', '#9FDCCB') +
  shape('M-22-152H10Q14-80 16 0H-30Q-28-80-22-152Z', '#D6F4EA') +
  line('M-36-149Q0-158 36-149', '#FFFFFF', 6) +
  times(2, j =>
    move(
      'drift',
      { amount: [0, 9], period: 1.8, phase: j / 4 },
      line(
        times(4, i => `M${i * 18 - 31 + j * 9} ${-132 + ((i * 37 + j * 50) % 76)}v${28 + (i % 2) * 12}`),
        '#FFFFFF',
        4,
      ),
    ),
  ) +
  move(
    'bob',
    { amount: 2.5, period: 0.9 },
    times(7, i => circle(i * 17 - 51, (i % 2) * 7 + 2, 15, '#D6F4EA')) +
      times(6, i => circle(i * 18 - 45, (i % 2) * -6 - 2, 13, '#FFFFFF')),
  ) +
  smoke(-26, -6, 1.1);
const palisade = ({ w = 200 } = {}) =>
  shadow(8, 0, w * 0.56, 8) +
  times(Math.round(w / 14), i =>
    at(
      i * 14 - w / 2 + 7,
      0,
      shape(`M-7 0V${-48 - (i % 3) * 3}l7-12l7 12V0Z`, i % 2 ? oak : mix(oak, timber, 0.5)) +
        shape(`M-7 ${-48 - (i % 3) * 3}l7-12l7 12Z`, pale),
    ),
  ) +
  line(`M${-w / 2}-16H${w / 2}M${-w / 2}-36H${w / 2}`, tar, 3);
const villageGate = () =>
  mirrored(
    shadow(66, 0, 26, 8) +
      box(52, -128, 20, 130, 5, timber) +
      line(
        times(6, i => `M54 ${-20 - i * 14}l16-7`),
        gold,
        2.4,
      ) +
      at(-62, -126, dragonHead(oak), 0.95),
  ) +
  box(-78, -120, 156, 20, 5, red) +
  knotwork(-72, -110, 12, gold) +
  roundShield(0, -114, 16, blue);
const watchtower = () =>
  shadow(14, 2, 56, 12) +
  line('M-34 0L-24-110M34 0L24-110M-32-12L26-62L-24-104M32-12L-26-62L24-104', timber, 6) +
  line('M-32-110V-186M32-110V-186', timber, 5) +
  aboard(0, -112, { seed: 20, carry: 'horn', helmet: 'cone' }) +
  box(-40, -134, 80, 30, 4, oak) +
  times(3, i => roundShield(i * 25 - 25, -119, 10, dyes[i])) +
  shingles(-190, 50, 3, 40, '#8E4A3E');
const plankBridge = () =>
  shadow(6, 30, 70, 12) +
  box(-66, -24, 132, 56, 4, tar) +
  times(10, i => box(i * 13 - 65, -26, 12, 52, 3, i % 2 ? oak : light(oak, 0.18))) +
  [-24, 28].map(y => line(`M-62 ${y}v-22H62v22M0 ${y}v-22`, timber, 5)).join('');
const drystoneWall = ({ w = 140 } = {}) =>
  shadow(8, 0, w * 0.58, 8) +
  times(3, row =>
    times(Math.round(w / 20) - (row % 2), i =>
      box(
        i * 20 - w / 2 + (row % 2) * 10,
        -11 - row * 9,
        19,
        11,
        4.5,
        [dark(slate, 0.1), light(slate, 0.3), slate][(i + row * 2) % 3],
      ),
    ),
  );

// ---- Daily life

const feastTable = ({ seed = 1, food } = {}) =>
  shadow(10, 2, 116, 14) +
  times(5, i => aboard(i * 40 - 80, -22, { seed: seed + i, ...(i % 2 && { carry: 'horn' }) })) +
  mirrored(line('M80-20L72 0M80-20L90 0', tar, 6)) +
  box(-106, -40, 212, 26, 5, timber) +
  box(-106, -42, 212, 22, 5, pale) +
  box(-106, -36, 212, 10, 0, red) +
  food
    .map((name, i) => oval(i * 40 - 80, -29, 15, 6, linen) + item(name, i * 40 - 80, -26, 24, { flat: true }))
    .join('');
const highSeat = () =>
  shadow(8, 0, 40, 10) +
  box(-24, -80, 48, 76, 10, red) +
  mirrored(box(22, -84, 9, 86, 3, oak) + at(-27, -82, dragonHead(gold), 0.5)) +
  box(-26, -22, 52, 14, 5, '#EFE0C6') +
  aboard(0, -4, { seed: 24, pose: 'bench', helmet: 'horns', cloak: plum, beard: true, top: blue, carry: 'horn' }, 1.2);
const cauldron = () =>
  shadow(6, 2, 42, 10) +
  line('M-34 2L3-88M34 2L-3-88', timber, 5) +
  line('M0-80V-56M-18-44Q0-68 18-44', '#5F6880', 2) +
  line('M-18 2L16-4M18 2L-16-4', tar, 7) +
  flame(0, 0, 30) +
  shape('M-22-44H22Q28-16 0-16T-22-44Z', '#4F566E') +
  oval(0, -44, 23, 7, '#79839B') +
  oval(0, -44, 18, 4.5, '#F0A94F') +
  smoke(0, -54, 0.6);
const fireBasket = () =>
  shadow(5, 0, 16, 5) + line('M0 0V-52', tar, 5) + flame(0, -56, 26) + shape('M-12-62H12L7-49H-7Z', '#5F6880');
const tradeTent = ({ hue = red, goods, seed = 1 } = {}) =>
  shadow(14, 2, 96, 15) +
  shape('M-76 0L0-136L76 0Z', dark(hue, 0.55)) +
  mirrored(times(4, i => shape(`M0-140L${92 - i * 13} 0H${79 - i * 13}Z`, i % 2 ? linen : hue))) +
  shade('M0-140L92 0H40Z', 0.12) +
  aboard(0, -20, { seed }) +
  gable(-146, 96, 146, oak, 0.4) +
  box(-58, -30, 116, 30, 4, oak) +
  box(-62, -34, 124, 11, 4, pale) +
  knotwork(-48, -12, 8, light(hue, 0.5)) +
  times(6, i => item(goods[i >> 1], i * 19 - 47, -26 + (i % 2) * 2, 22, { flat: true }));
const shieldRack = () =>
  shadow(8, 0, 56, 9) +
  times(
    4,
    i => line(`M${i * 24 - 36} 0V-74`, oak, 2.6) + shape(`M${i * 24 - 36}-90l4.500 12l-4.500 6l-4.500-6Z`, iron),
  ) +
  line('M-50 0V-50H50V0', timber, 5) +
  times(3, i => roundShield(i * 32 - 32, -22, 15, dyes[i * 2 - (i >> 1) * 3]));
// The teams lean back and sway as one; the ribbon hangs over the mud.
function tugOfWar() {
  const team = (side, seeds) =>
    seeds
      .map(
        (seed, i) =>
          `<g transform="translate(${side * (62 + i * 36)} 0) scale(${side} 1) rotate(15)">${viking({ seed, pose: 'walk', arm: 'out', child: i === 3, top: side < 0 ? red : blue })}</g>`,
      )
      .join('');
  return move(
    'drift',
    { amount: [7, 0], period: 4 },
    team(-1, [30, 31, 32, 33]) +
      team(1, [34, 36, 35, 37]) +
      line('M-196-6Q-186-26-160-27L-46-34Q0-30 46-34L160-27Q186-26 196-6', '#F1DDAE', 4) +
      line('M-160-27L-46-34Q0-30 46-34L160-27', oak, 4, 'stroke-dasharray="0.500 7" opacity=".6"') +
      shape('M0-33l-7 18l7-4l7 4Z', gold),
  );
}
const loom = () =>
  shadow(8, 0, 44, 9) +
  line('M-32 0L-28-86M32 0L28-86M-38-78H38', timber, 6) +
  line(
    times(7, i => `M${i * 7.5 - 22.5}-40V-14`),
    linen,
    1.4,
  ) +
  times(5, i => box(-25, -75 + i * 8, 50, 8, 0, [red, linen, blue, gold, red][i])) +
  times(7, i => circle(i * 7.5 - 22.5, -12, 3.4, slate));
const clayOven = () =>
  shadow(10, 0, 52, 11) +
  shape('M-40-8Q-42-66 0-66T40-8Z', '#D9A077') +
  shade('M10-65Q42-58 40-8H24Q28-46 10-65Z') +
  footing(84) +
  shape('M-18-12V-24a15 15 0 0 1 30 0V-12Z', '#43303A') +
  oval(-3, -16, 12, 5, ember) +
  blink(-3, -20, 1, 1.8) +
  smoke(4, -70, 0.7);
const warBanner = ({ hue = red } = {}) =>
  shadow(6, 0, 14, 5) +
  line('M0 0V-128', timber, 5) +
  circle(0, -131, 4.5, gold) +
  move(
    'flutter',
    { amount: 7, period: 1.8, pivot: [2, -120] },
    times(5, i => circle(2 + Math.cos(0.15 + i * 0.31) * 47, -124 + Math.sin(0.15 + i * 0.31) * 47, 4.5, gold)) +
      shape('M2-124H49A47 47 0 0 1 2-77Z', hue) +
      at(25, -98, dragonHead(linen, gold), 0.55),
  );
const strawTarget = () =>
  shadow(6, 0, 28, 7) +
  line('M-18 0L0-50L18 0', timber, 5) +
  circle(2, -40, 25, '#C9A052') +
  [24, 18, 12, 6].map((r, i) => circle(0, -41, r, ['#EFCF82', linen, red, gold][i])).join('') +
  line('M-4-46l-24-5M10-32l-24-3', tar, 2) +
  line('M-28-51l-5-1M-14-35l-5-1', blue, 5);
const beaconFire = () =>
  shadow(10, 0, 44, 10) +
  at(0, 0, boulder(), 1.1) +
  line('M-20-34L6-72M20-34L-6-72M0-34V-74', timber, 7) +
  flame(0, -48, 52) +
  smoke(2, -100, 0.9);
function hotSpring() {
  const stones = (from, to) =>
    times(to - from, i =>
      at(
        Math.cos((from + i) * 0.349) * 122,
        Math.sin((from + i) * 0.349) * 52 + 8,
        boulder(i % 2 ? slate : '#B3AEB6'),
        0.52 + (i % 3) * 0.07,
      ),
    );
  const soaking = (x, y, seed) =>
    `<clipPath id="soak${seed}"><rect x="${x - 30}" y="${y - 70}" width="60" height="70"/></clipPath><g clip-path="url(#soak${seed})">${aboard(x, y + 29, { seed, cloak: false, top: linen })}</g>` +
    line(`M${x - 17} ${y - 2}q17 9 34 0`, '#FFFFFF', 4);
  return (
    oval(0, 4, 150, 68, '#EBD9A6') +
    oval(0, 0, 124, 54, '#A9EBE2') +
    oval(0, 2, 98, 40, '#6FD3D6') +
    stones(9, 19) +
    soaking(-64, 2, 40) +
    soaking(-16, -14, 41) +
    soaking(36, -10, 42) +
    soaking(72, 12, 43) +
    soaking(-6, 26, 44) +
    item('duck', 34, 30, 18, { flat: true }) +
    stones(1, 9) +
    smoke(-88, -6, 1.1) +
    smoke(96, -14, 1.3)
  );
}
const geyser = () =>
  oval(0, 0, 50, 18, '#EBD9A6') +
  oval(0, -3, 30, 11, '#D9B77E') +
  oval(0, -5, 18, 6, '#6FD3D6') +
  move(
    'bob',
    { amount: 4, period: 1.2 },
    shape('M-7-8Q-6-60-20-96H20Q6-60 7-8Z', '#C9F1EC') +
      line('M-1-14V-84', '#FFFFFF', 4) +
      times(5, i => circle(i * 13 - 26, -98 - (i % 2) * 7, 12, '#FFFFFF')) +
      at(2, -106, noShadow(woolly())),
  );
function troll() {
  const hide = '#8FA3B8',
    lit = light(hide, 0.26),
    dim = dark(hide, 0.2),
    foot = (x, y) =>
      oval(x, y - 34, 25, 38, dim) +
      oval(x - 3, y - 35, 20, 33, lit) +
      times(4, i => circle(x - 19 + i * 12, y - 70 + i * i, 9.5 - i, lit));
  return (
    shadow(24, 2, 230, 34) +
    at(-168, -2, boulder(), 1.9) +
    move(
      'drift',
      { amount: [0, 2.5], period: 9 },
      shape('M-100-8Q-104-170 10-176Q126-170 134-8Z', dim) +
        shape('M-100-8Q-104-170 10-176Q96-168 104-8Z', hide) +
        shape(
          'M-84-116Q-56-186 16-182Q92-178 118-104Q100-90 88-108Q72-88 54-112Q34-94 18-118Q-4-100-18-122Q-40-104-52-124Q-70-104-84-116Z',
          turf,
        ) +
        shape('M-62-146Q-30-182 20-178Q-20-166-34-144Z', light(turf, 0.3)) +
        times(9, i => circle(i * 17 - 48, -140 - ((i * 13) % 24), 3, i % 2 ? '#FFFFFF' : '#FFDD6B')) +
        at(52, -166, noShadow(spruce()), 0.42) +
        at(14, -172, noShadow(heatherBush()), 0.7) +
        line('M30-58q6 7 12 0', dim, 3.4),
    ) +
    line('M96-26L160-22', dim, 46) +
    foot(196, -2) +
    foot(150, 8) +
    line('M-62-62Q-36-14 14-24', dim, 40) +
    line('M-64-66Q-38-20 12-28', lit, 31) +
    times(4, i => line(`M18 ${-42 + i * 10}l${22 - Math.abs(i - 1.5) * 3} ${i * 2 - 3}`, lit, 10)) +
    mirroredAbout(-122, oval(-62, -104, 22, 14, hide) + oval(-62, -104, 12, 7, '#D5A9A4')) +
    circle(-120, -90, 58, dim) +
    circle(-124, -93, 54, lit) +
    shape(
      'M-178-104Q-184-152-126-154Q-68-156-66-106Q-80-112-84-128Q-100-114-112-132Q-130-116-142-132Q-156-112-166-122Z',
      '#62895C',
    ) +
    shape('M-172-70Q-166-6-122 2Q-78-6-72-70Q-94-48-122-52Q-150-48-172-70Z', '#C9D6AE') +
    line('M-148-44q2 18 10 28M-122-34v26M-98-44q-2 18-10 28', '#A4B78C', 3) +
    line('M-160-102q10 9 20 0M-108-102q10 9 20 0', ink, 3.4) +
    oval(-123, -52, 13, 9, '#6A4652') +
    mirroredAbout(-123, shape('M-108-50l4-17l6 15Z', linen)) +
    oval(-124, -80, 21, 18, '#D5A9A4') +
    oval(-130, -86, 8, 5, '#EFD0C8') +
    times(3, i =>
      move(
        'rise',
        { amount: 60, grow: 0.9, period: 6, phase: i / 3, at: [-170, -150, 1] },
        line('M-7-8H7L-7 8H7', '#FFFFFF', 4.5),
      ),
    )
  );
}
const mirroredAbout = (x, drawing) => drawing + at(2 * x, 0, drawing, 1, true);

module.exports = {
  fern,
  lupins,
  cottonGrass: alive(cottonGrass, 'sway', 5, 3),
  birch: alive(birch, 'sway', 1.4, 4.4),
  spruce: alive(spruce, 'sway', 0.8, 5),
  faering: alive(faering, 'bob', 1.6, 3.6),
  viking,
  heatherBush,
  slateRock,
  cairn,
  peak,
  runeStone,
  altarStone,
  woolly,
  puffin,
  skerry,
  longship,
  shipOnStocks,
  serpent,
  fishRack,
  timberPile,
  longhouse,
  greatHall,
  staveTower,
  storehouse,
  boatHouse,
  smithy,
  anvil,
  turfMill,
  cascade,
  palisade,
  villageGate,
  watchtower,
  plankBridge,
  drystoneWall,
  feastTable,
  highSeat,
  cauldron,
  fireBasket,
  tradeTent,
  shieldRack,
  tugOfWar,
  loom,
  clayOven,
  warBanner,
  strawTarget,
  beaconFire,
  hotSpring,
  geyser,
  troll,
};
