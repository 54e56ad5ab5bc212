// Moves open items behind scenery near by, until the wanted share of them is partly covered.
const { WIDE, HIGH, draw, drawLater, touch } = require('./map'),
  { ZOOM, MOMENTS, thingsNear, paintArea, patchOf, cut, paintPatches, appearance } = require('./survey');

const ROOM = 44, // the side of the square that is examined around an item
  REACH = 260, // how far an item may move
  STEP = 4,
  GAP = 64, // to other hidden things
  SEEN = [0.56, 0.78], // how much of a covered item is seen; the least counts without its faint edges
  HEAD = 0.68, // and how much of its upper half, by which it is recognised
  EXTENT = 0.72, // of its width and height, so that a bat still shows its handle
  CLEAR = 0.72, // of its outline
  CONTRAST = 17, // along a clear outline, in every light
  OPEN = 0.85; // how much is seen of an item that does not count as covered

// Every thing in one flat colour that tells its depth. Also a shadow covers.
function depthDrawing(things, seconds) {
  const filter = i =>
    `<filter id="d${i}" color-interpolation-filters="sRGB"><feComponentTransfer in="SourceAlpha" result="a"><feFuncA type="discrete" tableValues="0 1 1 1 1 1 1 1"/></feComponentTransfer>` +
    `<feFlood flood-color="#${(i + 1).toString(16).padStart(4, '0')}FF"/><feComposite in2="a" operator="in"/></filter>`;
  return things
    .map((t, i) => `${filter(i)}<g filter="url(#d${i})">${seconds ? drawLater(t, seconds) : draw(t)}</g>`)
    .join('');
}

async function examine(map, area) {
  const things = [...thingsNear(map, area)].sort((a, b) => a.depth - b.depth),
    [land, scene, ...moments] = await paintArea(area, [
      map.ground(area.y, area.y + HIGH),
      map.ground(area.y, area.y + HIGH) + things.map(draw).join(''),
      ...[0, ...MOMENTS].map(seconds => depthDrawing(things, seconds)),
    ]);
  const depths = moments.map(pixels => {
    const nearest = new Float32Array(WIDE * HIGH * ZOOM * ZOOM).fill(-Infinity);
    for (let i = 0; i < nearest.length; i++)
      if (pixels[i * 4 + 3] > 250)
        nearest[i] = (things[pixels[i * 4] * 256 + pixels[i * 4 + 1] - 1]?.depth ?? Infinity) - area.y;
    return nearest;
  });
  return { land, scene, depths };
}

// The place as survey() describes it.
function viewOf({ scene, depths }, { x, y, depth }) {
  const { side, left, top } = patchOf(ROOM),
    open = depths.map(nearest => {
      const patch = new Uint8Array(side * side * ZOOM * ZOOM * 4);
      for (let v = 0, i = 0; v < side * ZOOM; v++)
        for (let u = 0; u < side * ZOOM; u++, i += 4)
          if (!(nearest[((y - top) * ZOOM + v) * WIDE * ZOOM + (x - left) * ZOOM + u] > depth))
            patch.set([255, 0, 255, 255], i);
      return patch;
    });
  return { size: ROOM, scene: cut(scene, { x, y, size: ROOM }), open };
}

// The shares of a sprite, of its upper half, and of its width or height that nothing covers at any moment. `sure` counts faint
// edges as covered.
function seenAt(depths, sprite, { x, y, depth }) {
  const { left, top } = patchOf(ROOM);
  let seen = 0,
    head = 0;
  const box = emptyBox();
  for (const { u, v, isHead } of sprite.dots) {
    const i = ((y - top) * ZOOM + v) * WIDE * ZOOM + (x - left) * ZOOM + u;
    if (depths.some(nearest => nearest[i] > depth)) continue;
    seen++;
    head += isHead;
    stretch(box, u, v);
  }
  const extent = Math.min((box.right - box.left) / sprite.wide, (box.bottom - box.top) / sprite.high);
  return { seen: seen / sprite.dots.length, sure: seen / sprite.size, head: head / sprite.heads, extent };
}
const emptyBox = () => ({ left: Infinity, right: -Infinity, top: Infinity, bottom: -Infinity });
function stretch(box, u, v) {
  if (u < box.left) box.left = u;
  if (u > box.right) box.right = u;
  if (v < box.top) box.top = v;
  if (v > box.bottom) box.bottom = v;
}
function dotsOf(pixels) {
  const side = patchOf(ROOM).side * ZOOM,
    dots = [],
    box = emptyBox();
  let size = 0;
  for (let v = 0; v < side; v += 2)
    for (let u = 0; u < side; u += 2) {
      const alpha = pixels[(v * side + u) * 4 + 3];
      size += alpha > 0;
      if (alpha <= 230) continue;
      dots.push({ u, v });
      stretch(box, u, v);
    }
  const middle = (box.top + box.bottom) / 2;
  for (const dot of dots) dot.isHead = dot.v < middle;
  const heads = dots.filter(dot => dot.isHead).length;
  return { pixels, dots, size, heads, wide: box.right - box.left, high: box.bottom - box.top };
}

const colorAt = (land, x, y) => land.subarray((y * WIDE * ZOOM + x) * ZOOM * 4).subarray(0, 3);
const isWet = ([red, green, blue]) => blue > red + (blue > 190 ? 20 : 45) && green > red + 24;
function isEven(land, x, y) {
  const foot = colorAt(land, x, y);
  return [-12, 12].every(u =>
    [-8, 4].every(v => colorAt(land, x + u, y + v).every((part, k) => Math.abs(part - foot[k]) < 30)),
  );
}

