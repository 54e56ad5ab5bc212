// The park's big things, drawn from plain shapes: every prop stands with its foot at (0, 0) and is lit from the upper left.
const { C, W, rng, light, dark, item, shadow, circle, oval, box, shape, line, at } = require('../art');
const { move, alive, blink, smoke } = require('../life');

const greens = {
  leaf: '#6FB04C',
  moss: '#8DBB4A',
  deep: '#4E9A5B',
  mint: '#7CC08A',
  blossom: '#F5A6B8',
  amber: '#F2B04A',
};

// Three stacked tones of the same puffs, each smaller and nearer to the light.
function foliage(puffs, color, r) {
  const layer = (fill, grow, dx, dy, keep = 1) =>
    puffs
      .filter((p, i) => i % keep === 0)
      .map(([x, y, s]) => circle((x + dx).toFixed(1), (y + dy).toFixed(1), (s * grow).toFixed(1), fill))
      .join('');
  const ticks = [];
  for (const [x, y, s] of puffs)
    for (let i = 0; i < 4; i++) {
      const px = x + (r() - 0.6) * s * 1.2,
        py = y + (r() - 0.6) * s * 1.2;
      if (ticks.every(([a, b]) => Math.hypot(a - px, b - py) > 17)) ticks.push([px, py]);
    }
  const leaves = ticks.map(([x, y]) => `<path d="M${x.toFixed(1)} ${y.toFixed(1)}q4 4 8 0"/>`).join('');
  return (
    layer(dark(color, 0.3), 1, 2, 4) +
    layer(color, 0.95, -1, -1) +
    layer(light(color, 0.22), 0.7, -6, -8) +
    layer(light(color, 0.42), 0.36, -11, -14, 2) +
    `<g fill="none" stroke="${dark(color, 0.35)}" stroke-width="2.4" stroke-linecap="round" stroke-opacity=".45">${leaves}</g>`
  );
}

function tree({ color = 'leaf', kind = 'round', seed = 1 } = {}) {
  const c = greens[color] || color,
    r = rng(seed * 77);
  const trunk =
    shape('M-9 0Q-5-30-7-70H8Q6-30 11 0Q0 5-9 0Z', W.woodDark) + shape('M-9 0Q-5-30-7-70H-1Q-1-30-1 2Z', W.wood);
  const ground = shadow(22, 2, 66, 20);
  if (kind === 'pine') {
    const tier = (y, w, h) =>
      shape(
        `M0 ${y - h}Q${w * 0.35} ${y - h * 0.35} ${w} ${y - 6}Q${w * 0.9} ${y + 6} ${w * 0.55} ${y + 3}Q0 ${y + 14} ${-w * 0.55} ${y + 3}Q${-w * 0.9} ${y + 6} ${-w} ${y - 6}Q${-w * 0.35} ${y - h * 0.35} 0 ${y - h}Z`,
        dark(c, 0.25),
      ) +
      shape(
        `M0 ${y - h}Q${w * 0.15} ${y - h * 0.35} ${w * 0.5} ${y - 4}Q0 ${y + 6} ${-w * 0.55} ${y - 3}Q${-w * 0.88} ${y + 1} ${-w * 0.96} ${y - 7}Q${-w * 0.35} ${y - h * 0.35} 0 ${y - h}Z`,
        c,
      ) +
      shape(
        `M-2 ${y - h + 6}Q${-w * 0.2} ${y - h * 0.35} ${-w * 0.75} ${y - 8}Q${-w * 0.4} ${y - 6} ${-w * 0.2} ${y - 10}Q${-w * 0.1} ${y - h * 0.5} -2 ${y - h + 6}Z`,
        light(c, 0.3),
      );
    return (
      shadow(18, 2, 50, 16) +
      box(-7, -26, 14, 28, 4, W.woodDark) +
      tier(-18, 52, 70) +
      tier(-58, 42, 62) +
      tier(-96, 31, 56)
    );
  }
  const puffs = [];
  if (kind === 'tall')
    for (let i = 0; i < 9; i++)
      puffs.push([(i % 2 ? 13 : -13) + (r() - 0.5) * 8, -64 - i * 12, 30 - Math.abs(i - 3.5) * 2.6]);
  else {
    const n = 8;
    for (let i = 0; i < n; i++) {
      const a = (i / n) * 6.283 + r() * 0.4;
      puffs.push([Math.cos(a) * 38, -112 + Math.sin(a) * 28, 27 + r() * 8]);
    }
    puffs.push([0, -116, 44]);
  }
  let extra = '';
  if (kind === 'willow')
    for (let i = 0; i < 19; i++) {
      const x = -66 + i * 7.3,
        top = -112 + Math.abs(x) * 0.25,
        len = 62 - Math.abs(x) * 0.18 + r() * 22;
      extra += line(
        `M${x} ${top}q${(r() - 0.5) * 8} ${len / 2} ${(x / 9).toFixed(1)} ${len.toFixed(1)}`,
        i % 3 ? (i % 2 ? c : dark(c, 0.18)) : light(c, 0.25),
        8,
      );
    }
  if (kind === 'fruit')
    for (let i = 0; i < 9; i++) {
      const a = r() * 6.28,
        q = r() * 42;
      extra +=
        circle((Math.cos(a) * q).toFixed(1), (-110 + Math.sin(a) * q * 0.8).toFixed(1), 6, '#E9483F') +
        circle((Math.cos(a) * q - 2).toFixed(1), (-112 + Math.sin(a) * q * 0.8).toFixed(1), 1.8, '#FFC3B0');
    }
  const branch = line('M0-50Q14-66 24-78M0-44Q-12-60-22-72', W.woodDark, 6);
  return (kind === 'tall' ? shadow(16, 2, 40, 14) : ground) + trunk + branch + foliage(puffs, c, r) + extra;
}

