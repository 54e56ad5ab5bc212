// Makes build/content from drawings, songs and fonts. build/content/made.json records a hash of each step's inputs, so that only
// the steps whose inputs changed run again.
const fs = require('fs'),
  path = require('path');
const { createHash } = require('crypto'),
  { spawnSync } = require('child_process'),
  writeWhole = require('./write-whole');

const packer = process.argv[2],
  content = 'build/content',
  drawings = 'build/pictures',
  memory = `${content}/made.json`;
const maps = require('./art/maps.js'),
  worlds = Object.keys(maps);
const sets = [
  { name: 'interface', draw: folder => ['interface.js', folder] },
  { name: 'interface-Dark', draw: folder => ['interface.js', folder, 'Dark'] },
  ...worlds.map(name => ({ name, draw: folder => ['export.js', name, folder], isWorld: true })),
  { name: 'jumble', draw: folder => ['jumble.js', folder], isWorld: true },
];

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

function run(words, program, ...rest) {
  process.stdout.write(`${words} ... `);
  const { error, status } = spawnSync(program, rest, { stdio: ['ignore', 'inherit', 'inherit'] });
  if (error || status) {
    console.error(`\n${words} failed${error ? `: ${error.message}` : '. Why stands above'}.`);
    process.exit(1);
  }
}

fs.mkdirSync(content, { recursive: true });
const made = fs.existsSync(memory) ? JSON.parse(fs.readFileSync(memory)) : {};
// The record is saved after each step, so that an interrupted run continues where it stopped.
function step(name, from, outputs, make) {
  if (made[name] === from && outputs.every(file => fs.existsSync(file))) return;
  make();
  made[name] = from;
  writeWhole(memory, JSON.stringify(made, null, 1));
}

function fetchPackages() {
  const lock = hashOf(['tools/art/package-lock.json']),
    fetched = 'tools/art/node_modules/.fetched';
  if (fs.existsSync(fetched) && fs.readFileSync(fetched, 'utf8') === lock) return;
  run('Fetching what the pictures are drawn with', 'npm', 'ci', '--prefix=tools/art', '--no-audit', '--no-fund');
  fs.writeFileSync(fetched, lock);
}

// The game's own font, and those for the letters which it lacks.
const otherFonts = [
  ...['NotoSans', 'NotoSansArabic', 'NotoSansHebrew', 'NotoSansThai'].map(
    name => `/usr/share/fonts/truetype/noto/${name}-Bold.ttf`,
  ),
  '/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc',
];
step('fonts', hashOf(['tools/art/package-lock.json', ...otherFonts]), [`${content}/fonts`], () => {
  fetchPackages();
  fs.mkdirSync(`${content}/fonts`, { recursive: true });
  for (const name of ['600SemiBold', '700Bold', '800ExtraBold'])
    fs.copyFileSync(
      `tools/art/node_modules/@expo-google-fonts/baloo-2/${name}/Baloo2_${name}.ttf`,
      `${content}/fonts/Baloo2-${parseInt(name)}.ttf`,
    );
  for (const file of otherFonts) fs.copyFileSync(file, `${content}/fonts/${path.basename(file)}`);
});

// Adds a script to the set of files, with all files that it requires by a fixed relative path.
function addWithImports(file, files) {
  if (files.has(file)) return files;
  files.add(file);
  for (const [, imported] of fs.readFileSync(file, 'utf8').matchAll(/require\('(\.[^']*)'\)/g))
    addWithImports(path.relative('', require.resolve(path.resolve(path.dirname(file), imported))), files);
  return files;
}

// The hash of what a set is drawn from: its script, and the rows and areas of the maps that it shows.
function sourcesOfSet(script, shownWorlds) {
  const areas = shownWorlds.flatMap(world => maps[world].areas.map(([area]) => `tools/art/areas/${area}.js`));
  const files = new Set(['tools/art/package-lock.json']);
  for (const file of [`tools/art/${script}`, ...areas]) addWithImports(file, files);
  files.delete('tools/art/maps.js');
  const rows = JSON.stringify(shownWorlds.map(world => maps[world]));
  return hashOf([...files].sort()) + createHash('sha256').update(rows).digest('hex');
}

const packing = hashOf([...sourcesIn('tools/pack'), 'src/engine/draw/atlas_format.h']);
for (const { name, draw, isWorld } of sets) {
  const folder = `${drawings}/${name}`,
    atlas = `${content}/atlas/${name}`,
    outputs = [`${atlas}.json`, `${atlas}.pages`];
  const [script, ...words] = draw(folder);
  step(name, sourcesOfSet(script, isWorld ? worlds.filter(world => world === name) : worlds) + packing, outputs, () => {
    fetchPackages();
    run(`Drawing ${name}`, process.execPath, `tools/art/${script}`, ...words);
    if (isWorld) {
      fs.mkdirSync(`${content}/worlds/${name}`, { recursive: true });
      fs.copyFileSync(`${folder}/map.json`, `${content}/worlds/${name}/map.json`);
    }
    const pictures = filesIn(folder).filter(file => file.endsWith('.png') || file.endsWith('/pictures.json'));
    step(`${name} packed`, hashOf(pictures) + packing, outputs, () => run(`Packing ${name}`, packer, folder, atlas));
  });
}

const icon = `${drawings}/interface/magnifier.png`;
step('icon', made['interface packed'], [`${content}/icon.png`], () => fs.copyFileSync(icon, `${content}/icon.png`));

const mapFiles = [...worlds, 'jumble'].map(name => `${content}/worlds/${name}/map.json`);
const recordSources = [...mapFiles, ...filesIn('tools/art/deals'), ...filesIn('content/modes')];
step('records', hashOf(recordSources) + sourcesOfSet('../records.js', worlds), [`${content}/records`], () => {
  fetchPackages();
  run('Writing what the game reads of the maps', process.execPath, 'tools/records.js', content, ...worlds);
});
step(
  'packages',
  hashOf(['tools/packages.js']) + made.records + worlds.map(name => made[`${name} packed`]).join(''),
  [`${content}/records/packages`],
  () => run('Listing what can be downloaded', process.execPath, 'tools/packages.js', content, ...worlds),
);

step('sounds', hashOf(sourcesIn('tools/sound')), [`${content}/sounds`], () =>
  run('Making the sounds', process.execPath, 'tools/sound/make.js', `${content}/sounds`),
);
