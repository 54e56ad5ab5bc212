// Turns the drawn maps into what the game reads: for each a world with its classic map, the map's areas and items, and
// where all of it lies; then the maps of art/dealt-maps.js. node tools/records.js <content> <folder> <map>... reads
// <content>/worlds/<map>/map.json and writes into the folder
//   records/<class>/<map>.json     records by their keys; src/game/model tells what their fields mean
//   records/config/Trovara.json    which worlds there are, in this order
//   records/texts/base/maps.txt    the names of worlds, areas and items; jumble.txt has those of the jumble
//   things/<map>/<item>.json       the items as things of the world
//   scenery/<map>/<area>.json      what stands in an area without being hidden
const fs = require('fs'),
  path = require('path');
const art = require('./art/map'),
  drawings = require('./art/maps'),
  lightsOf = require('./art/lights'),
  { rows, holders, lights, drawingOf } = require('./art/dealt-maps'),
  { dealMissing, readDeal, freeSpots, lookOf } = require('./art/dealer'),
  { sets, spriteName } = require('./art/item-sets');
const [content, folder, ...names] = process.argv.slice(2);

const PROPS = 3; // the layer in which all of it lies: engine/draw/sorting.h
const world = units => +(units / 100).toFixed(4);
const order = depth => Math.round(depth * 1000); // things on one line lie a thousandth apart
const save = (file, text) => {
  fs.mkdirSync(path.dirname(`${folder}/${file}`), { recursive: true });
  fs.writeFileSync(`${folder}/${file}`, text);
};
const saveRecords = (file, records) =>
  save(
    file,
    `{\n${Object.entries(records)
      .map(([key, record]) => `${JSON.stringify(key)}: ${JSON.stringify(record)}`)
      .join(',\n')}\n}\n`,
  );

// The drawings count from the upper left corner and turn clockwise; the game from the middle of an area, with y upward.
const place = (map, area, x, y) => ({
  x: world(x - (area.column + 0.5) * map.areaWidth),
  y: world((area.row + 0.5) * map.areaHeight - y),
});
const angle = turn => (turn ? -turn : 0);

// For a prop that only one mode shows: its component switches children on, so the picture becomes one.
const asInactiveChild = ({ Name, Position, Components, ...picture }) => ({
  Name,
  Position,
  Components,
  Children: [{ ...picture, Active: false }],
});

// Level designs name a prop as the parent of an item, so a name must not change when other props are added. It is the
// prop's kind and its place in the area's drawing; further parts of one thing are counted.
function propNamer(map, area) {
  const count = {};
  return (sprite, x, y) => {
    const at = [x - area.column * map.areaWidth, y - area.row * map.areaHeight].map(Math.round),
      name = `${sprite.replace(/-(\d+|item(-.*)?)$/, '')} ${at}`;
    count[name] = (count[name] ?? 0) + 1;
    return count[name] === 1 ? name : `${name} part ${count[name]}`;
  };
}

function scenery(map, area) {
  const nameOf = propNamer(map, area);
  const props = map.things
    .filter(thing => thing.area === area.id)
    .map(({ sprite, x, y, scale, flip, turn, depth, motion, components }) => ({
      Name: nameOf(sprite, x, y),
      Picture: sprite,
      Position: place(map, area, x, y),
      ...(turn && { Angle: angle(turn) }),
      ...(scale !== 1 && { Scale: scale }),
      ...(flip && { Flipped: true }),
      SortingOrder: order(depth),
      ...(motion && { Motion: { ...motion, ...(motion.depths && { depths: motion.depths.map(order) }) } }),
      Components: components,
    }))
    .map(prop => (prop.Components?.EnableChildrenForGameMode ? asInactiveChild(prop) : prop));
  const glows = lightsOf(art.load(map.id), area.id).map(({ x, y, radius, strength }) => ({
    Position: place(map, area, x, y),
    Radius: world(radius),
    Strength: strength,
  }));
  const list = entries => `[\n${entries.map(entry => JSON.stringify(entry)).join(',\n')}\n]`;
  return `{"Background": "${area.ground}", "Props": ${list(props)}, "Lights": ${list(glows)}}\n`;
}