function bush({ color = 'leaf', seed = 1, flowers, wide = 1 } = {}) {
  const c = greens[color] || color,
    r = rng(seed * 31),
    puffs = [];
  const n = Math.round(3 + wide * 2);
  for (let i = 0; i < n; i++)
    puffs.push([(i - (n - 1) / 2) * 17, -15 - Math.sin(((i + 0.5) / n) * 3.14) * 13, 17 + r() * 4]);
  let dots = '';
  if (flowers)
    for (let i = 0; i < n * 3; i++) {
      const x = (r() - 0.5) * n * 17,
        y = -12 - r() * 30 * Math.sin((x / (n * 17) + 0.5) * 3.14);
      dots +=
        circle(x.toFixed(1), y.toFixed(1), 4.2, flowers) +
        circle((x - 0.8).toFixed(1), (y - 0.8).toFixed(1), 1.5, '#FFF1B0');
    }
  return shadow(8, 0, n * 11 + 6, 12) + foliage(puffs, c, r) + dots;
}

function flowers({ colors = [C.coral, '#FFD24D', '#FFFFFF'], w = 90, rows = 2, seed = 3 } = {}) {
  const r = rng(seed);
  let s =
    shape(
      `M${-w / 2 - 8} 0Q${-w / 2 - 6} ${-rows * 13 - 6} 0 ${-rows * 13 - 8}T${w / 2 + 8} 0Q0 12 ${-w / 2 - 8} 0Z`,
      '#8E6A4B',
    ) +
    shape(
      `M${-w / 2 - 2}-2Q${-w / 2} ${-rows * 13 - 2} 0 ${-rows * 13 - 4}T${w / 2 + 2}-3Q0 7 ${-w / 2 - 2}-2Z`,
      '#6FA34A',
    );
  for (let j = rows; j >= 0; j--)
    for (let x = -w / 2 + (j % 2) * 7 + 4; x < w / 2; x += 14) {
      const y = -j * 12 - 2 - r() * 3,
        c = colors[Math.floor(r() * colors.length)],
        px = x + r() * 4;
      s +=
        line(`M${px.toFixed(1)} ${y.toFixed(1)}v-9`, '#4C8A3F', 2.4) +
        [0, 1, 2, 3, 4]
          .map(k =>
            circle(
              (px + Math.cos(k * 1.257) * 3.4).toFixed(1),
              (y - 12 + Math.sin(k * 1.257) * 3.4).toFixed(1),
              2.9,
              c,
            ),
          )
          .join('') +
        circle(px.toFixed(1), (y - 12).toFixed(1), 2.2, '#FFE27A');
    }
  return s;
}

function awning(x, y, w, drop, a, b, stripes) {
  const s = w / stripes;
  let out = '';
  for (let i = 0; i < stripes; i++)
    out += shape(`M${x + i * s} ${y}h${s}l0 ${drop}a${s / 2} ${s / 2.4} 0 0 1 ${-s} 0Z`, i % 2 ? b : a);
  return `<g>${out}${box(x, y, w, drop * 0.3, 0, '#FFFFFF', 'opacity=".28"')}${shape(`M${x} ${y + drop}h${w}v-7h${-w}Z`, W.shadow, 'opacity=".10"')}</g>`;
}

function windowPane(x, y, w, h, o = {}) {
  const lit = o.lit ? '#FFE9A6' : '#9FD8E6';
  return (
    (o.shutter
      ? box(x - w * 0.42, y, w * 0.36, h, 3, o.shutter) + box(x + w * 1.06, y, w * 0.36, h, 3, dark(o.shutter, 0.12))
      : '') +
    box(x - 4, y - 4, w + 8, h + 8, 5, '#FFF8EA') +
    box(x, y, w, h, 3, lit) +
    shape(
      `M${x} ${y + h * 0.7}L${x + w * 0.7} ${y}H${x + w * 0.35}L${x} ${y + h * 0.35}Z`,
      '#FFFFFF',
      'opacity=".45"',
    ) +
    line(`M${x + w / 2} ${y}v${h}M${x} ${y + h / 2}h${w}`, '#FFF8EA', 3) +
    box(x - 7, y + h + 2, w + 14, 6, 3, dark('#FFF8EA', 0.12)) +
    (o.flowers
      ? [0, 1, 2, 3].map(i => circle(x + 3 + (i * (w - 6)) / 3, y + h - 1, 5.5, i % 2 ? o.flowers : '#6FA34A')).join('')
      : '')
  );
}

