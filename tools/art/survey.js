// Measures how well a hidden thing can be seen in its place: how much of it is uncovered, and how clear its outline is.
const { svg, box } = require('./art'),
  { WIDE, HIGH, draw, drawLater } = require('./map'),
  paint = require('./paint'),
  postEffects = require('../../content/post-effects/PostEffects.json');

const ZOOM = 2,
  MOMENTS = [3, 8, 14]; // seconds at which moving things are tried
const marked = (d, i) => d[i] > 215 && d[i + 1] < 60 && d[i + 2] > 215;

// Items painted pure magenta, alone and among everything else, tell how much of each is seen; along the seen outline,
// the colours on both sides must differ by `contrast`. k: pixels per unit; wide, high: the pictures' size in units.
function look(items, [alone, among, real], k, { wide = WIDE, high = HIGH, contrast = 17 } = {}) {
  const W = wide * k;
  const lab = c => {
    const f = v => (v > 0.008856 ? Math.cbrt(v) : 7.787 * v + 0.1379),
      l = c.map(v => ((v /= 255) > 0.04045 ? ((v + 0.055) / 1.055) ** 2.4 : v / 12.92));
    const x = f((l[0] * 0.4124 + l[1] * 0.3576 + l[2] * 0.1805) / 0.9505),
      y = f(l[0] * 0.2126 + l[1] * 0.7152 + l[2] * 0.0722),
      z = f((l[0] * 0.0193 + l[1] * 0.1192 + l[2] * 0.9505) / 1.089);
    return [116 * y - 16, 500 * (x - y), 200 * (y - z)];
  };
  return items.map(({ x, y, size }) => {
    let whole = 0,
      seen = 0,
      edge = 0,
      clear = 0;
    const x0 = Math.max(6, ((x - size) * k) | 0),
      x1 = Math.min(W - 7, (x + size) * k),
      y0 = Math.max(6, ((y - size * 1.6) * k) | 0),
      y1 = Math.min(high * k - 7, (y + size * 0.6) * k);
    for (let py = y0; py < y1; py++)
      for (let px = x0; px < x1; px++) {
        const i = (py * W + px) * 4;
        whole += alone[i + 3] > 0;
        if (!marked(among, i)) continue;
        seen++;
        if ([4, -4, W * 4, -W * 4].every(d => marked(among, i + d))) continue;
        const sum = [
          [0, 0, 0, 0],
          [0, 0, 0, 0],
        ];
        for (let dy = -5; dy <= 5; dy++)
          for (let dx = -5; dx <= 5; dx++) {
            const j = i + (dy * W + dx) * 4,
              s = sum[+marked(among, j)];
            s[0]++;
            for (let q = 0; q < 3; q++) s[q + 1] += real[j + q];
          }
        const [a, b] = sum.map(s => lab(s.slice(1).map(v => v / s[0])));
        edge++;
        clear += Math.hypot(...a.map((v, q) => v - b[q])) > contrast;
      }
    return { seen: seen / Math.max(1, whole), clear: clear / Math.max(1, edge) };
  });
}

// The things that can reach into an area.
const thingsNear = (map, area) => map.things.filter(t => t.y > area.y - 60 && t.y < area.y + HIGH + 500);

async function paintArea(area, bodies, zoom = ZOOM) {
  const jobs = bodies.map(body => ({ drawing: svg(WIDE, HIGH, body, area.x, area.y), zoom, raw: true }));
  return (await paint(jobs)).map(picture => picture.pixels);
}

// Pictures of one place are patches: squares around a foot, large enough for a thing of `size`.
const patchOf = size => {
  const half = Math.ceil(size * 0.7) + 5;
  return { side: 2 * half, left: half, top: Math.round(half + size / 2) };
};
function cut(pixels, { x, y, size }) {
  const { side, left, top } = patchOf(size),
    row = side * ZOOM * 4,
    patch = new Uint8Array(row * side * ZOOM);
  for (let v = 0; v < side * ZOOM; v++) {
    const from = (((y - top) * ZOOM + v) * WIDE + x - left) * ZOOM * 4;
    if (from >= 0) patch.set(pixels.subarray(from, from + row), v * row);
  }
  return patch;
}

