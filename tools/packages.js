// Lists what the maps of a world need beside the game itself, so that it can also come from the content host, which is
// a copy of this folder. node tools/packages.js <content> <world>... writes <content>/records/packages/<world>.json;
// src/app/downloads/prewarm_download_group.h tells what its fields mean.
const fs = require('fs');
const { createHash } = require('crypto');
const [content, ...worlds] = process.argv.slice(2);

const hash = data => createHash('sha256').update(data).digest('hex');

fs.mkdirSync(`${content}/records/packages`, { recursive: true });
for (const world of worlds) {
  const paths = [
    ...fs
      .readdirSync(`${content}/scenery/${world}`)
      .sort()
      .map(file => `scenery/${world}/${file}`),
    `atlas/${world}.json`,
    `atlas/${world}.pages`,
  ];
  const files = paths.map(path => {
    const data = fs.readFileSync(`${content}/${path}`);
    return { Path: path, Size: data.length, Sha256: hash(data) };
  });
  const version = hash(files.map(file => file.Sha256).join()).slice(0, 16);
  const lines = files.map(file => `  ${JSON.stringify(file)}`).join(',\n');
  fs.writeFileSync(
    `${content}/records/packages/${world}.json`,
    `{"${world}": {"Label": "${world}", "Version": "${version}", "Files": [\n${lines}\n]}}\n`,
  );
}