// What examine() has found out about an area. Only those of the latest map are kept, because they are large.
const examined = { map: undefined, areas: new Map() };
function factsOf(map, area) {
  if (examined.map !== map) Object.assign(examined, { map, areas: new Map() });
  if (!examined.areas.has(area)) examined.areas.set(area, examine(map, area));
  return examined.areas.get(area);
}

const PEOPLE = ['person', 'villager', 'viking', 'beachgoer', 'walker', 'skater', 'skiRider', 'staff', 'clown'];

// What stands behind somebody's head looks as if it stood on it.
const isAboveHead = (person, x, y) => Math.abs(person.x - x) < 26 && person.y - y > 28 && person.y - y < 84;

// The share of scenery around a place.
const SURROUNDINGS = [-24, -12, 0, 12, 24].flatMap(u => [-44, -32, -20, -8, 4].map(v => [u, v]));
function sceneryAt({ depths: [nearest] }, x, y) {
  const isThing = ([u, v]) => nearest[(y + v) * ZOOM * WIDE * ZOOM + (x + u) * ZOOM] > -Infinity;
  return SURROUNDINGS.filter(isThing).length / SURROUNDINGS.length;
}

// Changes the places { x, y, depth } of items, in the area's coordinates. An item has a `size` and the `drawing` of it, and
// `floats` if it must stay on its water. They keep away from the obstacles { x, y, size } and where isAllowed(item, place) is
// false; an item that mustMove() gets another place in any case. `covered` is the wanted share of partly covered items, and
// `lights` are the post effects under which the map is played. Answers how many more should have been covered.
async function hideItems(
  map,
  area,
  items,
  { obstacles, isAllowed, mustMove = () => false, covered: share, lights = [undefined] },
) {
  const local = t => ({ ...t, x: t.x - area.x, y: t.y - area.y }),
    crowd = map.things.filter(t => PEOPLE.includes(t.kind)).map(local),
    facts = await factsOf(map, area);
  const sprites = await paintPatches(items.map(t => ({ drawing: t.drawing, size: ROOM }))),
    studied = items.map((t, i) => {
      const sprite = dotsOf(sprites[i]),
        view = viewOf(facts, t),
        { seen, clear } = appearance(view, sprite.pixels, lights),
        isVague = clear < 0.68 || appearance(view, sprite.pixels, lights, CONTRAST).clear < 0.4,
        isUnfair = isVague || seenAt(facts.depths, sprite, t).sure < 0.52 || mustMove(t);
      return { t, sprite, isUnfair, isCovered: seen < OPEN && !isUnfair };
    });
  const isFree = (t, x, y) =>
    [...items, ...obstacles].every(
      o => o === t || Math.hypot(o.x - x, o.y - o.size / 2 - y + t.size / 2) > Math.max(GAP, touch(o) + touch(t) + 2),
    );

  let missing = Math.round(share * items.length) - studied.filter(s => s.isCovered).length;
  // What stands on the ground can hide best; what hangs or leans comes last.
  const order = ({ t, isUnfair }) => (isUnfair ? 0 : t.depth === t.y ? 1 : 2),
    open = studied
      .filter(s => s.isUnfair || (!s.isCovered && !s.t.floats))
      .sort((a, b) => order(a) - order(b) || b.t.size - a.t.size);
  function placeFor({ t, sprite }, isCovering, reach = REACH) {
    const places = [],
      isOnThing = facts.depths[0][(t.y * WIDE * ZOOM + t.x) * ZOOM] > -Infinity, // such as a boat
      standsInWater = (t.floats || !isOnThing) && isWet(colorAt(facts.land, t.x, t.y));
    for (let y = Math.max(60, t.y - reach); y < Math.min(HIGH - 60, t.y + reach); y += STEP)
      for (let x = Math.max(76, t.x - reach); x < Math.min(WIDE - 76, t.x + reach); x += STEP) {
        if (isWet(colorAt(facts.land, x, y)) !== standsInWater || !isEven(facts.land, x, y)) continue;
        const { seen, sure, head, extent } = seenAt(facts.depths, sprite, { x, y, depth: y });
        if (isCovering ? sure < SEEN[0] || seen > SEEN[1] || head < HEAD || extent < EXTENT : seen < OPEN) continue;
        if (!isAllowed(t, { x, y }) || !isFree(t, x, y) || crowd.some(o => isAboveHead(o, x, y))) continue;
        const company = Math.min(150, ...crowd.map(o => Math.hypot(o.x - x, o.y - y)));
        const shelter = isCovering ? 1 - seen : Math.min(0.5, sceneryAt(facts, x, y));
        places.push({ x, y, depth: y, worth: company / 400 + shelter });
      }
    // Among the most covered places far from people, the one whose colours are most like the item's in the first light. An open
    // item stands beside something; there are many such places, so some from everywhere are tried.
    const step = isCovering ? 1 : Math.ceil(places.length / 240);
    return places
      .sort((a, b) => b.worth - a.worth)
      .filter((place, i) => i % step === 0)
      .slice(0, 60)
      .map(place => {
        const view = viewOf(facts, place),
          { clear } = appearance(view, sprite.pixels, lights, CONTRAST);
        return { ...place, clear, bold: appearance(view, sprite.pixels, lights.slice(0, 1), 40).clear };
      })
      .filter(place => place.clear >= CLEAR)
      .sort((a, b) => a.bold - b.bold)[0];
  }
  for (const one of open) {
    if (missing <= 0 && !one.isUnfair) break;
    const covered = missing > 0 && placeFor(one, true),
      place = covered || (one.isUnfair && (placeFor(one, false) || placeFor(one, false, HIGH)));
    if (place) Object.assign(one.t, { x: place.x, y: place.y, depth: place.depth });
    if (covered) missing--;
  }
  return Math.max(0, missing);
}

module.exports = hideItems;
