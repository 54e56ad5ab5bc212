// What the game reads of the jumble's items and board; records.js calls it. Its world, map and area are in content/.
const fs = require('fs');
const items = require('./art/jumble-items'),
  { CollectableColliderMaxSizeMultiplier } = require('../content/config/Trovara.json');

const TOUCH_MARGIN = 10; // in units; more would take taps from the neighbours
const tagOf = words => words.replace(/[ -](.)/g, (_, letter) => letter.toUpperCase()); // 'Ball of wool' gives BallOfWool

// The board is seen from the farthest zoom, at which the game enlarges colliders.
const touchSide = units => +((units + TOUCH_MARGIN) / 100 / CollectableColliderMaxSizeMultiplier).toFixed(3);

module.exports = ({ content, save, saveRecords }) => {
  const { sizes } = JSON.parse(fs.readFileSync(`${content}/worlds/jumble/map.json`)),
    records = {};
  for (const { id, name, categories } of items) {
    const key = `jumble/${id}`,
      picture = `jumble-${id}`,
      [x, y] = sizes[picture].map(touchSide);
    records[key] = {
      Id: id,
      Icon: picture,
      Template: key,
      LocName: `Jumble.${tagOf(name)}`,
      JumbleCategories: categories.map(tagOf),
      JumbleSingleItemName: tagOf(name),
    };
    const Components = { BoxCollider: { Size: { x, y } }, SpriteView: { Picture: picture } };
    save(`things/${key}.json`, JSON.stringify({ Components }) + '\n');
  }
  saveRecords('records/items/jumble.json', records);
  saveRecords('records/item-lists/jumble.json', { jumble: { Items: Object.keys(records) } });

  const board = {
    Background: 'jumble-cloth',
    Props: [{ Picture: 'jumble-mat' }],
    Components: { MapAreaJumbleView: {} },
  };
  save('scenery/jumble/board.json', JSON.stringify(board) + '\n');
  const texts = new Set(items.flatMap(({ name, categories }) => [name, ...categories]));
  save(
    'records/texts/base/jumble.txt', // the content check expects translations in a file of the same name
    [...texts].map(words => `Trovara.Objects.Jumble.${tagOf(words)}.Name = ${words}\n`).join(''),
  );
};
