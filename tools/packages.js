// Lists what the maps of a world need beside the game itself, so that it can also come from the content host, which is
// a copy of build/content. node tools/packages.js <content> <folder> <world>... reads the atlases in <content> and what
// records.js has written into <folder>, and adds records/packages/<world>.json there;
// src/app/downloads/prewarm_download_group.h tells what its fields mean.
const fs = require('fs');
const { createHash } = require('crypto');
const [content, folder, ...worlds] = process.argv.slice(2);

const hash = data => createHash('sha256').update(data).digest('hex');

fs.mkdirSync(`${folder}/records/packages`, { recursive: true });
for (const world of worlds) {
  const scenery = fs.readdirSync(`${folder}/scenery/${world}`).sort();
  const files = [
    ...scenery.map(file => [folder, `scenery/${world}/${file}`]),
    [content, `atlas/${world}.json`],
    [content, `atlas/${world}.pages`],
  ].map(([root, path]) => {
    const data = fs.readFileSync(`${root}/${path}`);
    return { Path: path, Size: data.length, Sha256: hash(data) };
  });
  const version = hash(files.map(file => file.Sha256).join()).slice(0, 16);
  const lines = files.map(file => `  ${JSON.stringify(file)}`).join(',\n');
  fs.writeFileSync(
    `${folder}/records/packages/${world}.json`,
    `{"${world}": {"Label": "${world}", "Version": "${version}", "Files": [\n${lines}\n]}}\n`,
  );
}
