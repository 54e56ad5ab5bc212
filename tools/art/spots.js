// Proposes spots for the areas of a map that have too few: node spots.js <map>. It prints rows to paste into the areas' files.
// A proposal lies on even ground, touches some scenery, and is as far as possible from the other hidden things.
const { svg } = require('./art'),
  { WIDE, HIGH, SPOT_SIZE, load, drawLater } = require('./map'),
  paint = require('./paint');

const WANTED = 14,
  STEP = 6, // between the places that are tried
  MARGIN = 90; // to the area's border, so that a spot also suits a map of this area alone

// What lies in the square of a spot with its foot at (x, y). `scenery`: pictures of the things alone, at several moments.
function examine(x, y, land, scenery) {
  const colorAt = i => [...land.subarray(i, i + 3)],
    foot = colorAt((y * WIDE + x) * 4);
  const counts = { all: 0, covered: 0, moving: 0, uneven: 0, blocked: 0 };
  for (let v = y - SPOT_SIZE; v <= y + 4; v += 2)
    for (let u = x - SPOT_SIZE / 2; u <= x + SPOT_SIZE / 2; u += 2) {
      const i = (v * WIDE + u) * 4,
        covers = scenery.filter(pixels => pixels[i + 3] > 160).length;
      counts.all++;
      counts.covered += covers > 0;
      counts.moving += covers > 0 && covers < scenery.length;
      counts.blocked += covers > 0 && v > y - 8 && Math.abs(u - x) < 8;
      counts.uneven += colorAt(i).some((part, k) => Math.abs(part - foot[k]) > 28);
    }
  return {
    isFree: !counts.blocked && counts.moving < counts.all * 0.06 && counts.uneven < counts.all * 0.15,
    covered: counts.covered / counts.all,
    isWet: foot[2] > 190 && foot[2] > foot[0] + 20 && foot[1] > foot[0] + 24,
  };
}

async function candidatesIn(map, area) {
  const near = map.things.filter(t => t.y > area.y - 60 && t.y < area.y + HIGH + 500);
  const moments = [0, 3, 8, 14].map(seconds => near.map(t => drawLater(t, seconds)).join(''));
  const [land, ...scenery] = (
    await paint(
      [map.ground(area.y, area.y + HIGH), ...moments].map(body => ({
        drawing: svg(WIDE, HIGH, body, area.x, area.y),
        raw: true,
      })),
    )
  ).map(picture => picture.pixels);
  const [top, bottom] = area === map.areas[0] ? [360, HIGH - 140] : [200, HIGH - MARGIN],
    candidates = [];
  for (let y = top; y < bottom; y += STEP)
    for (let x = MARGIN; x < WIDE - MARGIN; x += STEP) {
      const { isFree, covered, isWet } = examine(x, y, land, scenery);
      if (isFree && covered < 0.28 && (isWet || covered > 0.1)) candidates.push({ x, y, isWet });
    }
  return candidates;
}

async function propose(map, area) {
  const local = list => list.filter(t => t.area === area.id).map(t => ({ x: t.x - area.x, y: t.y - area.y }));
  const missing = WANTED - local(map.spots).length;
  if (missing <= 0) return;
  const candidates = await candidatesIn(map, area),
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