// An item's place is its middle, also that of a finger's aim. Its sprite stands on its foot, so much below at full size.
function itemShape(items) {
  const count = {};
  for (const { sprite } of items) count[sprite] = (count[sprite] || 0) + 1;
  const sprite = Object.keys(count).sort((a, b) => count[b] - count[a])[0],
    largest = items.find(item => item.sprite === sprite && item.scale === 1);
  return {
    sprite,
    half: Math.hypot(largest.x - largest.touchX, largest.y - largest.touchY),
    touch: Math.max(...items.map(item => item.touch / item.scale)),
  };
}
const thing = ({ sprite, half, touch }) => ({
  Components: { CircleCollider: { Radius: world(touch) } },
  Children: [
    { Name: 'Picture', Position: { y: -world(half) }, Components: { SpriteView: { Picture: sprite, Layer: PROPS } } },
  ],
});

// All members, in the order in which the level editor writes them. A place in the list is what saves remember of a find.
function placement(map, area, item, shape) {
  const up = shape.half * item.scale,
    turn = (item.turn * Math.PI) / 180;
  return {
    Id: item.kind,
    Position: { ...place(map, area, item.x + up * Math.sin(turn), item.y - up * Math.cos(turn)), z: 0 },
    Parent: '',
    SortingLayer: PROPS,
    SortingOrder: order(item.depth),
    SkipShuffle: true,
    Flipped: item.flip,
    Angle: angle(item.turn),
    Scale: item.scale,
    Alpha: 1,
    Mask: 0,
    ...(item.sprite !== shape.sprite && { Picture: item.sprite }),
  };
}

// A spot is a placement without an item: pickups and hidden coins take its place, order and masking.
const OUTSIDE_MASKS = 2; // engine/draw/sprites.h
const freePlacement = (map, area, spot) => ({
  Id: 'Item_Generic',
  Position: { ...place(map, area, spot.x, spot.y - spot.size / 2), z: 0 },
  Parent: '',
  SortingLayer: PROPS,
  SortingOrder: order(spot.depth),
  SkipShuffle: true,
  Flipped: false,
  Angle: 0,
  Scale: 1,
  Alpha: 1,
  Mask: spot.mask ? OUTSIDE_MASKS : 0,
});
const maskPlacement = (map, area, { x, y, width, height }) => ({
  Id: 'Mask_Round',
  Position: place(map, area, x, y),
  Angle: 0,
  Scale: { x: world(width), y: world(height) },
  Parent: '',
});

// One area of a level design, from placements and spots.
const areaDesign = (map, area, Collectables, spots) => ({
  Id: area.id,
  Batches: [
    {
      Collectables,
      GenericCollectables: spots.map(spot => freePlacement(map, area, spot)),
      Masks: spots.filter(spot => spot.mask).map(spot => maskPlacement(map, area, spot.mask)),
    },
  ],
});

const itemRecord = (key, kind, icon, colors) => ({
  Id: kind,
  Icon: icon,
  Template: key,
  LocName: kind,
  ...(colors && {
    ApplyItemColorsOnCollectEffect: true,
    MainItemColor: colors[0],
    ItemColors: { Keys: colors.map((Tint, i) => ({ Time: +(i / colors.length).toFixed(2), Tint })) },
  }),
});

const texts = [],
  drawn = Object.fromEntries(names.map(id => [id, JSON.parse(fs.readFileSync(`${content}/worlds/${id}/map.json`))]));
const shapesOf = map =>
  Object.fromEntries(map.kinds.map(({ kind }) => [kind, itemShape(map.items.filter(item => item.kind === kind))]));
const mapsOf = id => rows.filter(row => row.world === id).map(row => row.id);
const listedWorlds = names.filter(id => !drawings[id].standsAlone);

