// Names the mistakes in what the maps are made from, each with its file and line: node mistakes.js
// node mistakes.js drawing [map]   only those that keep an area from being drawn, for one that is still being made; and
//                                  whether there is such a map
// tools/make-content and draw.sh run it first. Whether a thing can be found is measured later, by check.js.
const fs = require('fs'),
  path = require('path');
const { placeOf, lineAt, lineOf, lineOfThing, named, rowOf } = require('./lines');

const mistakes = new Set(),
  say = (file, line, words) => mistakes.add(`${placeOf(file, line)}: ${words}`),
  here = file => path.join(__dirname, file);

// How many letters must change to turn one name into another.
function distance(a, b) {
  let row = [...b, ''].map((_, i) => i);
  for (let i = 1; i <= a.length; i++)
    row = row.reduce((next, above, j) => {
      next.push(j ? Math.min(above + 1, next[j - 1] + 1, row[j - 1] + (a[i - 1] !== b[j - 1])) : i);
      return next;
    }, []);
  return row[b.length];
}
const unknown = (what, name, known) => {
  const near = known
    .map(other => [distance(`${name}`.toLowerCase(), other.toLowerCase()), other])
    .sort((a, b) => a[0] - b[0])[0];
  const hint =
    near?.[0] <= 3 ? `; did you mean '${near[1]}'?` : known.length < 9 ? `; there are ${known.join(', ')}` : '';
  return `there is no ${what} '${name}'${hint}`;
};

const missingIn = ({ message }) => message.match(/^there is no illustration '(.*)'$/)?.[1];
const explain = error =>
  missingIn(error) ? unknown('prop or illustration', missingIn(error), drawable()) : error.message.split('\n')[0];
const drawable = () => [
  ...Object.keys(require('./props')),
  ...require('./illustrations').names,
  ...Object.keys(require('@iconify-json/noto/icons.json').icons),
];

// A colour that does not exist is named where a script asks for it, not where it is used.
const art = require('./art');
art.C = new Proxy(art.C, {
  get(colors, name) {
    if (name in colors) return colors[name];
    throw new Error(unknown('colour', String(name), Object.keys(colors)));
  },
});

// A script that cannot be read. What stands first on its line often lacks the comma of the line before.
function saySyntax(file, number, { stack, message }) {
  const [, code, mark] = stack.split('\n'),
    before = fs
      .readFileSync(file, 'utf8')
      .split('\n')
      .slice(0, number - 1),
    isFirst = mark && !code.slice(0, mark.indexOf('^')).trim();
  while (/^\s*(\/\/.*)?$/.test(before.at(-1))) before.pop();
  if (isFirst && before.length)
    say(file, before.length, `is a comma or a bracket missing at the end? ${message} follows`);
  else say(file, number, `${message}: is a comma or a bracket missing before it?`);
}

// Runs a part of a script that an author has written. What it throws is reported with the author's line.
function guarded(file, run) {
  try {
    return run();
  } catch (error) {
    const syntax = error.stack.match(/^(\/[^\n]*):(\d+)\n/);
    if (syntax) return saySyntax(syntax[1], Number(syntax[2]), error);
    const frames = [...error.stack.matchAll(/\(?(\/[^()\n]*\/tools\/art\/[^\s():]*):(\d+):\d+\)?$/gm)],
      own = frames.find(([, script]) => !/\/(art|map|mistakes|illustrations)\.js$|node_modules/.test(script)),
      calls = frames.filter(([, script]) => script === own?.[1]), // the last is where a script calls its own helper
      [, script, line] = calls.pop() ?? frames[0] ?? [, file, 0];
    say(script, (missingIn(error) && lineOf(script, named(missingIn(error)))) || line, explain(error));
  }
}

const outside = 'outside of the area: x goes from 0 to 1080, and y from 0 to 1920',
  isInside = (x, y) => x >= 0 && x <= 1080 && y >= 0 && y <= 1920,
  isNumber = value => typeof value === 'number' && Number.isFinite(value);

