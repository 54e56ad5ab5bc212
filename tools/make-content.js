// Makes build/content from drawings, songs and fonts. build/content/made.json records a hash of each step's inputs, so that only
// the steps whose inputs changed run again.
//
// A step makes its outputs beside the old ones, which it replaces once the new ones are complete. A step that has failed or
// was interrupted has no record, so it runs again even if its inputs are as before.
const fs = require('fs'),
  path = require('path');
const { createHash } = require('crypto'),
  { spawnSync } = require('child_process'),
  writeWhole = require('./write-whole');

const packer = process.argv[2],
  content = 'build/content',
  drawings = 'build/pictures',
  memory = `${content}/made.json`;

const sourcesIn = folder => filesIn(folder).filter(file => !/\.md$|_test\./.test(file));
const filesIn = folder =>
  fs
    .readdirSync(folder, { withFileTypes: true })
    .filter(entry => entry.name !== 'node_modules')
    .flatMap(entry => (entry.isDirectory() ? filesIn(`${folder}/${entry.name}`) : `${folder}/${entry.name}`))
    .sort();
function hashOf(files) {
  const hash = createHash('sha256');
  for (const file of files) hash.update(`${file}\0`).update(fs.readFileSync(file)).update('\0');
  return hash.digest('hex');
}

// The lock that tools/make-content holds. A program that goes on after this script was killed keeps it until it ends.
const LOCK = 3;
function run(words, program, ...rest) {
  process.stdout.write(`${words} ... `);
  const { error, status, signal } = spawnSync(program, rest, { stdio: ['ignore', 'inherit', 'inherit', LOCK] });
  if (error || status !== 0) {
    const why = error ? `: ${error.message}` : signal ? `: it was ended by ${signal}` : '. Why stands above';
    console.error(`\n${words} failed${why}.`);
    process.exit(1);
  }
}

fs.mkdirSync(content, { recursive: true });
const made = fs.existsSync(memory) ? JSON.parse(fs.readFileSync(memory)) : {};
function remember(name, from) {
  if (made[name] === from) return;
  made[name] = from;
  writeWhole(memory, JSON.stringify(made, null, 1));
}
// `make` writes the outputs, which are paths in build/content, into the folder that it is given.
function step(name, from, outputs, make) {
  if (made[name] === from && outputs.every(file => fs.existsSync(`${content}/${file}`))) return;
  remember(name, undefined);
  const beside = `build/making/${name}`;
  fs.rmSync(beside, { recursive: true, force: true });
  fs.mkdirSync(beside, { recursive: true });
  make(beside);
  for (const file of outputs.filter(file => fs.existsSync(`${beside}/${file}`))) {
    fs.mkdirSync(path.dirname(`${content}/${file}`), { recursive: true });
    fs.rmSync(`${content}/${file}`, { recursive: true, force: true });
    fs.renameSync(`${beside}/${file}`, `${content}/${file}`);
  }
  fs.rmSync(beside, { recursive: true });
  remember(name, from);
}

function fetchPackages() {
  if (spawnSync('tools/fetch-packages', { stdio: 'inherit' }).status !== 0) process.exit(1);
}

// The game's own font, and those for the letters which it lacks.
const otherFonts = [
  ...['NotoSans', 'NotoSansArabic', 'NotoSansHebrew', 'NotoSansThai'].map(
    name => `/usr/share/fonts/truetype/noto/${name}-Bold.ttf`,
  ),
  '/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc',
];
step('fonts', hashOf(['tools/art/package-lock.json', ...otherFonts]), ['fonts'], beside => {
  fetchPackages();
  fs.mkdirSync(`${beside}/fonts`);
  for (const name of ['600SemiBold', '700Bold', '800ExtraBold'])
    fs.copyFileSync(
      `tools/art/node_modules/@expo-google-fonts/baloo-2/${name}/Baloo2_${name}.ttf`,
      `${beside}/fonts/Baloo2-${parseInt(name)}.ttf`,
    );
  for (const file of otherFonts) fs.copyFileSync(file, `${beside}/fonts/${path.basename(file)}`);
});

// The rows of the maps can be read from here on: a mistake in them has ended the run.
const records = [
    'interface/theme.json',
    'config/Trovara.json',
    'config/TrovaraProgression.json',
    'post-effects/PostEffects.json',
  ],
  written = [...records.map(file => `content/${file}`), ...filesIn('content/modes'), ...filesIn('tools/art/deals')];
step('mistakes', hashOf([...written, ...sourcesIn('tools/art')]), [], () => {
  fetchPackages();
  run('Looking for mistakes', packer, '--check', ...written);
  run('Looking for mistakes in the maps', process.execPath, 'tools/art/mistakes.js');
});

const maps = require('./art/maps.js'),
  illustrations = require('./art/illustrations.js'),
  worlds = Object.keys(maps);