// A drawing's world, with its areas, its items and the map that it shows.
function writeDrawing(id, i) {
  const map = drawn[id],
    key = name => `${id}/${name}`,
    shapes = shapesOf(map),
    isSold = i > 0 && listedWorlds.includes(id) && !drawings[id].premium;
  const design = {
    Areas: map.areas.map(area =>
      areaDesign(
        map,
        area,
        map.items.filter(item => item.area === area.id).map(item => placement(map, area, item, shapes[item.kind])),
        map.spots.filter(spot => spot.area === area.id),
      ),
    ),
  };

  saveRecords(`records/worlds/${id}.json`, {
    [id]: {
      DownloadConfig: id,
      Id: id,
      TrackingId: i + 1,
      IconRef: `card-${id}`,
      Name: map.name,
      Maps: [id, ...mapsOf(id)],
      ...(isSold && { UnlockProduct: id }),
    },
  });
  saveRecords(`records/reward-kinds/maps/${id}.json`, { [`Map_${id}`]: { DataRef: id } });
  if (isSold) {
    const Rewards = [{ RewardData: `Map_${id}`, Amount: 1 }];
    saveRecords(`records/map-products/${id}.json`, {
      [id]: {
        Id: `map_${id}`,
        Price: 2.99,
        ProductType: 'NonConsumable',
        ItemName: `Trovara.Worlds.${id}.Name`,
        Rewards,
      },
    });
  }
  saveRecords(`records/maps/${id}.json`, {
    [id]: {
      Id: id,
      MapNameOverride: drawings[id].mapName,
      GameMode: drawings[id].mode ?? 'Classic',
      WorldData: id,
      Areas: map.areas.map(area => key(area.id)),
      ItemsRef: id,
      LevelDesignVariants: [{ LevelContentJson: design }],
    },
  });
  saveRecords(
    `records/areas/${id}.json`,
    Object.fromEntries(
      map.areas.map(area => [
        key(area.id),
        {
          Id: area.id,
          AreaPreviewAtlasRef: area.card,
          AreaTemplateRef: key(area.id),
          GridPosition: { x: area.column, y: area.row },
        },
      ]),
    ),
  );
  saveRecords(
    `records/items/${id}.json`,
    Object.fromEntries(
      map.kinds.map(({ kind, icon, colors }) => [key(kind), itemRecord(key(kind), kind, icon, colors)]),
    ),
  );
  saveRecords(`records/item-lists/${id}.json`, { [id]: { Items: map.kinds.map(({ kind }) => key(kind)) } });

  if (drawings[id].mapName) texts.push(`Trovara.Maps.${id}.Name = ${map.name}`);
  for (const kind in shapes) save(`things/${key(kind)}.json`, JSON.stringify(thing(shapes[kind])) + '\n');
  for (const area of map.areas) save(`scenery/${key(area.id)}.json`, scenery(map, area));
  texts.push(
    `Trovara.Worlds.${id}.Name = ${map.name}`,
    ...map.areas.map(area => `Trovara.Areas.${area.id}.Name = ${area.name}`),
    ...map.kinds.map(({ kind, name }) => `Trovara.Objects.${kind}.Name = ${name}`),
  );
}

const shapeInSet = (id, kind) => ({
  sprite: spriteName(id, 0),
  half: kind.size / 2,
  touch: kind.reach ?? art.touch(kind),
});

function writeItemSet(set) {
  const records = {};
  for (const [id, kind] of Object.entries(sets[set])) {
    const key = `${set}/${id}`;
    records[key] = itemRecord(key, id, 'icon-' + id);
    save(`things/${key}.json`, JSON.stringify(thing(shapeInSet(id, kind))) + '\n');
    texts.push(`Trovara.Objects.${id}.Name = ${kind.name}`);
  }
  saveRecords(`records/items/${set}.json`, records);
}

// The sprite of a dealt item, the size at which that was painted, and the shape of its kind.
function spriteOf(row, map, { kind, look }) {
  if (row.set) {
    const own = sets[row.set][kind];
    return { sprite: spriteName(kind, look), size: own.size, shape: shapeInSet(kind, own) };
  }
  const items = art.load(map.id).items,
    index = items.findIndex(t => t.kind === kind && lookOf(t) === look),
    { sprite, scale } = map.items[index];
  return { sprite, size: items[index].size / scale, shape: itemShape(map.items.filter(item => item.kind === kind)) };
}

function dealtDesign(row, map, items) {
  const drawing = art.load(map.id);
  const areas = row.areas.map(id => {
    const area = map.areas.find(area => area.id === id),
      corner = drawing.areas.find(area => area.id === id);
    const placements = items
      .filter(t => t.area === id)
      .map(t => {
        const { sprite, size, shape } = spriteOf(row, map, t),
          foot = { x: corner.x + t.x, y: corner.y + t.y, depth: corner.y + t.depth + 0.5 };
        return placement(map, area, { ...t, ...foot, sprite, scale: +(t.size / size).toFixed(3), turn: 0 }, shape);
      });
    const spots = freeSpots(drawing, corner, items).map(spot => map.spots[drawing.spots.indexOf(spot)]);
    return areaDesign(map, area, placements, spots);
  });
  return { Areas: areas };
}

