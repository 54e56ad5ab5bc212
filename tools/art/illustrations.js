// Drawings of our own: illustrations/<name>.svg. They are used by their names, like those of the open set.
const fs = require('fs'),
  path = require('path');
const folder = path.join(__dirname, 'illustrations');

const fileOf = name => path.join(folder, `${name}.svg`),
  names = fs
    .readdirSync(folder)
    .filter(file => file.endsWith('.svg'))
    .map(file => path.parse(file).name);

// What is painted on a page, as a viewBox; undefined if that is nothing. Drawing programs save the whole page.
function painted(text) {
  const { Resvg } = require('@resvg/resvg-js'),
    page = new Resvg(text),
    box = page.innerBBox();
  if (!box) return undefined;
  page.cropByBBox(box);
  const isSeen = page.render().pixels.some((value, i) => i % 4 === 3 && value);
  return isSeen ? [box.x, box.y, box.width, box.height].join(' ') : undefined;
}
function cropped(text) {
  const frame = /\s(viewBox|width|height)\s*=\s*("[^"]*"|'[^']*')/g,
    root = tag => `<svg viewBox="${painted(text)}"${tag.slice('<svg'.length).replace(frame, '')}`;
  return text.replace(/<svg\b[^>]*>/, root);
}

// The drawing in a square of 128, standing on its lower edge. As a picture in the picture it keeps its own styles and ids.
const drawingOf = name =>
  names.includes(name) &&
  `<image width="128" height="128" preserveAspectRatio="xMidYMax" href="data:image/svg+xml;base64,${Buffer.from(cropped(fs.readFileSync(fileOf(name), 'utf8'))).toString('base64')}"/>`;

module.exports = { names, fileOf, painted, drawingOf };
