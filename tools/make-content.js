// Makes build/content from drawings, songs and fonts. build/content/made.json remembers from what, by its content.
const fs = require('fs'), path = require('path');
const { createHash } = require('crypto'), { spawnSync } = require('child_process');

const packer = process.argv[2], content = 'build/content', drawings = 'build/pictures', memory = `${content}/made.json`;
const worlds = Object.keys(require('./art/maps.js'));
const sets = [
  { name: 'interface', draw: folder => ['interface.js', folder] },
  { name: 'interface-Dark', draw: folder => ['interface.js', folder, 'Dark'] },
  ...worlds.map(name => ({ name, draw: folder => ['export.js', name, folder], isWorld: true })),
];

const sourcesIn = folder => filesIn(folder).filter(file => !/\.md$|_test\./.test(file));
const filesIn = folder => fs.readdirSync(folder, { withFileTypes: true }).filter(entry => entry.name !== 'node_modules')
  .flatMap(entry => entry.isDirectory() ? filesIn(`${folder}/${entry.name}`) : `${folder}/${entry.name}`).sort();
function print(files) {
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
// Remembered step by step, so that a run that was stopped goes on where it was.
function step(name, from, outputs, make) {
  if (made[name] === from && outputs.every(file => fs.existsSync(file))) return;
  make();
  made[name] = from;
  fs.writeFileSync(`${memory}.new`, JSON.stringify(made, null, 1));
  fs.renameSync(`${memory}.new`, memory);
}

function fetchPackages() {
  const lock = print(['tools/art/package-lock.json']), fetched = 'tools/art/node_modules/.fetched';
  if (fs.existsSync(fetched) && fs.readFileSync(fetched, 'utf8') === lock) return;
  run('Fetching what the pictures are drawn with', 'npm', 'ci', '--prefix=tools/art', '--no-audit', '--no-fund');
  fs.writeFileSync(fetched, lock);
}

// The game's own font, and those for the letters which it lacks.
const otherFonts = [
  ...['NotoSans', 'NotoSansArabic', 'NotoSansHebrew', 'NotoSansThai'].map(name => `/usr/share/fonts/truetype/noto/${name}-Bold.ttf`),
  '/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc',
];
step('fonts', print(['tools/art/package-lock.json', ...otherFonts]), [`${content}/fonts`], () => {
  fetchPackages();
  fs.mkdirSync(`${content}/fonts`, { recursive: true });
  for (const name of ['600SemiBold', '700Bold', '800ExtraBold'])
    fs.copyFileSync(`tools/art/node_modules/@expo-google-fonts/baloo-2/${name}/Baloo2_${name}.ttf`, `${content}/fonts/Baloo2-${parseInt(name)}.ttf`);
  for (const file of otherFonts) fs.copyFileSync(file, `${content}/fonts/${path.basename(file)}`);
});

const art = print([...sourcesIn('tools/art'), 'content/interface/theme.json']), packing = print([...sourcesIn('tools/pack'), 'src/engine/draw/atlas_format.h']);
for (const { name, draw, isWorld } of sets) {
  const folder = `${drawings}/${name}`, atlas = `${content}/atlas/${name}`, outputs = [`${atlas}.json`, `${atlas}.pages`];
  step(name, art + packing, outputs, () => {
    fetchPackages();
    const [script, ...words] = draw(folder);
    run(`Drawing ${name}`, process.execPath, `tools/art/${script}`, ...words);
    if (isWorld) {
      fs.mkdirSync(`${content}/worlds/${name}`, { recursive: true });
      fs.copyFileSync(`${folder}/map.json`, `${content}/worlds/${name}/map.json`);
    }
    const pictures = filesIn(folder).filter(file => file.endsWith('.png') || file.endsWith('/pictures.json'));
    step(`${name} packed`, print(pictures) + packing, outputs, () => run(`Packing ${name}`, packer, folder, atlas));
  });
}

const maps = worlds.map(name => `${content}/worlds/${name}/map.json`);
step('records', print([...maps, 'tools/records.js']), [`${content}/records`], () => run('Writing what the game reads of the maps', process.execPath, 'tools/records.js', content, ...worlds));
step('packages', print(['tools/packages.js']) + made.records + worlds.map(name => made[`${name} packed`]).join(''), [`${content}/records/packages`],
  () => run('Listing what can be downloaded', process.execPath, 'tools/packages.js', content, ...worlds));

step('sounds', print(sourcesIn('tools/sound')), [`${content}/sounds`], () => run('Making the sounds', process.execPath, 'tools/sound/make.js', `${content}/sounds`));
