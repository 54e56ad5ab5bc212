// Turns the drawn maps into what the game reads: for each a world with its classic map, the map's areas and items, and
// where all of it lies. node tools/records.js <content> <map>... reads <content>/worlds/<map>/map.json and writes
//   <content>/records/<class>/<map>.json     records by their keys; src/game/model tells what their fields mean
//   <content>/records/config/Trovara.json    which worlds there are, in this order
//   <content>/records/texts/base/maps.txt    the names of worlds, areas and items
//   <content>/things/<map>/<item>.json       the items as things of the world
//   <content>/scenery/<map>/<area>.json      what stands in an area without being hidden
const fs = require('fs'),
  path = require('path');
const [content, ...names] = process.argv.slice(2);

const PROPS = 3; // the layer in which all of it lies: engine/draw/sorting.h
const world = units => +(units / 100).toFixed(4);
const order = depth => Math.round(depth * 1000); // things on one line lie a thousandth apart
const save = (file, text) => {
  fs.mkdirSync(path.dirname(`${content}/${file}`), { recursive: true });
  fs.writeFileSync(`${content}/${file}`, text);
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
const asInactiveChild = ({ Position, Components, ...picture }) => ({
  Position,
  Components,
  Children: [{ ...picture, Active: false }],
});

function scenery(map, area) {
  const props = map.things
    .filter(thing => thing.area === area.id)
    .map(({ sprite, x, y, scale, flip, turn, depth, motion, components }) => ({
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
  return `{"Background": "${area.ground}", "Props": [\n${props.map(prop => JSON.stringify(prop)).join(',\n')}\n]}\n`;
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

for (const folder of ['records', 'things', 'scenery'])
  fs.rmSync(`${content}/${folder}`, { recursive: true, force: true });
const texts = [];
names.forEach((id, i) => {
  const map = JSON.parse(fs.readFileSync(`${content}/worlds/${id}/map.json`)),
    key = name => `${id}/${name}`;
  const shapes = Object.fromEntries(
    map.kinds.map(({ kind }) => [kind, itemShape(map.items.filter(item => item.kind === kind))]),
  );
  const spotsOf = area => map.spots.filter(spot => spot.area === area.id);
  const design = {
    Areas: map.areas.map(area => ({
      Id: area.id,
      Batches: [
        {
          Collectables: map.items
            .filter(item => item.area === area.id)
            .map(item => placement(map, area, item, shapes[item.kind])),
          GenericCollectables: spotsOf(area).map(spot => freePlacement(map, area, spot)),
          Masks: spotsOf(area)
            .filter(spot => spot.mask)
            .map(spot => maskPlacement(map, area, spot.mask)),
        },
      ],
    })),
  };

  saveRecords(`records/worlds/${id}.json`, {
    [id]: {
      DownloadConfig: id,
      Id: id,
      TrackingId: i + 1,
      IconRef: `card-${id}`,
      Name: map.name,
      Maps: [id],
      ...(i && { UnlockProduct: id }),
    },
  });
  saveRecords(`records/reward-kinds/maps/${id}.json`, { [`Map_${id}`]: { DataRef: id } });
  if (i) {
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
      GameMode: 'Classic',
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
      map.kinds.map(({ kind, icon, colors }) => [
        key(kind),
        {
          Id: kind,
          Icon: icon,
          Template: key(kind),
          LocName: kind,
          ApplyItemColorsOnCollectEffect: true,
          MainItemColor: colors[0],
          ItemColors: { Keys: colors.map((Tint, i) => ({ Time: +(i / colors.length).toFixed(2), Tint })) },
        },
      ]),
    ),
  );
  saveRecords(`records/item-lists/${id}.json`, { [id]: { Items: map.kinds.map(({ kind }) => key(kind)) } });

  for (const kind in shapes) save(`things/${key(kind)}.json`, JSON.stringify(thing(shapes[kind])) + '\n');
  for (const area of map.areas) save(`scenery/${key(area.id)}.json`, scenery(map, area));
  texts.push(
    `Trovara.Worlds.${id}.Name = ${map.name}`,
    ...map.areas.map(area => `Trovara.Areas.${area.id}.Name = ${area.name}`),
    ...map.kinds.map(({ kind, name }) => `Trovara.Objects.${kind}.Name = ${name}`),
  );
});
save('records/config/Trovara.json', JSON.stringify({ Worlds: names }) + '\n');
save('records/texts/base/maps.txt', texts.join('\n') + '\n');