// --- illustrations/: their names, and what a picture in the game cannot show
function checkIllustrations() {
  const { painted } = require('./illustrations'),
    { icons } = require('@iconify-json/noto/icons.json'),
    props = require('./props');
  for (const entry of fs.readdirSync(here('illustrations'))) {
    const file = here(`illustrations/${entry}`),
      { name, ext } = path.parse(entry),
      good = name
        .replace(/([a-z])([A-Z])/g, '$1-$2')
        .toLowerCase()
        .replace(/[^a-z0-9]+/g, '-')
        .replace(/^-|-$/g, '');
    if (entry.startsWith('.') || ext === '.md') continue;
    if (ext !== '.svg' || name !== good) {
      say(file, 0, ext.toLowerCase() === '.svg' ? `call it ${good}.svg` : 'it is no SVG file');
      continue;
    }
    if (icons[name] || props[name]) say(file, 0, `there is a '${name}' already; choose another name`);
    const text = fs.readFileSync(file, 'utf8'),
      linked = text.match(/<use\b[^>]*?href="(?!#|data:)([^"]*)"/);
    if (/<text\b/.test(text))
      say(file, lineOf(file, /<text\b/), 'the game has no font for its text; turn the text into paths');
    if (/<image\b/.test(text))
      say(file, lineOf(file, /<image\b/), 'the game leaves out photos in a drawing; turn them into paths');
    if (linked) say(file, lineOf(file, linked[1]), `it shows another file, '${linked[1]}'; embed that`);
    try {
      if (!linked && !painted(text)) say(file, 0, 'nothing can be seen on its page');
      if (!/<svg\b[^>]*\s(viewBox|width)=/.test(text)) say(file, 0, 'its <svg> needs a viewBox');
    } catch (error) {
      const isUnnamed = !text.includes('http://www.w3.org/2000/svg');
      say(file, 0, isUnnamed ? 'its <svg> needs xmlns="http://www.w3.org/2000/svg"' : `it is no SVG: ${error.message}`);
    }
  }
}

// --- maps.js, and the areas that it names
const mapFile = here('maps.js'),
  fields = [
    'name',
    'base',
    'areas',
    'kinds',
    'items',
    'hiding',
    'premium',
    'crossing',
    'standsAlone',
    'mode',
    'mapName',
  ],
  areaFields = ['name', 'card', 'ground', 'things', 'items', 'spots', 'props'],
  areaFiles = fs.readdirSync(here('areas')).map(file => path.parse(file).name);

const tellOf = id => (pattern, words) =>
  say(mapFile, lineOf(mapFile, rowOf(id), ...[pattern].flat()), `${id}: ${words}`);

// Behind a row without a comma, the next row counts as an index of it, and both are lost.
function checkCommas(file) {
  const text = fs.readFileSync(file, 'utf8');
  for (const { index } of text.matchAll(/\](?:\s|\/\/.*\n)+\[/g))
    say(file, lineAt(text, index), 'a comma is missing behind this row');
}

