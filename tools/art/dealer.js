// Deals the items of the rows of dealt-maps.js onto fair places. A deal is written to deals/<map>.json once and is then
// kept, because saves name finds by their position in it. A file has for each area rows [kind, x, y, size, depth, look, flip].
const fs = require('fs'),
  path = require('path');
const { rng, item, at, withoutShadow } = require('./art'),
  { WIDE, HIGH, load, touch } = require('./map'),
  { rows, lightsOf, drawingOf } = require('./dealt-maps'),
  { sets } = require('./item-sets'),
  { survey, paintPatches, appearance } = require('./survey'),
  freeGround = require('./free-ground'),
  hideItems = require('./hiding'),
  maps = require('./maps'),
  writeWhole = require('../write-whole');
const { lineOf, named, placeOf, rowOf } = require('./lines');

const FREE_SPOTS = 4, // of each area, for pickups and hidden coins
  ITEM_ROOM = 46, // the side of the square that is surveyed for an item
  KIND_GAP = 300, // wished between two items of a kind
  OLD_PLACE = 40; // how near to a classic item counts as its place
const pairGap = ({ areas }) => Math.min(1000, areas.length * 500); // between the two of a pair
// What the art check demands. The dealer asks for a little more, so that a small change of the scenery does no harm.
const FAIR = { seen: 0.5, clear: 0.6 },
  MARGIN = 0.06;

const fileOf = id => path.join(__dirname, 'deals', id + '.json');
function readDeal(id) {
  const deal = require(fileOf(id));
  return Object.entries(deal).flatMap(([area, list]) =>
    list.map(([kind, x, y, size, depth, look, flip]) => ({ area, kind, x, y, size, depth, look, flip })),
  );
}
function writeDeal(row, items) {
  const line = ({ kind, x, y, size, depth, look, flip }) =>
    `    [${[kind, x, y, size, depth, look, flip].map(value => JSON.stringify(value)).join(', ')}]`;
  const list = area => items.filter(t => t.area === area).map(line);
  const areas = row.areas.map(area => `  "${area}": [\n${list(area).join(',\n')}\n  ]`);
  writeWhole(fileOf(row.id), `{\n${areas.join(',\n')}\n}\n`);
}

// The look of a drawn item: 'dry', or the name of the water in which it floats.
const lookOf = t => (t.look.wet === true ? 'water' : t.look.wet || 'dry');

// The kinds that a row can deal: { id, size, looks, draw(look, size) }.
function kindsOf(row, map) {
  const smaller = row.hides ? map.itemScale : 1;
  if (row.set)
    return Object.entries(sets[row.set]).map(([id, kind]) => ({
      id,
      size: kind.size * smaller,
      looks: kind.looks.map((drawing, look) => look),
      draw: (look, size) => at(0, 0, kind.looks[look], size / kind.size),
    }));
  return Object.keys(map.kinds).map(id => {
    const drawn = map.items.filter(t => t.kind === id);
    return {
      id,
      size: (drawn.reduce((sum, t) => sum + t.size, 0) / drawn.length / map.itemScale) * smaller,
      looks: [...new Set(drawn.map(lookOf))],
      draw: (look, size) => item(id, 0, 0, size, { flat: true }),
    };
  });
}
// The kinds that the game's generator may put on any place of the row's design.
const themeKinds = (row, map) => (row.themes ?? []).flatMap(set => kindsOf({ set }, map));
const roomFor = kinds => Math.max(ITEM_ROOM, ...kinds.map(kind => Math.ceil(kind.size)));
const spriteJob = (kind, { look, size, flip }, room) => ({
  drawing: at(0, 0, kind.draw(look, size), 1, flip),
  size: room,
});

function randomFor(id) {
  const random = rng([...id].reduce((hash, letter) => (hash * 31 + letter.charCodeAt(0)) % 400009, 7));
  return list =>
    list
      .map(entry => [random(), entry])
      .sort((a, b) => a[0] - b[0])
      .map(pair => pair[1]);
}

// The places of the classic items and the spots that are not sunk, in the area's coordinates.
const drawnPlaces = (map, area) =>
  [...map.items, ...map.spots]
    .filter(t => t.area === area.id && !t.mask)
    .map(t => ({
      x: Math.round(t.x - area.x),
      y: Math.round(t.y - area.y),
      depth: t.depth - area.y,
      water: lookOf(t) === 'dry' ? undefined : lookOf(t),
      classic: t.kind,
      isSpot: t.isSpot,
    }));