function writeDealtMap(row) {
  // A row that borrows names another row, or the drawing whose own map it plays.
  const source = row.borrows ? (rows.find(other => other.id === row.borrows) ?? {}) : row,
    areas = source.areas ?? drawn[row.borrows].areas.map(area => area.id),
    map = drawn[drawingOf(areas[0])];
  const record = {
    Id: row.id,
    GameMode: row.mode,
    WorldData: row.world,
    Areas: areas.map(area => `${map.id}/${area}`),
    ItemsRef: row.borrows ?? row.id,
  };
  if (row.card) {
    record.MapNameOverride = map.areas.find(area => area.id === row.card).name;
    texts.push(`Trovara.Maps.${row.id}.Name = ${record.MapNameOverride}`);
    record.MapIconOverrideRef = 'card-small-' + row.card;
  }
  if (row.borrows) record.LevelVariantsReference = row.borrows;
  else {
    const items = readDeal(row.id),
      kinds = [...new Set(items.map(t => t.kind))];
    record.LevelDesignVariants = [{ LevelContentJson: dealtDesign(row, map, items) }];
    saveRecords(`records/item-lists/${row.id}.json`, {
      [row.id]: { Items: kinds.map(kind => `${row.set ?? map.id}/${kind}`) },
    });
  }
  saveRecords(`records/maps/${row.id}.json`, { [row.id]: record });
}

function writeHoldersAndLists() {
  const Items = Object.entries(sets).flatMap(([set, kinds]) => Object.keys(kinds).map(kind => `${set}/${kind}`));
  saveRecords('records/item-lists/anywhere.json', { anywhere: { Items } }); // what a level design may hide on any map
  for (const set of new Set(rows.flatMap(row => row.themes ?? [])))
    saveRecords(`records/item-lists/${set}.json`, {
      [set]: { Items: Object.keys(sets[set]).map(kind => `${set}/${kind}`) },
    });
  for (const [id, fields] of Object.entries(holders)) {
    saveRecords(`records/worlds/${id}.json`, { [id]: { Id: id, ...fields, Maps: mapsOf(id) } });
    texts.push(`Trovara.Worlds.${id}.Name = ${fields.Name}`);
  }
  for (const list of new Set(rows.flatMap(row => row.list ?? [])))
    saveRecords(`records/map-lists/${list}.json`, {
      [list]: { Maps: rows.filter(row => row.list === list).map(row => row.id) },
    });
}

// A mode in another light is its day mode with a post effect, and shares that mode's tutorial.
const lightFields = {
  Night: { Icon: 'mode-night', UiColor: '#6C63C9', DisableCloudsFx: true },
  BlackAndWhite: { Icon: 'mode-grey', UiColor: '#8A8794', IsStaticMap: true },
};
function writeModeForms() {
  const { ProgressionsData } = require('../content/config/TrovaraProgression.json'),
    forms = {};
  for (const light of Object.values(lights)) {
    const { ModesOnProgression } = ProgressionsData.find(entry => entry.ProgressionType === light),
      { Icon, UiColor, ...always } = lightFields[light];
    for (const { Mode: id, EquivalentOnDefaultProgression: dayId } of ModesOnProgression) {
      const day = require(`../content/modes/${dayId}.json`)[dayId];
      // The classic mode's tutorial is the introduction to the game, so its forms have none.
      const own =
        dayId === 'Classic'
          ? { Icon, UiColor, HasTutorial: false }
          : { IsSharingTutorialKey: true, ModeForTutorial: dayId, UnlockRequirement: day.UnlockRequirement + light };
      forms[id] = { ...day, Id: id, Type: id, HasPostEffects: true, PostEffectData: light, ...always, ...own };
    }
  }
  saveRecords('records/modes/forms.json', forms);
}

dealMissing().then(() => {
  names.forEach(writeDrawing);
  Object.keys(sets).forEach(writeItemSet);
  rows.forEach(writeDealtMap);
  require('./jumble-records')({ content, save, saveRecords });
  writeHoldersAndLists();
  writeModeForms();
  save('records/config/Trovara.json', JSON.stringify({ Worlds: listedWorlds }) + '\n');
  save('records/texts/base/maps.txt', [...new Set(texts)].join('\n') + '\n');
});
