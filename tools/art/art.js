// Shared drawing kit: theme, seeded chance, illustrated items and the few shapes everything is made of.
const theme = require('../../content/interface/theme.json');
const icons = require('@iconify-json/noto/icons.json'),
  { drawingOf } = require('./illustrations');
const C = theme.palettes.Default,
  W = theme.world; // the world and its things look the same in every theme

const defs = new Map();

function rng(seed) {
  let a = Math.floor(seed * 9301 + 49297) >>> 0;
  return () => {
    a = (a + 0x6d2b79f5) >>> 0;
    let t = Math.imul(a ^ (a >>> 15), 1 | a);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  };
}

function mix(a, b, t) {
  const p = (h, i) => parseInt(h.slice(1 + i * 2, 3 + i * 2), 16);
  return (
    '#' +
    [0, 1, 2]
      .map(i =>
        Math.round(p(a, i) * (1 - t) + p(b, i) * t)
          .toString(16)
          .padStart(2, '0'),
      )
      .join('')
  );
}
const light = (c, t = 0.3) => mix(c, '#FFF6D8', t); // light is warm
const dark = (c, t = 0.22) => mix(c, W.shadow, t); // shade is violet, never black

// An illustrated item standing with its foot at (x, y). turn: degrees, flat: without shadow, wet: afloat (on W.water, or a named water).
function item(name, x, y, size, o = {}) {
  if (!defs.has(name)) {
    const own = drawingOf(name),
      icon = icons.icons[name] || icons.icons[(icons.aliases[name] || {}).parent];
    if (!own && !icon) throw new Error(`there is no illustration '${name}'`);
    const body =
      own ||
      icon.body
        .replace(/id="([^"]+)"/g, `id="${name}-$1"`)
        .replace(/url\(#([^)]+)\)/g, `url(#${name}-$1)`)
        .replace(/href="#([^"]+)"/g, `href="#${name}-$1"`)
        .replace(/<path[^>]* d="m(-?[\d.]+)[ ,]?(-?[\d.]+)[^>]*>/gi, (path, left, top) =>
          Math.min(left, top) < -20 || Math.max(left, top) > 150 ? '' : path,
        ) // leftovers outside the frame
        .replace(/(<defs><use [^>]*><\/defs><clipPath [^>]*>)<use [^>]*>/g, '$1'); // what is clipped twice, such as the dark edge of hands
    defs.set(name, `<symbol id="${name}" viewBox="0 0 128 128" overflow="visible">${body}</symbol>`);
  }
  const flip = o.flip ? 'scale(-1 1)' : '',
    turn = o.turn ? `rotate(${o.turn} 0 ${-size / 2})` : '';
  return (
    `<g transform="translate(${x} ${y}) ${turn} ${flip}" opacity="${o.alpha ?? 1}">` +
    (o.flat || o.wet ? '' : shadow(size * 0.08, -size * 0.05, size * 0.42)) +
    `<use href="#${name}" x="${-size / 2}" y="${-size}" width="${size}" height="${size}"/>` +
    (o.wet
      ? oval(size * 0.03, -size * 0.07, size * 0.4, size * 0.12, W[o.wet] || W.water) +
        line(
          `M${-size * 0.36} ${-size * 0.13}q${size * 0.36} ${size * 0.14} ${size * 0.76} 0`,
          '#FFFFFF',
          2,
          'opacity=".7"',
        )
      : '') +
    '</g>'
  );
}

// Soft contact shadow: one sprite, tinted. Light comes from the upper left.
const shadow = (x, y, rx, ry = rx * 0.36, a = 0.34) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="url(#soft)" opacity="${a}"/>`;
const withoutShadow = drawing => drawing.replace(/<ellipse [^>]*url\(#soft\)[^>]*>/g, '');

const circle = (x, y, r, fill, more = '') => `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" ${more}/>`;
const oval = (x, y, rx, ry, fill, more = '') =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" ${more}/>`;
const box = (x, y, w, h, r, fill, more = '') =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${fill}" ${more}/>`;
const shape = (d, fill, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`;
const line = (d, color, width, more = '') =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;
const at = (x, y, body, scale = 1, flip = false) =>
  `<g transform="translate(${x} ${y}) scale(${flip ? -scale : scale} ${scale})">${body}</g>`;

const { x, y, radius, stops } = theme.daylight;
const daylight = `<radialGradient id="daylight" cx="${x}" cy="${y}" r="${radius}">${stops.map(([at, color, alpha]) => `<stop offset="${at}" stop-color="${color}" stop-opacity="${alpha}"/>`).join('')}</radialGradient>`;

function svg(width, height, body, left = 0, top = 0) {
  const common = `<radialGradient id="soft"><stop offset="0" stop-color="${W.shadow}"/><stop offset=".55" stop-color="${W.shadow}" stop-opacity=".75"/><stop offset="1" stop-color="${W.shadow}" stop-opacity="0"/></radialGradient>
<radialGradient id="sun"><stop offset=".2" stop-color="#FFFDF0" stop-opacity=".9"/><stop offset="1" stop-color="#FFFDF0" stop-opacity="0"/></radialGradient>
${daylight}
<radialGradient id="glow"><stop offset="0" stop-color="#FFF3B8"/><stop offset=".45" stop-color="#FFE58A" stop-opacity=".6"/><stop offset="1" stop-color="#FFE58A" stop-opacity="0"/></radialGradient>`;
  const used = [...defs]
    .filter(([name]) => body.includes(`href="#${name}"`))
    .map(([, symbol]) => symbol)
    .join('');
  // Layers are dear: a single shape is made sheer by its paint, and symbols are not clipped.
  const sheer = drawing =>
    drawing.replace(
      /(<(?:path|circle|ellipse|rect) [^>]*?)(?<![\w-])opacity=("[^"]*")/g,
      '$1fill-opacity=$2 stroke-opacity=$2',
    );
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${left} ${top} ${width} ${height}"><defs>${common}${sheer(used)}</defs>${sheer(body)}</svg>`;
}
module.exports = {
  theme,
  C,
  W,
  rng,
  mix,
  light,
  dark,
  item,
  shadow,
  withoutShadow,
  circle,
  oval,
  box,
  shape,
  line,
  at,
  svg,
};
