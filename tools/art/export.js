// Writes all the game needs of one map: node export.js <map> <folder>
//   ground-<area>.png      2 pixels per unit
//   <kind>-<n>.png         every different thing or moving part once, trimmed, 3 pixels per unit (large ones 2);
//   <kind>-item[-<look>].png   a hidden item;
//                          icon-<kind>.png: an item without its shadow, found-<kind>.png: with a white rim
//   card-area-<area>.png   for the popup of a new area
//   pictures.json          what the packer needs to know of them
//   map.json               areas, kinds, things, items and spots; places in map units, y downward. clouds: two rows over the
//                          border of a locked area, with x, y in units from its lower left corner, y upward
// Draw things and items by rising depth: the sprite's pivot (its foot) at (x, y), scaled, flipped and turned (degrees,
// clockwise) about it. A thing with motion is first moved about its foot, as pose() in life.js tells;
// on a ride with depths it has the first while behind the pivot, else the second.
// Items never move. A touch within 'touch' of (touchX, touchY) finds one.
const fs = require('fs'),
  path = require('path');
const { rng, svg, item } = require('./art'),
  props = require('./props'),
  { lights, parts } = require('./life'),
  store = require('./store');
const { WIDE, HIGH, load, look, phase, touch } = require('./map'),
  { cards } = require('./cards'),
  { cloudRows, rimmed } = require('./effects');
const [id, out] = process.argv.slice(2);

const map = load(id),
  pictures = {},
  names = new Map(),
  count = {},
  known = {},
  largest = {};
const picture = (drawing, zoom = 3) => ({ drawing: svg(960, 680, drawing, -440, -480), zoom, large: 2, trim: true });
for (const name in lights) {
  names.set(lights[name], name);
  pictures[name] = picture(lights[name]);
}
function sprite(kind, drawing, fixedName, zoom) {
  if (!names.has(drawing)) {
    names.set(drawing, fixedName ?? `${kind}-${(count[kind] = (count[kind] || 0) + 1)}`);
    pictures[names.get(drawing)] = picture(drawing, zoom);
  }
  return names.get(drawing);
}
// As the game reads it.
const motion = (life, phase) => ({
  ...life,
  kind: life.kind[0].toUpperCase() + life.kind.slice(1),
  amount: [life.amount ?? []].flat(),
  phase,
});
// Things that differ in place, size, flip or turn only share their sprites, an illustration's in its largest size.
const key = t => JSON.stringify([t.kind, t.look, t.hidden]);
for (const t of [...map.things, ...map.items]) largest[key(t)] = Math.max(largest[key(t)] || 0, t.size);
// Level designs store the names of the items' sprites, so these are made of the look and do not depend on other things.
// Dealt maps show the items of a world larger than its own map does, so small ones are drawn finer.
const itemZoom = +(3 / map.itemScale).toFixed(2);
for (const t of map.items) {
  const words = Object.entries(t.look).map(([name, value]) => (value === true ? name : `${name}-${value}`));
  parts(look(t, largest[key(t)])).forEach(([drawing], i) =>
    sprite(t.kind, drawing, [t.kind, 'item', ...words, ...(i ? [i] : [])].join('-'), itemZoom),
  );
}
function place(t) {
  const all = (known[key(t)] =
    known[key(t)] || parts(look(t, largest[key(t)])).map(([drawing, life]) => [sprite(t.kind, drawing), life]));
  const prop = props[t.kind],
    a = (t.turn * Math.PI) / 180,
    half = prop ? 0 : t.size / 2; // illustrations turn about their middle, sprites about their foot
  const spot = {
    x: +(t.x - half * Math.sin(a)).toFixed(1),
    y: +(t.y - half + half * Math.cos(a)).toFixed(1),
    scale: +(prop ? t.scale : t.size / largest[key(t)]).toFixed(3),
    flip: !!t.flip,
    turn: t.turn,
  };
  return all.map(([sprite, life]) => ({
    sprite,
    ...spot,
    depth: t.depth,
    components: t.components,
    ...(life && { motion: motion(life, phase(t, life)) }),
  }));
}
const things = map.things.map(t => place(t).map(part => ({ area: t.area, ...part })));
const items = map.items.map(t =>
  place(t).map(part => ({
    area: t.area,
    kind: t.kind,
    name: map.kinds[t.kind],
    ...part,
    touchX: t.x,
    touchY: t.y - t.size / 2,
    touch: +touch(t).toFixed(1),
  })),
);
// A spot lies in front of the things on its line.
const spots = map.spots.map(({ area, x, y, size, depth, mask }) => ({ area, x, y, size, depth: depth + 0.5, mask }));
// Parts and things on one line get depths a little apart, so that their order is certain.
let last, ties;
for (const part of [...things, ...items].sort((a, b) => a[0].depth - b[0].depth).flat()) {
  ties = part.depth === last ? ties + 1 : 0;
  last = part.depth;
  part.depth = +(last + ties / 1000).toFixed(3);
}
for (const all of things) {
  const rides = all.filter(p => p.motion && p.motion.kind === 'Ride' && p.motion.flat);
  for (const p of rides) p.motion.depths = [rides[0].depth, rides[rides.length - 1].depth];
}