// Front of a house; the roof leans back so that the player looks slightly down on it.
function house({
  w = 200,
  h = 120,
  roof = 78,
  wall = '#FBE3C0',
  tiles = C.coral,
  trim = C.lagoon,
  sign,
  stripes,
  shutter,
  shop = true,
  floors = 1,
  goods,
} = {}) {
  const L = -w / 2,
    T = -h;
  let s = shape(`M${-L - 6} 0L${-L + 46} 10L${-L + 46} ${-h * 0.55}L${-L - 6} ${-h * 0.9}Z`, W.shadow, 'opacity=".13"');
  s +=
    box(L, T, w, h, 3, wall) +
    box(-L - w * 0.1, T, w * 0.1, h, 0, dark(wall, 0.12)) +
    box(L, -12, w, 12, 2, dark(wall, 0.25));
  s += box(L, T, w, 16, 0, W.shadow, 'opacity=".16"');
  s +=
    box(-L - w * 0.3, T - roof - 22, 24, 50, 3, dark(tiles, 0.3)) +
    box(-L - w * 0.3 - 4, T - roof - 28, 32, 10, 3, light(tiles, 0.25));
  const roofPath = `M${L - 16} ${T + 6}Q${L - 4} ${T - roof * 0.6} ${L + 20} ${T - roof}H${-L - 20}Q${-L + 4} ${T - roof * 0.6} ${-L + 16} ${T + 6}Q0 ${T + 12} ${L - 16} ${T + 6}Z`;
  s += shape(roofPath, tiles);
  let rows = '';
  for (let j = 1; j < 6; j++) {
    const y = T - roof + (j * (roof + 4)) / 6 + 2,
      half = w / 2 - 18 + j * 5;
    let d = `M${-half} ${y}`;
    const n = Math.round(half / 8);
    for (let i = 0; i < n; i++) d += `q${half / n} 7 ${(half * 2) / n} 0`;
    rows += d;
  }
  s +=
    line(rows, dark(tiles, 0.28), 2.6, 'opacity=".55"') + box(L + 16, T - roof - 4, w - 32, 10, 5, light(tiles, 0.35));
  s += shape(
    `M${L - 16} ${T + 6}Q${L - 4} ${T - roof * 0.6} ${L + 20} ${T - roof}h16Q${L + 10} ${T - roof * 0.5} ${L + 6} ${T + 9}Z`,
    '#FFFFFF',
    'opacity=".22"',
  );
  const doorX = shop ? -16 : -w * 0.08;
  if (floors > 1)
    for (let i = 0; i < 3; i++)
      s += windowPane(L + w * (0.14 + i * 0.29), T + 24, w * 0.13, 34, {
        shutter,
        flowers: i % 2 ? C.coral : '#FFD24D',
        lit: i === 1,
      });
  const base = -h + (floors > 1 ? 84 : 26);
  if (shop) {
    s +=
      windowPane(L + 18, base + 16, w / 2 - 48, -base - 44, { lit: true }) +
      windowPane(30, base + 16, w / 2 - 48, -base - 44, { lit: true });
    if (goods)
      for (const side of [-1, 1])
        goods.forEach((g, i) => {
          s += item(g, side * (w / 4 + 6) + (i - (goods.length - 1) / 2) * 22, -26, 24, { flat: true });
        });
    s +=
      box(-20, base + 12, 40, -base - 12, 6, dark(trim, 0.2)) +
      box(-15, base + 18, 30, -base - 40, 4, '#BDE6EA') +
      circle(11, -26, 3, '#FFD66B');
    s += awning(L + 6, base - 4, w - 12, 22, trim, '#FFF8EA', stripes || 11);
  } else {
    s +=
      windowPane(L + w * 0.12, base + 8, w * 0.2, 36, { shutter, flowers: C.coral }) +
      windowPane(-L - w * 0.32, base + 8, w * 0.2, 36, { shutter, flowers: '#FFD24D' });
    s +=
      shape(`M${doorX} 0V-48a18 18 0 0 1 36 0V0Z`, dark(trim, 0.1)) +
      shape(`M${doorX + 6} 0V-47a12 12 0 0 1 24 0V0Z`, light(trim, 0.12)) +
      circle(doorX + 26, -24, 2.6, '#FFE08A');
  }
  if (sign)
    s +=
      box(-27, T - 30, 54, 48, 14, dark(trim, 0.25)) +
      box(-27, T - 33, 54, 48, 14, '#FFF8EA') +
      item(sign, 0, T + 10, 38, { flat: true });
  return s + smoke(-L - w * 0.3 + 12, T - roof - 32);
}

