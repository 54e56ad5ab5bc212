// Proposes spots for the areas of a map that have too few: node spots.js <map>. It prints rows to paste into the areas' files.
// A proposal lies on even ground, touches some scenery, and is as far as possible from the other hidden things.
const { SPOT_SIZE, load } = require('./map'),
  freeGround = require('./free-ground');

const WANTED = 14;
const suits = ({ isFootFree, covered, isWet }) => isFootFree && covered < 0.28 && (isWet || covered > 0.1);

async function propose(map, area) {
  const local = list => list.filter(t => t.area === area.id).map(t => ({ x: t.x - area.x, y: t.y - area.y }));
  const missing = WANTED - local(map.spots).length;
  if (missing <= 0) return;
  const candidates = (await freeGround(map, area, { wide: SPOT_SIZE, high: SPOT_SIZE })).filter(suits),
    taken = local([...map.items, ...map.spots]),
    room = c => Math.min(...taken.map(t => Math.hypot(t.x - c.x, t.y - c.y))),
    roomiest = list => list.filter(c => room(c) > 70).sort((a, b) => room(b) - room(a))[0];
  const rows = [];
  while (rows.length < missing) {
    const wantsWater = rows.length === 0 && !map.spots.some(t => t.area === area.id && t.mask);
    const ofKind = isWet => roomiest(candidates.filter(c => c.isWet === isWet)),
      best = ofKind(wantsWater) || ofKind(!wantsWater);
    if (!best) break;
    taken.push(best);
    rows.push(`    [${best.x}, ${best.y}${best.isWet ? ', { sunk: true }' : ''}],`);
  }
  console.log(`${area.id}\n  spots: [\n${rows.join('\n')}\n  ],`);
}

(async () => {
  const map = load(process.argv[2]);
  for (const area of map.areas) await propose(map, area);
})();