// Glints lie on the water, which a small picture of the ground shows by its colour.
const GRID = 14,
  shimmer = ({ width, height, pixels }) => {
    const r = rng(width + height),
      spots = [],
      wet = (x, y) => {
        const i = (y * width + x) * 4;
        return pixels[i + 2] > pixels[i] + 50 && pixels[i + 1] > pixels[i] + 50;
      };
    for (let y = 4; y < height - 4; y += GRID)
      for (let x = 4; x < width - 4; x += GRID) {
        const u = Math.min(width - 4, x + Math.floor(r() * GRID)),
          v = Math.min(height - 4, y + Math.floor(r() * GRID)),
          more = [r(), r(), r()];
        if (
          [
            [0, 0],
            [3, 0],
            [-3, 0],
            [0, 3],
            [0, -3],
          ].every(([dx, dy]) => wet(u + dx, v + dy))
        )
          spots.push([u * 8, v * 8, ...more]);
      }
    return spots;
  };
// The sparks of a find have the item's colours: up to three that differ, the strongest first; dark ones do not sparkle.
const sparkle = ({ pixels }) => {
  const bins = {};
  for (let i = 0; i < pixels.length; i += 4) {
    const rgb = [...pixels.subarray(i, i + 3)],
      high = Math.max(...rgb),
      strength = high - Math.min(...rgb) + 20;
    if (pixels[i + 3] < 250 || high < 100) continue;
    const bin = (bins[rgb.map(part => part >> 6)] ||= { weight: 0, sum: [0, 0, 0] });
    bin.weight += strength;
    rgb.forEach((part, k) => (bin.sum[k] += part * strength));
  }
  const colors = Object.values(bins)
      .sort((a, b) => b.weight - a.weight)
      .map(({ weight, sum }) => sum.map(part => Math.round(part / weight))),
    chosen = [];
  for (const color of colors)
    if (chosen.length < 3 && chosen.every(other => Math.hypot(...other.map((part, k) => part - color[k])) > 70))
      chosen.push(color);
  return chosen.map(
    color =>
      '#' +
      color
        .map(part => part.toString(16).padStart(2, '0'))
        .join('')
        .toUpperCase(),
  );
};
for (const a of map.areas) {
  const land = svg(WIDE, HIGH, map.ground(a.y, a.y + HIGH), a.x, a.y);
  pictures['ground-' + a.id] = { drawing: land, zoom: 2, compressed: true };
  pictures['water-' + a.id] = { drawing: land, zoom: 1 / 8, raw: true, study: shimmer };
  pictures['card-area-' + a.id] = { drawing: svg(900, 520, cards['area-' + a.id]()) };
}
for (const kind in map.kinds) {
  const drawing = item(kind, 0, 0, 80, { flat: true });
  pictures['icon-' + kind] = { ...picture(drawing), study: sparkle };
  pictures['found-' + kind] = picture(rimmed(drawing, 4));
}

// What only one area shows is packed on pages of that area, so that a map of one area need not load the others. Items can
// be dealt to any area.
const groups = {};
for (const a of map.areas) groups['ground-' + a.id] = groups['card-area-' + a.id] = a.id;
for (const { sprite, area } of things.flat()) groups[sprite] = (groups[sprite] ?? area) === area ? area : '';
for (const name of [...items.flat().map(part => part.sprite), ...Object.keys(lights)]) groups[name] = '';

store(out, pictures).then(drawn => {
  const rows = list => '[\n' + list.map(row => JSON.stringify(row)).join(',\n') + '\n]';
  const sprites = Object.keys(pictures)
    .filter(name => !pictures[name].raw)
    .map(name => {
      const { left, top, zoom } = drawn[name],
        row = { name, group: groups[name] || undefined, pixelsPerUnit: zoom, compressed: pictures[name].compressed };
      return pictures[name].trim ? { ...row, pivot: [-left * zoom, -top * zoom] } : row;
    });
  const areas = map.areas.map(a => ({
    id: a.id,
    name: a.name,
    column: a.col,
    row: a.row,
    ground: 'ground-' + a.id,
    card: 'card-area-' + a.id,
  }));
  const kinds = Object.entries(map.kinds).map(([kind, name]) => ({
    kind,
    name,
    icon: 'icon-' + kind,
    found: 'found-' + kind,
    colors: drawn['icon-' + kind].found,
  }));
  const glints = map.areas.flatMap(a =>
    drawn['water-' + a.id].found.map(([x, y, size, time, phase]) => ({
      area: a.id,
      sprite: 'glint',
      x: a.x + x,
      y: a.y + y,
      scale: +(0.4 + size * 0.4).toFixed(2),
      flip: false,
      turn: 0,
      depth: -1,
      motion: motion(
        { kind: 'blink', amount: 1, period: +(3 + time * 3).toFixed(1), at: [0, 0, 1] },
        +phase.toFixed(2),
      ),
    })),
  );
  const clouds = Object.fromEntries(
    Object.entries(cloudRows).map(([name, list]) => [
      name,
      list.map(([x, y, size], i) => ({ sprite: 'cloud-' + (i % 6), x, y, scale: size / 100 })),
    ]),
  );
  fs.writeFileSync(path.join(out, 'pictures.json'), `{"pictures": ${rows(sprites)}}\n`);
  fs.writeFileSync(
    path.join(out, 'map.json'),
    `{"id": "${id}", "name": "${map.name}", "width": ${map.width}, "height": ${map.height}, "areaWidth": ${WIDE}, "areaHeight": ${HIGH},
"areas": ${rows(areas)},\n"kinds": ${rows(kinds)},\n"clouds": {"back": ${rows(clouds.back)},\n"front": ${rows(clouds.front)}},\n"things": ${rows([...glints, ...things.flat()])},\n"items": ${rows(items.flat())},\n"spots": ${rows(spots)}}\n`,
  );
});