function stall({ w = 150, a = C.coral, b = '#FFF8EA', goods = ['red-apple', 'tangerine', 'pear'], keeper } = {}) {
  const L = -w / 2;
  let s = shadow(14, 2, w * 0.62, 18);
  s +=
    box(L + 4, -132, 7, 132, 3, W.woodDark) +
    box(-L - 11, -132, 7, 132, 3, W.woodDark) +
    box(L + 8, -112, w - 16, 70, 0, dark(a, 0.5), 'opacity=".35"');
  if (keeper) s += at(-w * 0.12, -34, person({ seed: keeper, arm: 'up' }), 1.05);
  s += box(L, -46, w, 46, 6, W.wood) + box(L, -46, w, 8, 4, W.woodLight);
  for (let i = 1; i < 6; i++) s += line(`M${L + (i * w) / 6}-36V-3`, W.woodDark, 2, 'opacity=".5"');
  const n = goods.length,
    cw = (w - 12) / n;
  goods.forEach((g, i) => {
    const x = L + 6 + cw * i;
    for (const [dx, dy] of [
      [0.25, 0],
      [0.55, -1],
      [0.8, 0],
      [0.4, 7],
      [0.68, 7],
    ])
      s += item(g, x + cw * dx, -44 + dy, 25, { flat: true });
    s += box(x + 2, -40, cw - 4, 20, 4, W.woodLight) + line(`M${x + 6}-30h${cw - 12}`, W.wood, 2);
  });
  return s + awning(L - 10, -152, w + 20, 36, a, b, 9) + box(L - 10, -157, w + 20, 9, 4, light(a, 0.35));
}

const skins = ['#FFD9B8', '#FBCBA2', '#E2A777', '#A87250'],
  hairs = ['#5A3A2E', '#2F2633', '#D99445', '#B8502F', '#E9E0DA'];
const clothes = ['#FF7059', '#1E9C96', '#FFBC33', '#7A5599', '#4C8FD0', '#FFFFFF', '#E86A9A', '#6CB84A'];

// A small townsperson, 62 units tall. arm: down | up | out; pose: stand | walk | sit (on the ground) | bench
function person({ seed = 1, arm = 'down', pose = 'stand', top, hat, dress, child, hold } = {}) {
  const r = rng(seed * 131 + 7),
    pick = a => a[Math.floor(r() * a.length)];
  r();
  r();
  const skin = pick(skins),
    hair = pick(child ? hairs.slice(0, 4) : hairs),
    shirt = top || pick(clothes),
    legs = pick(['#4A5C8A', '#6B4A3A', '#3F6E73', '#8A6FA8']),
    long = r() < 0.5;
  const dressy = pose !== 'bench' && (dress ?? (long && r() < 0.6));
  let s = shadow(5, 0, pose === 'sit' ? 20 : 15, 6, 0.42);
  if (pose === 'bench')
    s = line('M-5.500-9V-3M5.500-9V-3', legs, 7) + oval(-5, -2, 5, 3, '#4A3A4A') + oval(6, -2, 5, 3, '#4A3A4A');
  else if (pose === 'sit')
    s +=
      line('M-5-10Q-2-3 8-3M5-11Q10-4 19-5', legs, 8) +
      oval(10, -2, 5, 3.4, dark(legs, 0.3)) +
      oval(21, -4, 5, 3.4, dark(legs, 0.3));
  else if (pose === 'walk')
    s +=
      line('M-3-17L-9-4M3-17L8-3', dressy ? skin : legs, 7) +
      oval(-8, -2, 5, 3, '#4A3A4A') +
      oval(11, -1, 5, 3, '#4A3A4A');
  else
    s +=
      line('M-4.5-17V-4M4.5-17V-4', dressy ? skin : legs, 7) +
      oval(-4, -1.5, 5, 3, '#4A3A4A') +
      oval(6, -1.5, 5, 3, '#4A3A4A');
  const drop = pose === 'sit' ? 10 : pose === 'bench' ? 7 : 0;
  let b = '';
  if (long) b += shape('M-13-50Q-16-34-10-32H10Q16-34 13-50Z', dark(hair, 0.15));
  b += line('M8-35Q14-30 13-22', dark(shirt, 0.18), 6) + circle(13, -20, 3.2, skin);
  b += dressy
    ? shape('M-7-39Q0-42 7-39L14-12Q0-7-14-12Z', shirt) + shape('M3-40L7-39L14-12Q10-10 6-10Z', dark(shirt, 0.15))
    : shape('M-8-38Q0-42 8-38L9.500-15Q0-12-9.500-15Z', shirt) +
      shape('M4-40L8-38L9.500-15Q7-13.500 4-13.500Z', dark(shirt, 0.15));
  const trim = Math.floor(r() * 4),
    pale = shirt === '#FFFFFF' ? C.lagoonLight : light(shirt, 0.55);
  if (trim === 1) b += line('M-8-31H8M-9-24H9', pale, 2.6);
  if (trim === 2) b += circle(0, -32, 1.5, pale) + circle(0, -26, 1.5, pale) + circle(0, -20, 1.5, pale);
  if (trim === 3) b += line('M-6-38Q0-34 6-38M3-36V-27', pick(clothes), 4.5);
  if (pose === 'bench') b += oval(-5.5, -15.5, 6, 4.5, light(legs, 0.12)) + oval(5.5, -15.5, 6, 4.5, legs); // the lap
  const arms = {
    down: ['M-8-35Q-14-30-13-22', -13, -20],
    up: ['M-8-35Q-17-38-18-50', -18, -52],
    out: ['M-8-34Q-15-28-22-31', -24, -31],
  }[arm];
  const limb =
    line(arms[0], light(shirt, 0.12), 6) +
    circle(arms[1], arms[2], 3.2, skin) +
    (hold && arm === 'up' ? item(hold, -20, -48, 24, { flat: true }) : '');
  if (arm !== 'up') b += limb;
  b +=
    circle(0, -51, 11.5, skin) +
    circle(-4, -50, 1.5, '#3A2A3A') +
    circle(4, -50, 1.5, '#3A2A3A') +
    line('M-2.500-45.500q2.500 2 5 0', '#A8513F', 1.5) +
    circle(-7, -46.5, 2, '#FF8F7A', 'opacity=".45"') +
    circle(7, -46.5, 2, '#FF8F7A', 'opacity=".45"');
  b +=
    shape('M-12.500-49Q-14-64 0-64Q14-64 12.500-49Q10-57 2-57.500Q-8-57-12.500-49Z', hair) +
    shape('M-11-54Q-9-62 0-62Q-7-60-9-55Z', light(hair, 0.4));
  if (hat)
    b +=
      oval(0, -58, 18, 5, dark(hat, 0.12)) +
      shape('M-10-58Q-10-70 0-70T10-58Z', hat) +
      line('M-10-60Q0-57 10-60', C.coral, 3);
  if (hold && arm !== 'up') b += item(hold, arms[1] - 2, arms[2] + 12, 24, { flat: true });
  const k = child ? 0.78 : 1,
    shoulder = { pivot: [-8 * k, (drop - 36) * k] };
  return (
    at(0, 0, s + at(0, drop, b), k) +
    (arm !== 'up'
      ? ''
      : move(
          ...(hold
            ? ['sway', { amount: 7, period: 3.2, ...shoulder }]
            : ['wave', { amount: 32, period: 6, ...shoulder }]),
          at(0, drop * k, limb, k),
        ))
  );
}