// Places where a figure stands partly behind something with its head free, away from the spots and from each other.
async function lurkingPlaces(map, area, size, shuffled) {
  const ground = await freeGround(map, area, { wide: 32, high: size });
  const taken = map.spots.filter(t => t.area === area.id).map(t => ({ x: t.x - area.x, y: t.y - area.y })),
    places = [];
  for (const { x, y, covered, isWet, isTopFree } of shuffled(ground)) {
    if (isWet || !isTopFree || covered < 0.32 || covered > 0.5) continue;
    if (taken.some(t => Math.max(Math.abs(t.x - x), Math.abs(t.y - y)) < size + 4)) continue;
    taken.push({ x, y });
    places.push({ x, y, depth: y });
  }
  return places;
}

// A map ends at the borders that have no neighbour in it, and clouds hang over its top and bottom. In a classic map they
// also reach into the first area.
function isInReach(row, map, area, { x, y }) {
  const has = rowsDown => map.areas.some(other => row.areas.includes(other.id) && other.row === area.row + rowsDown),
    isFirstOfClassic = row.light && area === map.areas[0];
  const top = isFirstOfClassic ? 355 : has(-1) ? 0 : 190,
    bottom = isFirstOfClassic || !has(1) ? 125 : 0;
  // The buttons at both sides lie over the corners of a map that is pulled down to them.
  const side = Math.min(x, WIDE - x),
    isUnderButtons = !has(-1) && side < 100 && y < 340;
  return side >= 60 && y >= top && y <= HIGH - bottom && !isUnderButtons;
}

// What a challenge shows when it begins. Figures would be found there at once, so they get other places first.
const isInFirstView = ({ x, y }) => x > 220 && x < 860 && y > 400 && y < 1340;

const surveys = new Map();
async function surveyedPlaces(row, map, area, room, shuffled) {
  const key = row.lurks ? row.id + area.id : area.id + room;
  if (!surveys.has(key)) {
    const found = row.lurks ? await lurkingPlaces(map, area, room, shuffled) : drawnPlaces(map, area),
      sized = found.map(place => ({ ...place, size: room })),
      views = await survey(map, area, sized);
    surveys.set(
      key,
      found.map((place, i) => ({
        ...place,
        area: area.id,
        mapX: area.x + place.x,
        mapY: area.y + place.y,
        view: views[i],
      })),
    );
  }
  const places = shuffled(surveys.get(key).filter(place => isInReach(row, map, area, place)));
  const sunk = map.spots.filter(t => t.area === area.id && t.mask).length,
    keptFree = places.filter(place => place.isSpot).slice(0, Math.max(0, FREE_SPOTS - sunk));
  return places.filter(place => !keptFree.includes(place));
}

const sizeOf = (row, kind) => Math.round(kind.size * (row.scale ?? 1) * 10) / 10;

// Every way in which a kind can be shown: { look, size, flip }, with the job that paints it.
function variantsOf(row, kind, room) {
  const size = sizeOf(row, kind),
    variants = kind.looks.flatMap(look => [false, true].map(flip => ({ look, size, flip })));
  return variants.map(variant => ({ ...variant, job: spriteJob(kind, variant, room) }));
}

// The water in which a look floats.
const waterOf = look => (typeof look === 'string' && look !== 'dry' ? look : undefined);

function suits(row, kind, variant, place) {
  if (place.classic === kind.id || place.water !== waterOf(variant.look)) return false;
  const { seen, clear } = appearance(place.view, variant.sprite, lightsOf(row));
  return seen >= FAIR.seen + MARGIN && clear >= FAIR.clear + MARGIN && !(row.lurks && seen > 0.7);
}

const distance = (a, b) => Math.hypot(a.mapX - b.mapX, a.mapY - b.mapY);

// Where an author asks for the row.
function placeOfRow({ id, world }) {
  const file = path.join(__dirname, maps[world] ? 'maps.js' : 'dealt-maps.js');
  return placeOf(
    file,
    maps[world] ? lineOf(file, rowOf(world), 'items:') : lineOf(file, named(id.replace(/-\d+$/, ''))),
  );
}