// Of two equal names in one object the later wins, and nothing tells of it.
function checkRepeated(file) {
  const text = fs.readFileSync(file, 'utf8').replace(/^[ \t]*\/\/.*$/gm, ''),
    open = [];
  for (const { 0: token, 2: name, index } of text.matchAll(/(['"]?)([\w-]+)\1\s*:|'[^'\n]*'|"[^"\n]*"|[{}]/g)) {
    if (token === '{') open.push(new Set());
    else if (token === '}') open.pop();
    else if (name && open.at(-1)?.has(name)) say(file, lineAt(text, index), `'${name}' is there twice`);
    else if (name) open.at(-1)?.add(name);
  }
}

// What the other checks rely on.
function checkShape(id, { areas, kinds, ...others }) {
  const tell = tellOf(id);
  for (const field in others) if (!fields.includes(field)) tell(named(field), unknown('field', field, fields));
  if (!/^[a-z0-9-]+$/.test(id)) tell([], 'its name needs small letters, such as old-orchard');
  if (!Array.isArray(areas) || !areas.length || !areas.every(Array.isArray))
    tell(areas ? 'areas:' : [], "it needs areas, such as areas: [['orchard', 0, 0]]");
  if (!kinds || Array.isArray(kinds))
    tell(kinds ? 'kinds:' : [], "it needs kinds, such as kinds: { bell: 'Golden bell' }");
}

function checkRow(maps, id) {
  const row = maps[id],
    grounds = Object.keys(require('./ground').kinds),
    tell = tellOf(id);
  if (!row.name || /["\\\n]/.test(row.name))
    tell([], "it needs a name without straight quotes, such as name: 'Old Orchard'");
  if (!['lawn', 'sand'].includes(row.base)) tell([], "its base must be 'lawn' or 'sand'");
  if (
    row.hiding &&
    !(row.hiding.size >= 10 && row.hiding.size <= 60 && row.hiding.covered >= 0 && row.hiding.covered <= 1)
  )
    tell('hiding:', 'hiding needs a size such as 26, and a share such as covered: 0.4');
  for (const [ground] of row.crossing ?? [])
    if (!grounds.includes(ground)) tell(['crossing:', named(`${ground}`)], unknown('ground', ground, grounds));
  const places = new Set();
  for (const [area, column, line] of row.areas) {
    const other = Object.keys(maps).find(other => other !== id && maps[other].areas.some(([name]) => name === area));
    if (!areaFiles.includes(area)) tell(['areas:', named(area)], unknown('area', area, areaFiles));
    else if (other) tell(['areas:', named(area)], `the area '${area}' belongs to '${other}'`);
    if (!(column >= 0 && line >= 0 && Number.isInteger(column + line) && !places.has(`${column},${line}`)))
      tell(['areas:', named(area)], `the area '${area}' needs a column and a row of its own, counted from 0`);
    places.add(`${column},${line}`);
  }
  for (const [kind, name] of Object.entries(row.kinds)) {
    const other = Object.keys(maps).find(other => maps[other].kinds[kind] && maps[other].kinds[kind] !== name);
    if (typeof name !== 'string' || !name.trim()) tell(['kinds:', named(kind)], `'${kind}' needs a name`);
    else if (other)
      tell(['kinds:', named(kind)], `'${kind}' has another name in '${other}': '${maps[other].kinds[kind]}'`);
  }
}

function checkArea(id, { kinds }, area) {
  const file = here(`areas/${area}.js`),
    { draw, thing } = require('./map'),
    props = require('./props'),
    { kinds: grounds } = require('./ground'),
    written = guarded(file, () => require(file));
  if (!written) return;
  const tell = (row, words) => say(file, lineOfThing(file, ...row), words);
  for (const field in written)
    if (!areaFields.includes(field)) say(file, lineOf(file, named(field)), unknown('field', field, areaFields));
  for (const field of areaFields.slice(0, 5))
    if (!written[field]) return say(file, 0, `module.exports needs '${field}'; tools/art/README.md shows an area`);
  if (written.card.length !== 3 || !written.card.every(isNumber))
    say(file, lineOf(file, 'card:'), 'its card needs the corner and the width of what it shows: card: [90, 760, 900]');
  else {
    const [x, y, wide] = written.card;
    if (!(wide >= 250 && isInside(x, y) && isInside(x + wide, y + (wide * 520) / 900)))
      say(file, lineOf(file, 'card:'), 'its card must show a part of the area, and at least 250 of its width');
  }
  Object.assign(props, written.props);
  const rows = [...written.things, ...written.items],
    loose = rows.find(row => !Array.isArray(row) || !row.length);
  if (loose !== undefined)
    return say(
      file,
      lineOf(file, named(`${loose}` || '[]')),
      "each thing needs a row of its own, such as ['tree', 200, 700, {}]",
    );
  for (const row of rows) {
    const [kind, x, y] = row,
      isHidden = written.items.includes(row);
    if (!isNumber(x) || !isNumber(y)) tell(row, `'${kind}' needs numbers for its x and y; is a comma missing?`);
    else if (isHidden && !kinds[kind])
      tell(row, `'${kind}' is hidden here, but the kinds of '${id}' in maps.js do not name it`);
    else if (isHidden && !isInside(x, y)) tell(row, `'${kind}' lies ${outside}`);
    else
      try {
        const placed = thing(row, { id: area, x: 0, y: 0 }),
          drawing = draw(placed);
        if (!props[kind] && !(isNumber(placed.size) && placed.size > 0))
          tell(row, `'${kind}' needs a size, such as ['${kind}', ${x}, ${y}, 30]`);
        if (Object.keys(placed.scale).length)
          tell(row, `how '${kind}' lies belongs to its size, as in { size: 30, turn: 12 }`);
        if (/undefined|NaN/.test(drawing))
          tell(row, `'${kind}' cannot be drawn: its look has a value that is not known`);
      } catch (error) {
        tell(row, `'${kind}' cannot be drawn: ${explain(error)}`);
      }
  }
  for (const [kind] of written.ground)
    if (!grounds[kind])
      say(file, lineOf(file, 'ground:', named(`${kind}`)), unknown('ground', kind, Object.keys(grounds)));
  for (const spot of written.spots ?? []) {
    const [x, y] = [spot].flat(),
      line = lineOf(file, 'spots:', `${[x, y]}`.replace(',', ', ')) || lineOf(file, 'spots:');
    if (!isNumber(x) || !isNumber(y)) say(file, line, 'each spot needs a row of its own, such as [420, 910]');
    else if (!isInside(x, y)) say(file, line, `a spot lies ${outside}`);
  }
}

function checkItems(maps, id) {
  const { areas, kinds, items = {} } = maps[id],
    hidden = areas.flatMap(([area]) => require(`./areas/${area}`).items),
    tell = tellOf(id);
  for (const kind in kinds)
    if (!hidden.some(([hiddenKind]) => hiddenKind === kind))
      tell(
        ['kinds:', named(kind)],
        `'${kind}' is hidden in none of its areas; add a row to the items of one, or take the kind away`,
      );
  const modes = ['time', 'pairs', 'elite', 'night', 'grey'];
  for (const mode in items) {
    if (!modes.includes(mode)) tell(['items:', named(mode)], unknown('mode', mode, modes));
    else if (!(Number.isInteger(items[mode]) && items[mode] > 0))
      tell(['items:', named(mode)], `${mode} needs a number of things`);
  }
  if (items.pairs % 2 || items.pairs > 2 * Object.keys(kinds).length)
    tell(['items:', 'pairs'], `pairs must be even, and at most ${2 * Object.keys(kinds).length}, two of each kind`);
}

// --- jumble-items.js
function checkJumble() {
  const file = here('jumble-items.js'),
    known = drawable(),
    items = require(file);
  items.forEach(({ id, size, name }, i) => {
    const tell = words => say(file, lineOf(file, named(`${id}`)), words);
    if (!known.includes(id)) tell(unknown('illustration', id, known));
    if (!(size > 0)) tell(`'${id}' needs a size, such as ['${id}', 112, 'Its name']`);
    if (!name) tell(`'${id}' needs a name`);
    if (items.findIndex(other => other.id === id) < i) tell(`'${id}' is there twice`);
  });
}

// --- events.js
function checkEvents() {
  const file = here('events.js');
  checkRepeated(file);
  for (const [id, { areas, kinds, ...others }] of Object.entries(require('./events').events)) {
    const tell = (patterns, words) => say(file, lineOf(file, rowOf(id), ...patterns), `${id}: ${words}`);
    for (const field in others)
      if (!['mode', 'dusk'].includes(field))
        tell([named(field)], unknown('field', field, ['mode', 'dusk', 'areas', 'kinds']));
    if (areas?.length !== 3) tell([], 'it needs three areas, one for each level');
    if (Object.keys(kinds ?? {}).length !== 4) tell([], 'it needs four kinds');
    for (const kind in kinds) if (!kinds[kind].name) tell([named(kind)], `'${kind}' needs a name`);
  }
}

// --- the rows of dealt-maps.js, which events.js and fest.js also write, and their deals
const progressionFile = here('../../content/config/TrovaraProgression.json'),
  modesFolder = here('../../content/modes');

function checkDealtMaps(maps) {
  const { rows, holders } = require('./dealt-maps'),
    { sets } = require('./item-sets'),
    { ProgressionsData } = require(progressionFile),
    scripts = ['dealt-maps.js', 'events.js', 'fest.js'].map(here),
    known = {
      world: [...Object.keys(maps), ...Object.keys(holders)],
      mode: [
        ...fs.readdirSync(modesFolder).flatMap(file => Object.keys(require(`${modesFolder}/${file}`))),
        ...ProgressionsData.flatMap(({ ModesOnProgression }) => ModesOnProgression.map(({ Mode }) => Mode)),
      ],
      set: Object.keys(sets),
      area: Object.values(maps).flatMap(({ areas }) => areas.map(([area]) => area)),
      map: [...rows.map(({ id }) => id), ...Object.keys(maps)],
      field:
        'id mode world areas count least set themes kindCount scale pairs lurks hides covered newPlaces light borrows list card'.split(
          ' ',
        ),
    };
  for (const [id, { mode }] of Object.entries(maps))
    if (mode && !known.mode.includes(mode)) tellOf(id)(named(mode), unknown('mode', mode, known.mode));
  for (const row of rows) {
    const { world, mode, set = [], themes = [], areas = [], card = [], borrows = [] } = row,
      written = { world, mode, set: [set, themes], area: [areas, card], map: borrows, field: Object.keys(row) };
    for (const [what, names] of Object.entries(written))
      for (const name of [names].flat(2).filter(name => !known[what].includes(name))) {
        // events.js writes only the last part of a mode.
        const words = [`${name}`, `${name}`.split('_').pop()],
          places = words.flatMap(word => scripts.map(script => [script, lineOf(script, named(word))]));
        say(...(places.find(([, line]) => line) ?? [scripts[0], 0]), unknown(what, name, known[what]));
      }
  }
}

// A deal is written once and kept, so it can differ from its row.
function checkDeals(maps) {
  const { rows, drawingOf } = require('./dealt-maps'),
    { sets } = require('./item-sets');
  for (const entry of fs.readdirSync(here('deals'))) {
    const file = here(`deals/${entry}`),
      row = rows.find(({ id, borrows }) => !borrows && `${id}.json` === entry);
    if (!row) {
      say(file, 0, 'no map has this name; if its map is gone, delete the file');
      continue;
    }
    const deal = require(file),
      kinds = Object.keys(row.set ? sets[row.set] : maps[drawingOf(row.areas[0])].kinds),
      count = Object.values(deal).flat().length,
      again = '(if no player has the map yet, delete the file, and it is dealt anew)',
      areas = list => [...list].sort().join(', ') || 'missing';
    if (areas(Object.keys(deal)) !== areas(row.areas)) {
      say(file, 0, `its areas are ${areas(Object.keys(deal))}, but those of its map are ${areas(row.areas)} ${again}`);
      continue;
    }
    const strange = new Set();
    for (const [kind, x, y] of Object.values(deal).flat()) {
      const line = lineOfThing(file, kind, x, y);
      if (kinds.includes(kind) && !isInside(x, y)) say(file, line, `'${kind}' lies ${outside}`);
      if (kinds.includes(kind) || strange.has(kind)) continue;
      strange.add(kind);
      say(file, line, `${unknown('kind', kind, kinds)} ${again}`);
    }
    if (!row.least && count !== row.count)
      say(file, 0, `it hides ${count} things, but the row of its map names ${row.count} ${again}`);
  }
}

// The night and grey worlds are also listed in a configuration.
function checkProgressions(maps) {
  const { lights } = require('./dealt-maps');
  for (const [mode, light] of Object.entries(lights)) {
    const listed = require(progressionFile).ProgressionsData.find(
      entry => entry.ProgressionType === light,
    ).WorldsOnProgression;
    const line = lineOf(progressionFile, `"${light}"`, '"WorldsOnProgression"');
    if (!Array.isArray(listed)) {
      say(progressionFile, line, 'WorldsOnProgression is no list in [ ]');
      continue;
    }
    for (const id of new Set([...listed, ...Object.keys(maps)]))
      if (listed.includes(id) !== !!maps[id]?.items?.[mode])
        say(
          progressionFile,
          line,
          listed.includes(id)
            ? `'${id}' is played in ${light}, but its row in maps.js has no items for ${mode}`
            : `'${id}' is missing, whose row in maps.js has items for ${mode}`,
        );
  }
}

// What a step checks can be relied on in the next ones.
const steps = [
  () => {
    const lists = ['maps', 'dealt-maps', 'events', 'fest', 'collections', 'jumble-items', 'item-sets'];
    for (const name of [...lists, ...areaFiles.map(area => `areas/${area}`)]) checkCommas(here(`${name}.js`));
    checkIllustrations();
  },
  () => {
    checkRepeated(mapFile);
    for (const id in require('./maps')) checkShape(id, require('./maps')[id]);
  },
  maps => Object.keys(maps).forEach(id => checkRow(maps, id)),
  maps => Object.keys(maps).forEach(id => maps[id].areas.forEach(([area]) => checkArea(id, maps[id], area))),
];
const laterSteps = [
  maps => {
    Object.keys(maps).forEach(id => checkItems(maps, id));
    checkEvents();
    checkJumble();
    require('./collections')({ picture() {} });
  },
  checkDealtMaps,
  maps => {
    checkDeals(maps);
    checkProgressions(maps);
  },
];
for (const check of process.argv[2] === 'drawing' ? steps : [...steps, ...laterSteps]) {
  guarded(mapFile, () => check(require('./maps')));
  if (!mistakes.size) continue;
  console.error([...mistakes].join('\n'));
  process.exit(1);
}
const wanted = process.argv[3],
  mapNames = Object.keys(require('./maps'));
if (wanted && !mapNames.includes(wanted)) {
  console.error(unknown('map', wanted, mapNames));
  process.exit(1);
}