function bench({ color = W.wood } = {}) {
  return (
    shadow(8, 0, 48, 11) +
    line('M-32-16V0M32-16V0', '#5D5166', 5) +
    box(-42, -44, 84, 9, 4, light(color, 0.2)) +
    box(-42, -32, 84, 9, 4, color) +
    line('M-32-44V-14M32-44V-14', '#5D5166', 5) +
    box(-45, -20, 90, 10, 4, light(color, 0.3)) +
    box(-45, -12, 90, 4, 2, dark(color, 0.3))
  );
}

const lamp = () =>
  shadow(8, 0, 18, 6) +
  box(-9, -8, 18, 8, 3, '#4E6470') +
  box(-3, -96, 6, 92, 2, '#5F7A85') +
  circle(0, -104, 30, 'url(#glow)', 'opacity=".55"') +
  shape('M-10-112H10L7-94H-7Z', '#FFF0B3') +
  shape('M-13-111Q0-127 13-111Z', '#4E6470') +
  box(-8, -95, 16, 4, 2, '#4E6470');

const fence = ({ w = 120 } = {}) => {
  let s = shadow(6, 0, w * 0.55, 6, 0.2) + box(-w / 2, -26, w, 5, 2, '#F3E5CC') + box(-w / 2, -12, w, 5, 2, '#F3E5CC');
  for (let x = -w / 2; x <= w / 2; x += 15)
    s += shape(`M${x - 4} 0V-30L${x}-36L${x + 4}-30V0Z`, '#FFF9EC') + box(x + 1, -31, 3, 31, 0, '#E3D2B6');
  return s;
};

function fountain() {
  const sparkle = (x, y, phase) => blink(x, y, 0.7, 1.6, phase, 'glint', 1),
    jet = (x, h) => line(`M0-100Q${x * 0.5} ${-100 - h} ${x}-62`, '#E9FBFA', 5, 'opacity=".9"');
  return (
    shadow(16, 6, 112, 40) +
    oval(0, 0, 98, 44, W.stoneDark) +
    oval(0, -12, 98, 44, '#EFE7DF') +
    oval(0, -12, 84, 35, W.waterDeep) +
    oval(-4, -14, 74, 28, W.water) +
    line('M-56-10q14 8 30 6M28-2q18 0 30-8M-20 6q16 5 34 1', W.waterLight, 3) +
    shape('M-12-18H12L8-62H-8Z', W.stone) +
    shape('M2-18H12L8-62H2Z', W.stoneDark) +
    oval(0, -60, 42, 16, W.stoneDark) +
    oval(0, -66, 42, 16, '#EFE7DF') +
    oval(0, -66, 33, 11, W.water) +
    shape('M-6-66H6L4-96H-4Z', W.stone) +
    oval(0, -98, 14, 6, '#EFE7DF') +
    move(
      'bob',
      { amount: 2, period: 0.7, pivot: [0, -60] },
      jet(-34, 34) +
        jet(34, 34) +
        jet(-16, 44) +
        jet(16, 44) +
        line(
          'M-40-58Q-52-40-54-14M40-58Q52-40 54-14M-24-52Q-28-34-28-8M24-52Q28-34 28-8',
          '#E9FBFA',
          4,
          'opacity=".75"',
        ) +
        [
          [-54, -12],
          [54, -12],
          [-28, -4],
          [28, -4],
        ]
          .map(([x, y]) => oval(x, y, 10, 4, '#FFFFFF', 'opacity=".8"'))
          .join(''),
    ) +
    sparkle(-66, -20, 0) +
    sparkle(40, -4, 0.3) +
    sparkle(-8, -70, 0.55) +
    sparkle(64, -18, 0.8)
  );
}