// Hands out places to kinds in turn, so that all kinds are about equally frequent and all areas equally full.
function share(row, kinds, places, shuffled) {
  const dealt = [],
    kindCount = row.pairs ? row.count / 2 : row.kindCount,
    { count } = row;
  const inArea = place => dealt.filter(other => other.place.area === place.area).length;
  function add(kind, gap) {
    const own = dealt.filter(other => other.kind === kind);
    const shown = place => Number(row.lurks && isInFirstView(place));
    for (const place of shuffled(places).sort((a, b) => inArea(a) - inArea(b) || shown(a) - shown(b))) {
      if (inArea(place) >= Math.ceil(count / row.areas.length) + (row.pairs ? 2 : 0)) break;
      if (dealt.some(other => other.place === place) || own.some(other => distance(other.place, place) < gap)) continue;
      const variant = shuffled(kind.variants).find(variant => suits(row, kind, variant, place));
      if (variant) return dealt.push({ kind, variant, place });
    }
    return false;
  }

  // A kind takes part only if it finds two places.
  let playing = [];
  for (const kind of shuffled(kinds)) {
    if (playing.length === kindCount || dealt.length + 2 > count || !add(kind, 0)) continue;
    if (row.pairs ? add(kind, pairGap(row)) : add(kind, KIND_GAP) || add(kind, 0)) playing.push(kind);
    else dealt.pop();
  }
  while (!row.pairs && playing.length && dealt.length < count)
    playing = playing.filter(kind => dealt.length === count || add(kind, KIND_GAP) || add(kind, 0));

  const least = row.least ?? count;
  if (dealt.length < least) {
    const words = `only ${dealt.length} of ${least} things find a fair place; ask for fewer, or add items or spots to its areas`;
    console.error(`\n${placeOfRow(row)}: ${row.id}: ${words}`);
    process.exit(1);
  }
  return dealt.map(({ kind, variant, place }) => ({ ...place, ...variant, kind: kind.id }));
}

// Whether an item of a row that wants new places lies where the classic map has one.
const isOldPlace = (row, map, area, { x, y, size }) =>
  row.newPlaces &&
  map.items.some(t => Math.hypot(t.x - area.x - x, t.y - t.size / 2 - area.y - y + size / 2) < OLD_PLACE);

// The share of items that scenery is to cover partly.
const shareOf = (row, map) => (row.hides ? Math.max(map.covered, row.covered ?? 0) : 0);

// Gives dealt items the sizes of the row's kinds, and hides them as well as the classic ones of the map.
async function hideDealt(row, map, items) {
  const kinds = kindsOf(row, map),
    areaOf = t => map.areas.find(area => area.id === t.area),
    onMap = t => ({ mapX: areaOf(t).x + t.x, mapY: areaOf(t).y + t.y }),
    isNearTwin = (t, place) =>
      items.some(
        other =>
          other !== t && other.kind === t.kind && distance(onMap(other), onMap({ ...t, ...place })) < pairGap(row),
      );
  for (const area of map.areas.filter(area => row.areas.includes(area.id))) {
    const own = items.filter(t => t.area === area.id);
    for (const t of own) {
      const kind = kinds.find(kind => kind.id === t.kind);
      t.size = sizeOf(row, kind);
      t.drawing = at(0, 0, withoutShadow(kind.draw(t.look, t.size)), 1, t.flip);
      t.floats = waterOf(t.look);
    }
    const missing = await hideItems(map, area, own, {
      obstacles: freeSpots(map, area, own).map(spot => ({ ...spot, x: spot.x - area.x, y: spot.y - area.y })),
      isAllowed: (t, place) =>
        isInReach(row, map, area, place) &&
        !(row.pairs && isNearTwin(t, place)) &&
        !isOldPlace(row, map, area, { ...t, ...place }),
      mustMove: t => isOldPlace(row, map, area, t) || !isInReach(row, map, area, t),
      covered: shareOf(row, map),
      lights: lightsOf(row),
    });
    if (missing > 0) console.log(`${row.id} ${area.id}: no place for ${missing} more items to hide`);
  }
}

// The same for the deals that exist. The rows keep their order and their kinds.
async function hideDeals(map) {
  const isMoved = row => !row.borrows && (row.hides || lightsOf(row).length > 1);
  for (const row of rows.filter(row => isMoved(row) && drawingOf(row.areas[0]) === map.id)) {
    const items = readDeal(row.id);
    await hideDealt(row, map, items);
    writeDeal(row, items);
  }
}

