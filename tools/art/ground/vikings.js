// Ground of the Vikings: moss and heather, slate paths and crags, trodden yards, a beck and the cold green fjord.
const { W, rng, mix, light, dark, circle, oval, box, shape, line, at } = require('../art');
const moss = '#A3C08E',
  mossDeep = '#7C9F66',
  heather = '#B58BC4',
  slate = '#8E98AE',
  earth = '#DFC7A0',
  shingle = '#D5D2CB',
  water = ['#C4EBDA', '#86D0BB', '#55B5A5', '#3B9C96', '#2C8388'];

const tile = (id, w, h, body) =>
  `<pattern id="${id}" width="${w}" height="${h}" patternUnits="userSpaceOnUse">${body}</pattern>`;
const soft = (id, color) =>
  `<radialGradient id="${id}"><stop offset="0" stop-color="${color}"/><stop offset="1" stop-color="${color}" stop-opacity="0"/></radialGradient>`;
const strewn = (seed, count, w, h, draw) => {
  const r = rng(seed);
  return [...Array(count)].map((_, i) => draw(+(6 + r() * (w - 12)).toFixed(), +(12 + r() * (h - 18)).toFixed(), i, r));
};
const tuft = (x, y) => `M${x} ${y}q-2-5-5-7M${x} ${y}q0-6 1-9M${x} ${y}q3-4 6-5`;
const rounded = (d, fill) => shape(d, fill, `stroke="${fill}" stroke-width="3" stroke-linejoin="round"`);

// Tile sizes divide 1080 and 1920.
const paints =
  tile(
    'north-tufts',
    270,
    240,
    line(strewn(3, 15, 270, 240, tuft).join(''), mossDeep, 2.2, 'opacity=".55"') +
      strewn(8, 9, 270, 240, (x, y, i) =>
        i % 3 ? circle(x, y, 2.6, i % 2 ? '#FFFFFF' : '#E3C4EE') : oval(x, y, 5, 3, slate, 'opacity=".45"'),
      ).join(''),
  ) +
  tile(
    'north-flags',
    72,
    60,
    box(0, 0, 72, 60, 0, '#BFC3CB') +
      [
        'M4 4L28 3L31 17L22 25L3 22Z',
        'M37 4L67 5L68 18L40 19Z',
        'M4 29L21 31L24 55L5 56Z',
        'M29 30L37 25L52 26L50 40L30 41Z',
        'M58 25L68 25V55L55 56Z',
        'M31 47L48 46L48 56L31 56Z',
      ]
        .map((d, i) => rounded(d, ['#DDE0E6', '#D2D7E1', '#E4E3E4'][i % 3]))
        .join(''),
  ) +
  tile(
    'north-cliff',
    135,
    96,
    box(0, 0, 135, 96, 0, dark(slate, 0.22)) +
      [0, 1, 2, 3, 4]
        .map(i =>
          [-96, 0]
            .map(y => {
              const top = y + [10, 58, 30, 76, 44][i];
              return (
                box(i * 27 + 1, top, 25, 93, 7, mix(slate, '#B4BCCB', [0.1, 0.6, 0.3, 0, 0.45][i])) +
                box(i * 27 + 3, top + 3, 7, 84, 3, '#FFFFFF', 'opacity=".16"')
              );
            })
            .join(''),
        )
        .join(''),
  ) +
  tile(
    'north-pebbles',
    108,
    96,
    box(0, 0, 108, 96, 0, shingle) +
      strewn(5, 26, 108, 96, (x, y, i, r) =>
        oval(x, y, (3 + r() * 3).toFixed(1), 2.8, ['#B9BBC4', '#ECE8E0', '#C7BFB6'][i % 3]),
      ).join(''),
  ) +
  tile(
    'north-straw',
    120,
    96,
    box(0, 0, 120, 96, 0, earth) +
      strewn(6, 12, 114, 96, (x, y, i) =>
        i % 2 ? oval(x, y, 4, 2.2, dark(earth, 0.12)) : line(`M${x} ${y}l8 ${(i % 4) * 3 - 3}`, '#F4E3B8', 2),
      ).join(''),
  ) +
  soft('north-sun', '#CDD79A') +
  soft('north-shade', '#6C9F8A') +
  soft('north-heather', heather) +
  soft('north-shoal', water[1]) +
  soft('north-depth', water[4]);