function bandstand() {
  const post = x => box(x - 4, -132, 8, 108, 3, '#FFF9EC') + box(x + 1, -132, 3, 108, 0, '#DCCBB0');
  return (
    shadow(20, 2, 150, 40) +
    shape('M-126-20Q0 22 126-20V-34Q0 8-126-34Z', '#C9A77C') +
    oval(0, -38, 126, 36, '#EBCB9C') +
    oval(-4, -40, 112, 29, '#F6DDB2') +
    post(-72) +
    post(72)
  );
}
function bandstandRoof() {
  const post = x => box(x - 4.5, -134, 9, 122, 3, '#FFF9EC') + box(x + 1, -134, 3.5, 122, 0, '#DCCBB0');
  let s = post(-112) + post(112);
  const n = 8;
  for (let i = 0; i < n; i++) {
    const a = -136 + (i * 272) / n,
      b = -136 + ((i + 1) * 272) / n;
    s += shape(
      `M0-226L${a}-${138 - Math.abs(a) * 0.06}Q${(a + b) / 2}-${118 - Math.abs(a + b) * 0.02} ${b}-${138 - Math.abs(b) * 0.06}Z`,
      i % 2 ? '#FFF4DD' : C.lagoon,
    );
  }
  return (
    s +
    shape('M0-226L136-130Q100-112 68-126Z', W.shadow, 'opacity=".14"') +
    shape('M0-226L-136-130Q-120-118-102-122Z', '#FFFFFF', 'opacity=".2"') +
    circle(0, -230, 9, C.marigold) +
    circle(-2, -233, 3, '#FFF3C4')
  );
}

function swing({ rider } = {}) {
  const seat = (rope, x, y, more, phase) =>
    move(
      'sway',
      { amount: 6, period: 2.6, phase, pivot: [0, -118] },
      line(rope, '#8A7590', 2.6) + box(x, y, 32, 7, 3, C.marigold) + more,
    );
  return (
    shadow(12, 0, 88, 14) +
    line('M-84 0L-66-118L-50 0M84 0L66-118L50 0', '#D1473A', 8) +
    line('M-70-118H70', '#FF7059', 9) +
    seat('M20-116V-30M40-116V-30', 14, -32, '', 0.4) +
    seat('M-38-116L-46-34M-18-116L-26-34', -52, -36, rider ? at(-36.25, -12.5, person(rider), 1.25) : '', 0)
  );
}
function slide() {
  return (
    shadow(14, 0, 92, 18) +
    line('M38 0V-110M66 0V-110', '#11706E', 7) +
    line('M38-20H66M38-42H66M38-64H66M38-86H66', C.lagoonLight, 6) +
    shape('M70-104H32Q10-92-14-50T-78-14L-80-2Q-36-2-8-36T34-86H70Z', '#E59A12') +
    shape('M68-108H30Q8-96-16-54T-80-18L-80-8Q-40-10-12-44T32-92H68Z', C.marigold) +
    line('M30-112Q8-98-16-56T-80-20', C.marigoldLight, 6) +
    shape('M26-112L52-146L80-112Z', C.coral) +
    shape('M52-146L80-112H56Z', C.coralDeep) +
    box(34, -114, 36, 8, 3, C.coralDeep)
  );
}
function sandpit() {
  return (
    oval(4, 8, 104, 42, W.woodDark) +
    oval(0, 0, 104, 42, W.woodLight) +
    oval(0, 2, 92, 34, '#E9C57F') +
    oval(-4, 4, 86, 29, '#FBE2A6') +
    shape('M-42 6Q-24-24-4 6Z', '#EFCB86') +
    shape('M-42 6Q-28-22-22-11Q-22 0-20 6Z', '#FFF0C4')
  );
}

function blanket({ a = C.coral, w = 170, h = 82 } = {}) {
  const n = 7;
  let s = '';
  const p = (u, v) => [(-w / 2 + u * w + (v - 0.5) * -34).toFixed(1), (-h + v * h).toFixed(1)];
  const quad = (u0, v0, u1, v1, f, o) =>
    shape(`M${p(u0, v0)}L${p(u1, v0)}L${p(u1, v1)}L${p(u0, v1)}Z`, f, `opacity="${o}"`);
  s +=
    shape(`M${p(0, 0)}L${p(1, 0)}L${p(1, 1)}L${p(0, 1)}Z`, W.shadow, 'opacity=".22" transform="translate(5 6)"') +
    quad(0, 0, 1, 1, '#FFF9EC', 1);
  for (let i = 0; i < n; i += 2) s += quad(i / n, 0, (i + 1) / n, 1, a, 0.5) + quad(0, i / n, 1, (i + 1) / n, a, 0.5);
  return s;
}