async function deal(row) {
  const map = load(drawingOf(row.areas[0])),
    shuffled = randomFor(row.id),
    kinds = kindsOf(row, map),
    anywhere = themeKinds(row, map),
    all = [...kinds, ...anywhere],
    room = roomFor(all),
    places = [];
  for (const area of map.areas.filter(area => row.areas.includes(area.id)))
    places.push(...(await surveyedPlaces(row, map, area, room, shuffled)));
  for (const kind of all) kind.variants = variantsOf(row, kind, room);
  const variants = all.flatMap(kind => kind.variants),
    sprites = await paintPatches(variants.map(variant => variant.job));
  variants.forEach((variant, i) => (variant.sprite = sprites[i]));
  const suitsThemes = place => anywhere.every(kind => kind.variants.every(variant => suits(row, kind, variant, place)));
  const items = share(row, kinds, places.filter(suitsThemes), shuffled);
  if (row.hides) await hideDealt(row, map, items);
  writeDeal(row, items);
}

// Deals the rows that have no file yet.
async function dealMissing() {
  for (const row of rows) {
    if (row.borrows || fs.existsSync(fileOf(row.id))) continue;
    await deal(row);
    console.log(`Dealt ${row.id}; add ${path.relative('', fileOf(row.id))} to version control.`);
  }
}

// The spots of an area that no item of a deal is near to.
const freeSpots = (map, area, items) =>
  map.spots.filter(
    spot =>
      spot.area === area.id &&
      !items.some(
        t => t.area === area.id && Math.hypot(area.x + t.x - spot.x, area.y + t.y - spot.y) < touch(spot) * 1.5,
      ),
  );

// The art check of all deals in an area. Answers one line for each fault.
async function unfairItems(map, area) {
  const faults = [],
    trials = [],
    places = new Map();
  for (const row of rows.filter(row => row.areas?.includes(area.id) && fs.existsSync(fileOf(row.id)))) {
    const kinds = kindsOf(row, map),
      anywhere = themeKinds(row, map),
      room = roomFor([...kinds, ...anywhere]),
      items = readDeal(row.id).filter(t => t.area === area.id);
    if (freeSpots(map, area, items).length < FREE_SPOTS) faults.push(`${row.id} ${area.id}: too few free spots`);
    for (const t of items) {
      const key = [t.x, t.y, t.depth, room].join(),
        kind = kinds.find(kind => kind.id === t.kind);
      if (!isInReach(row, map, area, t))
        faults.push(`${row.id} ${area.id} ${t.kind} (${t.x}, ${t.y}): at the edge, or under clouds or buttons`);
      places.set(key, { ...t, size: room });
      trials.push({ row, t, key, job: spriteJob(kind, t, room) });
      for (const other of anywhere)
        for (const { job } of variantsOf(row, other, room)) trials.push({ row, t: { ...t, kind: other.id }, key, job });
    }
  }
  if (!trials.length) return faults;
  const keys = [...places.keys()],
    views = await survey(map, area, [...places.values()]),
    nameOf = job => job.size + job.drawing,
    jobs = new Map(trials.map(({ job }) => [nameOf(job), job])),
    painted = await paintPatches([...jobs.values()]),
    sprites = new Map([...jobs.keys()].map((name, i) => [name, painted[i]]));
  const covered = new Map();
  trials.forEach(({ row, t, key, job }) => {
    const { seen, clear } = appearance(views[keys.indexOf(key)], sprites.get(nameOf(job)), lightsOf(row)),
      say = words => faults.push(`${row.id} ${area.id} ${t.kind} (${t.x}, ${t.y}): ${words}`);
    if (row.hides) covered.set(row, [...(covered.get(row) ?? []), seen < 0.85]);
    if (seen < FAIR.seen) say(`only ${Math.round(seen * 100)} % seen`);
    else if (clear < FAIR.clear)
      say(`too like what lies behind (${Math.round(clear * 100)} % of the outline is clear)`);
  });
  // Not every area has enough scenery for the whole share.
  for (const [row, items] of covered) {
    const count = items.filter(isCovered => isCovered).length;
    if (count < 0.6 * shareOf(row, map) * items.length - 1)
      faults.push(`${row.id} ${area.id}: only ${count} items are partly covered`);
  }
  return faults;
}

module.exports = { dealMissing, hideDeals, readDeal, freeSpots, lookOf, unfairItems };