const sets = [
  { name: 'interface', draw: folder => ['interface.js', folder] },
  { name: 'interface-Dark', draw: folder => ['interface.js', folder, 'Dark'] },
  ...worlds.map(name => ({ name, draw: folder => ['export.js', name, folder], isWorld: true })),
  { name: 'jumble', draw: folder => ['jumble.js', folder], isWorld: true },
];

// Adds a script to the set of files, with all files that it requires by a fixed relative path.
function addWithImports(file, files) {
  if (files.has(file)) return files;
  files.add(file);
  for (const [, imported] of fs.readFileSync(file, 'utf8').matchAll(/require\('(\.[^']*)'\)/g))
    addWithImports(path.relative('', require.resolve(path.resolve(path.dirname(file), imported))), files);
  return files;
}

// The hash of what a set is drawn from: its script, the rows and areas of the maps that it shows, and the illustrations of our
// own that these name. A set that shows all maps has all illustrations.
function sourcesOfSet(script, shownWorlds) {
  const areas = shownWorlds.flatMap(world => maps[world].areas.map(([area]) => `tools/art/areas/${area}.js`));
  const files = new Set(['tools/art/package-lock.json']);
  for (const file of [`tools/art/${script}`, ...areas]) addWithImports(file, files);
  files.delete('tools/art/maps.js');
  const rows = JSON.stringify(shownWorlds.map(world => maps[world])),
    scripts = [rows, ...[...files].map(file => fs.readFileSync(file, 'utf8'))].join();
  for (const name of illustrations.names)
    if (shownWorlds.length === worlds.length || scripts.includes(name))
      files.add(path.relative('', illustrations.fileOf(name)));
  return hashOf([...files].sort()) + createHash('sha256').update(rows).digest('hex');
}

const packing = hashOf([...sourcesIn('tools/pack'), 'src/engine/draw/atlas_format.h']);
for (const { name, draw, isWorld } of sets) {
  const folder = `${drawings}/${name}`,
    atlas = [`atlas/${name}.json`, `atlas/${name}.pages`],
    map = isWorld ? [`worlds/${name}/map.json`] : [];
  const [script, ...words] = draw(folder),
    sources = sourcesOfSet(script, isWorld ? worlds.filter(world => world === name) : worlds);
  step(name, sources + packing, [...atlas, ...map], beside => {
    fetchPackages();
    run(`Drawing ${name}`, process.execPath, `tools/art/${script}`, ...words);
    for (const file of map) {
      fs.mkdirSync(path.dirname(`${beside}/${file}`), { recursive: true });
      fs.copyFileSync(`${folder}/map.json`, `${beside}/${file}`);
    }
    const pictures = filesIn(folder).filter(file => file.endsWith('.png') || file.endsWith('/pictures.json'));
    step(`${name} packed`, hashOf(pictures) + packing, atlas, beside =>
      run(`Packing ${name}`, packer, folder, `${beside}/atlas/${name}`),
    );
  });
}
// A world that has been taken away leaves nothing behind.
for (const packed of Object.keys(made).filter(name => name.endsWith(' packed'))) {
  const name = packed.replace(' packed', '');
  if (sets.some(set => set.name === name)) continue;
  for (const file of [`atlas/${name}.json`, `atlas/${name}.pages`, `worlds/${name}`])
    fs.rmSync(`${content}/${file}`, { recursive: true, force: true });
  fs.rmSync(`${drawings}/${name}`, { recursive: true, force: true });
  remember(name, undefined);
  remember(packed, undefined);
}

step('icon', made['interface packed'], ['icon.png'], beside =>
  fs.copyFileSync(`${drawings}/interface/magnifier.png`, `${beside}/icon.png`),
);

const mapFiles = [...worlds, 'jumble'].map(name => `${content}/worlds/${name}/map.json`),
  recordSources = [
    hashOf([...mapFiles, ...filesIn('content/modes'), 'tools/packages.js']),
    sourcesOfSet('../records.js', worlds),
    ...worlds.map(name => made[`${name} packed`]),
  ].join(''),
  dealt = () => hashOf(filesIn('tools/art/deals'));
step('records', recordSources + dealt(), ['records', 'things', 'scenery'], beside => {
  fetchPackages();
  run('Writing what the game reads of the maps', process.execPath, 'tools/records.js', content, beside, ...worlds);
  run('Listing what can be downloaded', process.execPath, 'tools/packages.js', content, beside, ...worlds);
});
remember('records', recordSources + dealt()); // the step may have dealt new maps

// These are made one by one, and each replaces its old form once it is complete.
step('sounds', hashOf(sourcesIn('tools/sound')), ['sounds'], () =>
  run('Making the sounds', process.execPath, 'tools/sound/make.js', `${content}/sounds`),
);