module.exports = ({ within, patches }) => ({
  moor: d => [
    [1, `<defs>${paints}</defs>` + shape(d, moss) + patches(d, 'north-sun', 'north-shade')],
    [3, shape(d, 'url(#north-tufts)')],
  ],
  // A drift of heather in bloom. On a crag it lies in a higher layer.
  heath: (x, y, rx, ry, layer = 2) => {
    const r = rng(x + y);
    let blooms = '';
    for (let i = 0; i < (rx * ry) / 130; i++) {
      const a = r() * 6.283,
        q = Math.sqrt(r()) * 0.9,
        u = Math.round(x + Math.cos(a) * rx * q),
        v = Math.round(y + Math.sin(a) * ry * q);
      blooms += line(`M${u} ${v}l-2-5M${u + 4} ${v}l1-7`, ['#9C6FB4', '#D9B3E2', '#BB84C4'][i % 3], 3, 'opacity=".75"');
    }
    return [[layer, oval(x, y, rx * 1.35, ry * 1.4, 'url(#north-heather)', 'opacity=".85"') + blooms]];
  },
  flagWay: (d, w) => [
    [40, line(d, mossDeep, w + 22, 'opacity=".35"')],
    [41, line(d, '#E9E3D2', w + 10)],
    [42, line(d, 'url(#north-flags)', w)],
  ],
  flagSquare: (x, y, rx, ry) => [
    [40, oval(x, y, rx + 11, ry + 10, mossDeep, 'opacity=".35"')],
    [41, oval(x, y, rx + 5, ry + 5, '#E9E3D2')],
    [42, oval(x, y, rx, ry, 'url(#north-flags)')],
    [
      43,
      oval(
        x,
        y,
        rx * 0.74,
        ry * 0.74,
        'none',
        `stroke="${slate}" stroke-width="7" stroke-dasharray="20 7" opacity=".5"`,
      ),
    ],
  ],
  yard: d => [
    [10, [50, 42, 34, 26, 18, 10].map(width => line(d, earth, width, 'opacity=".2"')).join('')],
    [11, shape(d, 'url(#north-straw)')],
  ],
  mud: (x, y, rx, ry) => [
    [
      12,
      oval(x, y, rx + 6, ry + 4, '#B8966E') +
        oval(x, y, rx, ry, '#94704F') +
        line(`M${x - rx * 0.6} ${y - 2}q${rx * 0.2}-${ry * 0.5} ${rx * 0.6}-${ry * 0.5}`, '#C4A37C', 3),
    ],
  ],
  // Raised land with a face of slate columns toward the player.
  crag: (d, high) => [
    [
      30,
      shape(d, W.shadow, `opacity=".2" transform="translate(10 ${high + 16})"`) +
        at(0, high, shape(d, 'url(#north-cliff)')) +
        at(0, 20, shape(d, W.shadow, 'opacity=".22"')) +
        at(0, 6, line(d, mossDeep, 18, 'stroke-dasharray="14 16"')) +
        line(d, mossDeep, 14) +
        shape(d, light(moss, 0.12)) +
        shape(d, 'url(#north-tufts)'),
    ],
  ],
  slateSteps: (x, y, w, h) => [
    [
      46,
      box(x - 8, y - 4, w + 16, h + 10, 6, dark(slate, 0.25)) +
        [...Array(Math.round(h / 15))]
          .map((_, i) => box(x, y + i * 15, w, 14, 3, '#A5ADBE') + box(x, y + i * 15, w, 9, 3, '#E0E3E9'))
          .join(''),
    ],
  ],
  beck: (d, w, lift = 0) => [
    [14 + lift, line(d, mossDeep, w + 30, 'opacity=".6"')],
    [17 + lift, line(d, 'url(#north-pebbles)', w + 20)],
    [22 + lift, line(d, water[0], w)],
    [23 + lift, line(d, water[1], w - 12) + line(d, mix(water[1], water[2], 0.6), w - 32)],
    [
      24 + lift,
      line(d, '#FFFFFF', 3, 'stroke-dasharray="20 70" opacity=".6" transform="translate(-9 0)"') +
        line(
          d,
          '#FFFFFF',
          3,
          'stroke-dasharray="14 88" stroke-dashoffset="50" opacity=".55" transform="translate(10 0)"',
        ),
    ],
  ],
  pier: (x, y, w, h) => [
    [59, box(x + 8, y + 22, w, h, 4, water[4], 'opacity=".5"')],
    [
      60,
      [x + 3, x + w / 2 - 4, x + w - 12].map(u => box(u, y + h - 4, 9, 30, 3, '#553C36')).join('') +
        box(x, y, w, h + 9, 4, '#553C36'),
    ],
    [
      61,
      [...Array(Math.round(Math.max(w, h) / 11))]
        .map((_, i) => {
          const hue = ['#B98C64', '#C59B70', '#AE8059'][i % 3];
          return w > h ? box(x + i * 11, y, 10, h, 2, hue) : box(x, y + i * 11, w, 10, 2, hue);
        })
        .join(''),
    ],
  ],
  tarn: (x, y, rx, ry) => [
    [32, oval(x, y, rx + 14, ry + 10, 'url(#north-pebbles)') + oval(x, y, rx, ry, water[0])],
    [34, oval(x, y, rx - 8, ry - 6, water[1]) + oval(x, y - 4, rx * 0.7, ry * 0.62, water[2], 'opacity=".7"')],
  ],
  fjord: (d, top) => [
    [15, line(d, shingle, 250, 'opacity=".35"')],
    [18, line(d, 'url(#north-pebbles)', 216) + line(d, slate, 44, 'opacity=".25"')],
    [
      26,
      within(
        d,
        shape(d, water[3]) +
          [...Array(12)]
            .map((_, i) =>
              line(d, i < 7 ? mix(water[3], water[2], i / 6) : mix(water[2], water[1], (i - 6) / 5), 640 - i * 52),
            )
            .join('') +
          patches(d, 'north-depth', 'north-shoal') +
          line(d, water[0], 30) +
          line(d, '#FFFFFF', 14, 'opacity=".9"') +
          line(d, '#FFFFFF', 4, 'opacity=".6" stroke-dasharray="80 36" transform="translate(4 34)"') +
          at(
            0,
            top,
            line(
              strewn(2, 90, 1080, 1920 - top, (x, y) => `M${x} ${y}q7 0 10-6q3 6 10 6q7 0 10-6`).join(''),
              water[0],
              2.6,
              'opacity=".5"',
            ),
          ),
      ),
    ],
  ],
});