// Splits places into groups whose squares do not overlap.
function separate(places) {
  const groups = [],
    overlap = (a, b) =>
      Math.max(Math.abs(a.x - b.x), Math.abs(a.y - a.size / 2 - b.y + b.size / 2)) < (a.size + b.size) / 2;
  for (const place of places) {
    const group = groups.find(others => !others.some(other => overlap(place, other)));
    if (group) group.push(place);
    else groups.push([place]);
  }
  return groups;
}

// Paints the surroundings of places { x, y, depth, size } in the area's coordinates; size is the largest that will be tried.
// Answers for each { size, scene, open }: patches of the scenery, and for each moment of what nothing covers at that depth.
async function survey(map, area, places) {
  const near = thingsNear(map, area),
    inOrder = list =>
      list
        .sort((a, b) => a[0] - b[0])
        .map(entry => entry[1])
        .join('');
  const things = [0, ...MOMENTS].map(seconds => near.map(t => [t.depth, seconds ? drawLater(t, seconds) : draw(t)]));
  const square = ({ x, y, depth, size }) => [
    area.y + depth,
    box(area.x + x - size / 2, area.y + y - size, size, size + 2, 0, '#FF00FF'),
  ];
  const groups = separate(places);
  const [scene, ...probes] = await paintArea(area, [
    map.ground(area.y, area.y + HIGH) + inOrder([...things[0]]),
    ...groups.flatMap(group => things.map(moment => inOrder([...moment, ...group.map(square)]))),
  ]);
  return places.map(place => {
    const first = groups.findIndex(group => group.includes(place)) * things.length;
    const open = probes.slice(first, first + things.length).map(pixels => cut(pixels, place));
    return { size: place.size, scene: cut(scene, place), open };
  });
}

// Paints drawings with their foot at (0, 0) as patches. Each job is { drawing, size }, with the size of its place.
async function paintPatches(jobs) {
  const framed = jobs.map(({ drawing, size }) => {
    const { side, left, top } = patchOf(size);
    return { drawing: svg(side, side, drawing, -left, -top), zoom: ZOOM, raw: true };
  });
  return (await paint(framed)).map(picture => picture.pixels);
}

// Applies the colour grade of a post effect to a patch, as the game's shader does.
function grade(pixels, light) {
  const { Saturation = 1, Contrast = 1, Brightness = 1, Filter } = postEffects[light].DefaultVolumeProfile.Grade,
    filter = [1, 3, 5].map(at => (Filter ? parseInt(Filter.slice(at, at + 2), 16) / 255 : 1));
  for (let i = 0; i < pixels.length; i += 4) {
    const grey = 0.3 * pixels[i] + 0.59 * pixels[i + 1] + 0.11 * pixels[i + 2];
    for (let k = 0; k < 3; k++)
      pixels[i + k] = ((grey + (pixels[i + k] - grey) * Saturation - 128) * Contrast + 128) * Brightness * filter[k];
  }
}

// How a sprite (a patch) looks in a surveyed place: { seen, clear }, both from 0 to 1. `seen` is the least of all moments, and
// `clear` the least of all `lights`, each a post effect or undefined for daylight. The eye adapts to a picture with less colour,
// so a smaller difference is enough there.
function appearance({ size, scene, open }, sprite, lights, contrast) {
  const alone = new Uint8Array(sprite.length),
    among = new Uint8Array(sprite.length),
    real = Uint8ClampedArray.from(scene),
    uncovered = open.map(() => 0);
  let whole = 0;
  for (let i = 0; i < sprite.length; i += 4) {
    if (sprite[i + 3] < 230) continue;
    whole++;
    alone[i + 3] = 255;
    open.forEach((moment, n) => (uncovered[n] += marked(moment, i)));
    if (!marked(open[0], i)) continue;
    among.set([255, 0, 255], i);
    real.set(sprite.subarray(i, i + 3), i);
  }
  const { side, left, top } = patchOf(size);
  const clear = lights.map(light => {
    const shown = real.slice(),
      frame = { wide: side, high: side, contrast: contrast ?? (light ? 12 : 17) };
    if (light) grade(shown, light);
    return look([{ x: left, y: top, size }], [alone, among, shown], ZOOM, frame)[0].clear;
  });
  return { seen: Math.min(...uncovered) / whole, clear: Math.min(...clear) };
}

module.exports = { ZOOM, MOMENTS, look, thingsNear, paintArea, patchOf, cut, survey, paintPatches, appearance };