function gate({ words = 'PARK' } = {}) {
  const pillar = x =>
    box(x - 15, -92, 30, 92, 4, '#E9D7C3') +
    box(x + 5, -92, 10, 92, 0, '#CDB6A4') +
    box(x - 20, -102, 40, 14, 5, '#FFF3E0') +
    circle(x, -114, 12, C.marigold) +
    circle(x - 3, -117, 4, '#FFF1B8');
  return (
    shadow(12, 0, 96, 12) +
    pillar(-78) +
    pillar(78) +
    line('M-74-104Q0-176 74-104', C.lagoonDeep, 9) +
    line('M-74-92Q0-150 74-92', C.lagoonDeep, 5) +
    line('M-44-130V-112M-22-138V-120M22-138V-120M44-130V-112', C.lagoonDeep, 5) +
    box(-50, -158, 100, 34, 17, C.lagoonDeep) +
    box(-50, -161, 100, 34, 17, C.lagoon) +
    `<text x="0" y="-136" text-anchor="middle" font-family="'Baloo 2'" font-weight="800" font-size="26" letter-spacing="3" fill="#FFF9EC">${words}</text>`
  );
}
function bridge() {
  const rail = y =>
    line(`M-78 ${y}Q0 ${y - 40} 78 ${y}`, '#FFF9EC', 7) +
    [-60, -36, -12, 12, 36, 60].map(x => line(`M${x} ${y + 20 - (1 - (x / 78) ** 2) * 20}v-20`, '#F0DFC2', 5)).join('');
  let planks = '';
  for (let x = -72; x <= 72; x += 12)
    planks += line(`M${x} ${-28 - (1 - (x / 78) ** 2) * 18}v46`, W.woodDark, 2, 'opacity=".5"');
  return (
    shadow(6, 26, 84, 18, 0.4) +
    rail(-34) +
    shape('M-84-30Q0-68 84-30V22Q0-16-84 22Z', W.woodLight) +
    planks +
    shape('M-84 22Q0-16 84 22V32Q0-6-84 32Z', W.woodDark) +
    rail(14)
  );
}
const cart = ({ a = C.coral, goods = 'soft-ice-cream' } = {}) =>
  shadow(10, 0, 52, 12) +
  line('M14-60V-122', '#8A7590', 4) +
  shape('M-40-112Q14-168 68-112Q14-128-40-112Z', a) +
  shape('M-4-120Q0-142 14-140Q28-142 32-120Q14-124-4-120Z', '#FFF9EC') +
  circle(-24, -12, 13, '#5D5166') +
  circle(-24, -12, 6, '#E9D7C3') +
  circle(26, -12, 13, '#5D5166') +
  circle(26, -12, 6, '#E9D7C3') +
  box(-44, -62, 86, 46, 8, '#FFF9EC') +
  box(-44, -62, 86, 13, 6, a) +
  box(30, -62, 12, 46, 4, W.shadow, 'opacity=".12"') +
  line('M-44-50Q-60-52-62-40', '#8A7590', 5) +
  item(goods, -2, -17, 32, { flat: true });
const cafeTable = ({ on = 'hot-beverage', cloth = '#FFF9EC' } = {}) =>
  shadow(8, 0, 32, 10) +
  line('M0-26V-2', '#5D5166', 5) +
  oval(0, -1, 12, 4, '#5D5166') +
  oval(2, -28, 28, 11, dark(cloth, 0.25)) +
  oval(0, -31, 28, 11, cloth) +
  item(on, 0, -26, 28, { flat: true });
const easel = () =>
  shadow(8, 0, 26, 7) +
  line('M-14 0L0-72L16 0', W.woodDark, 5) +
  box(-24, -66, 48, 40, 3, '#FFF9EC') +
  box(-20, -62, 40, 32, 2, '#9BDCF2') +
  shape('M-20-40Q-4-50 20-42V-30H-20Z', '#7DBB55') +
  oval(4, -36, 12, 3.5, '#52B3C6') +
  box(-28, -27, 56, 5, 2, W.wood);
const rowboat = ({ crew = [] } = {}) =>
  crew.map(([x, y, o]) => at(x, y, person(o))).join('') +
  oval(6, 3, 54, 11, W.waterDeep, 'opacity=".7"') +
  shape('M-56-20Q-44 6-24 6H26Q46 6 58-20Q0-6-56-20Z', C.coralDeep) +
  oval(1, -19, 57, 11, '#8C5A3B') +
  oval(1, -18, 47, 7, '#5F3D31') +
  line('M-56-20Q0-6 58-20', '#FFF1DC', 5) +
  box(-20, -22, 12, 10, 2, W.woodLight) +
  box(14, -22, 12, 10, 2, W.woodLight);
const beehive = () =>
  shadow(6, 0, 24, 7) +
  box(-18, -12, 36, 10, 3, W.woodDark) +
  [0, 1, 2, 3]
    .map(i => box(-20 + i * 3.2, -24 - i * 11, 40 - i * 6.4, 13, 6.5, i % 2 ? '#F2B63C' : '#FFCE5C'))
    .join('') +
  circle(0, -19, 4.5, '#6B4A2E');
