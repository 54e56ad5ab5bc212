// Writes the pictures of the jumble's board: node jumble.js <folder>
//   jumble-<item>.png   flat, trimmed, and with the pivot in the middle, as the packer needs it
//   jumble-cloth.png    a tile of the cloth; jumble-mat.png: what the items lie on
//   map.json            the size of each item, in units
const fs = require('fs'),
  path = require('path');
const { svg, item, box, circle } = require('./art'),
  store = require('./store'),
  items = require('./jumble-items');

const [out] = process.argv.slice(2);
const SHORTEST = 72, // a finger must be able to hit it
  LONGEST = 190;
const TILE = 480,
  CHECK = 120;

const stripes = [0, 2].map(i => (i + 0.5) * CHECK);
const cloth =
  box(-10, -10, TILE + 20, TILE + 20, 0, '#A9DDD3') +
  stripes
    .map(at => box(at, -10, CHECK, TILE + 20, 0, '#4FB5AB55') + box(-10, at, TILE + 20, CHECK, 0, '#4FB5AB55'))
    .join('');
const mat =
  box(-520, -660, 1040, 1338, 44, '#11706E44') +
  box(-520, -670, 1040, 1340, 44, '#FBF1DA') +
  Array.from({ length: 17 * 22 }, (_, i) =>
    circle(((i % 17) - 8) * 58, (Math.floor(i / 17) - 10.5) * 58, 4, '#F2E3C0'),
  ).join('') +
  '<rect x="-510" y="-660" width="1020" height="1320" rx="36" fill="none" stroke="#DCC08F" stroke-width="3" stroke-dasharray="14 10"/>';

const pictures = {
  'jumble-cloth': { drawing: svg(TILE, TILE, cloth), zoom: 1 },
  'jumble-mat': { drawing: svg(1040, 1360, mat, -520, -680), zoom: 0.74 },
};
for (const { id } of items)
  pictures['jumble-' + id] = {
    drawing: svg(160, 160, item(id, 0, 64, 128, { flat: true }), -80, -80),
    zoom: 1.5,
    trim: true,
  };

function pixelsPerUnit({ width, height }, size) {
  const wanted = Math.max(Math.sqrt(width * height) / size, Math.max(width, height) / LONGEST);
  return +Math.min(wanted, Math.min(width, height) / SHORTEST).toFixed(4);
}

store(out, pictures).then(drawn => {
  const density = Object.fromEntries(
    items.map(({ id, size }) => ['jumble-' + id, pixelsPerUnit(drawn['jumble-' + id], size)]),
  );
  const rows = Object.keys(pictures).map(name => {
    const { width, height, zoom } = drawn[name];
    return { name, pixelsPerUnit: density[name] ?? zoom, pivot: [width / 2, height / 2] };
  });
  const sizes = Object.fromEntries(rows.map(row => [row.name, row.pivot.map(half => (2 * half) / row.pixelsPerUnit)]));
  fs.writeFileSync(path.join(out, 'pictures.json'), JSON.stringify({ pictures: rows }) + '\n');
  fs.writeFileSync(path.join(out, 'map.json'), JSON.stringify({ sizes }) + '\n');
});
