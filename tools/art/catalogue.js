// What a map can be made of, each with its name: node catalogue.js shows the props, as the maps use them, and
// node catalogue.js <word>... the illustrations whose names contain one of the words.
const icons = require('@iconify-json/noto/icons.json').icons,
  maps = require('./maps'),
  paint = require('./paint'),
  props = require('./props');
const { C, at, box, item, svg } = require('./art'),
  { names } = require('./illustrations'),
  { load } = require('./map'),
  { folder, save } = require('./save');
const WIDE = 1400,
  CELL = 140,
  HIGH = 170;

function thingsOf(map) {
  try {
    return load(map).things;
  } catch {
    return []; // an area of it is being written and cannot be read yet
  }
}
// The first look without a mistake, such as the name of an illustration that does not exist.
function drawn(name, looks) {
  for (const look of looks) {
    try {
      return [[name, props[name](look)]];
    } catch {
      continue;
    }
  }
  return [];
}
function drawings(words) {
  if (words.length)
    return [...names, ...Object.keys(icons)]
      .filter(name => words.some(word => name.includes(word)))
      .map(name => [name, item(name, 0, 0, 100)]);
  const looks = {};
  for (const { kind, look } of Object.keys(maps).flatMap(thingsOf)) if (props[kind]) (looks[kind] ??= []).unshift(look);
  return Object.keys(looks)
    .sort()
    .flatMap(name => drawn(name, looks[name]));
}

const all = drawings(process.argv.slice(2));
if (!all.length) {
  console.error('no illustration has such a name');
  process.exit(1);
}
// How large each is decides how much it is scaled down.
paint(all.map(([, drawing]) => ({ drawing: svg(960, 680, drawing, -440, -480), trim: true }))).then(sizes => {
  const cell = ([name, drawing], i) => {
    const { left, top, width, height } = sizes[i],
      scale = Math.min(1, (CELL - 10) / width, (HIGH - 34) / height);
    return at(
      (i % 10) * CELL,
      Math.floor(i / 10) * HIGH,
      at(CELL / 2 - (left + width / 2) * scale, HIGH - 30 - (top + height) * scale, drawing, scale) +
        `<text x="${CELL / 2}" y="${HIGH - 10}" text-anchor="middle" font-family="'Baloo 2'" font-weight="600" font-size="${Math.min(17, 230 / name.length)}" fill="${C.ink}">${name}</text>`,
    );
  };
  const high = Math.ceil(all.length / 10) * HIGH;
  save(folder, {
    [process.argv[2] ? 'illustrations' : 'catalogue']: () =>
      svg(WIDE, high, box(0, 0, WIDE, high, 0, '#B4DA7E') + all.map(cell).join('')),
  });
});