const bunting = ({ w = 200, sag = 22 } = {}) => {
  let s = line(`M0 0Q${w / 2} ${sag * 2} ${w} 0`, '#FFF9EC', 2.5);
  for (let i = 1; i < 12; i++) {
    const t = i / 12,
      x = t * w,
      y = 4 * sag * t * (1 - t);
    s += shape(`M${x - 6} ${y}h12l-6 13Z`, clothes[i % 5]);
  }
  return s;
};
const signpost = () =>
  shadow(6, 0, 16, 5) +
  box(-3, -76, 6, 76, 2, W.woodDark) +
  shape('M-4-74H30L38-65L30-56H-4Z', C.lagoon) +
  shape('M4-52H-28L-36-43L-28-34H4Z', C.coral);
const reeds = ({ seed = 1 } = {}) => {
  const r = rng(seed);
  let s = '';
  for (let i = 0; i < 7; i++) {
    const x = i * 7 - 21,
      h = 30 + r() * 22,
      b = (r() - 0.5) * 12;
    s += line(`M${x} 0q${b} ${-h / 2} ${b} ${-h}`, i % 2 ? '#5E9A4C' : '#7FB85A', 4);
    if (i % 3 === 1) s += box(x + b - 3.5, -h - 8, 7, 16, 3.5, '#8C5A3B');
  }
  return s;
};
const lily = ({ flower } = {}) =>
  shape('M0 0L18-5A19 8 0 1 1 8 7Z', '#6DB565') +
  shape('M0 0L-17-3A17 7 0 0 1 9-6Z', '#8FCF7E') +
  (flower ? item('lotus', 0, 3, 26, { flat: true }) : '');
const log = () =>
  shadow(6, 0, 34, 9) +
  box(-30, -20, 60, 20, 10, W.woodDark) +
  box(-30, -20, 60, 11, 5, W.wood) +
  oval(-26, -10, 8, 10, '#F0D2A4') +
  oval(-26, -10, 4, 5.5, '#D9AE78');

const crate = ({ goods = 'red-apple' } = {}) =>
  shadow(6, 0, 30, 8) +
  [-12, 0, 12].map(x => item(goods, x, -14, 20, { flat: true })).join('') +
  box(-22, -20, 44, 20, 3, W.woodLight) +
  line('M-18-10H18', W.wood, 3);
const tent = ({ a = C.marigold } = {}) =>
  shadow(16, 4, 92, 18) +
  shape('M0-96L92 0H-40Z', dark(a, 0.16)) +
  shape('M0-96L46 0H-76Z', a) +
  shape('M0-96L16 0H-22Z', '#5A4470') +
  shape('M0-96L-22 0L-36-2Z', light(a, 0.5)) +
  line('M0-96L-92 6M0-96L104 4', '#FFF9EC', 2) +
  box(-3, -106, 6, 14, 3, W.woodDark);
const patch = ({ goods = ['carrot', 'leafy-green', 'tomato'], w = 150 } = {}) =>
  box(-w / 2, -goods.length * 26, w, goods.length * 26 + 10, 14, '#7A5840') +
  goods.map((g, j) => box(-w / 2 + 8, -(j + 1) * 26 + 12, w - 16, 14, 7, '#93694B')).join('') +
  goods
    .map((g, j) =>
      [...Array(Math.floor(w / 26))]
        .map((_, i) => item(g, -w / 2 + 22 + i * 25, -(goods.length - j - 1) * 26, 25, { flat: true }))
        .join(''),
    )
    .join('');
const campfire = () =>
  circle(0, -12, 46, 'url(#glow)', 'opacity=".8"') +
  shadow(4, 2, 30, 9) +
  line('M-22 0L20-10M22 0L-20-10', W.woodDark, 9) +
  move('sway', { amount: 6, period: 0.8, pivot: [0, -4] }, item('fire', 0, -4, 44, { flat: true })) +
  blink(0, -16, 2, 1.4) +
  smoke(2, -44, 0.6);
const cyclist = o => item('bicycle', 0, 0, 64) + at(-4, -12, person({ pose: 'bench', arm: 'out', ...o }), 0.88);

module.exports = {
  tree: alive(tree, 'sway', 1, 4.8),
  bush: alive(bush, 'sway', 1.5, 4),
  reeds: alive(reeds, 'sway', 4, 3.2),
  bunting: alive(bunting, 'sway', 8, 2.4),
  rowboat: alive(rowboat, 'bob', 1.5, 3.6),
  crate,
  tent,
  patch,
  campfire,
  cyclist,
  flowers,
  house,
  stall,
  person,
  bench,
  lamp,
  fence,
  fountain,
  bandstand,
  bandstandRoof,
  swing,
  slide,
  sandpit,
  blanket,
  gate,
  bridge,
  cart,
  cafeTable,
  easel,
  beehive,
  signpost,
  lily,
  log,
  awning,
  windowPane,
};
