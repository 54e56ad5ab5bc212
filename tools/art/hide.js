// Hides the items of a map and of the maps dealt in its areas as well as maps.js wants: node hide.js <map>. It changes the
// places in the areas' files and in the deals, and nothing else, so finds in saves stay valid.
const fs = require('fs'),
  path = require('path');
const { item } = require('./art'),
  { HIGH, load } = require('./map'),
  hideItems = require('./hiding'),
  { hideDeals } = require('./dealer');

async function hide(map, area) {
  const local = t => ({ ...t, x: Math.round(t.x - area.x), y: Math.round(t.y - area.y), depth: t.depth - area.y });
  const [top, bottom] = area === map.areas[0] ? [385, HIGH - 145] : [100, HIGH - 80],
    drawn = map.items.filter(t => t.area === area.id).map(local),
    items = drawn.map(t => ({
      ...t,
      drawing: item(t.kind, 0, 0, t.size, { flat: true, flip: t.flip, turn: t.turn }),
      floats: t.look.wet,
    }));
  const missing = await hideItems(map, area, items, {
    obstacles: [...map.items.filter(t => t.area !== area.id), ...map.spots].map(local),
    isAllowed: (t, { y }) => y >= top && y < bottom,
    covered: map.covered,
  });
  items.forEach((t, i) => {
    if (t.x !== drawn[i].x || t.y !== drawn[i].y) move(area.id, drawn[i], t);
  });
  if (missing > 0) console.log(`${area.id}: no place for ${missing} more items to hide`);
}

function move(area, t, { x, y }) {
  const file = path.join(__dirname, 'areas', area + '.js'),
    number = '-?[\\d.]+',
    row = new RegExp(`(\\['${t.kind}', )${t.x}, ${t.y}(, (?:${number}|\\{[^}]*\\}))(, \\{[^}]*\\})?[^\\]]*\\]`),
    text = fs.readFileSync(file, 'utf8'),
    moved = text.replace(row, (all, kind, size, look = '') => `${kind}${x}, ${y}${size}${look}]`);
  if (moved === text) throw new Error(`${area} has no row of ${t.kind} at ${t.x}, ${t.y}`);
  fs.writeFileSync(file, moved);
}

(async () => {
  const map = load(process.argv[2]);
  for (const area of map.areas) await hide(map, area);
  await hideDeals(map);
})();
