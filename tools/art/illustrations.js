// Drawings of our own: illustrations/<name>.svg. They are used by their names, like those of the open set.
const fs = require('fs'),
  path = require('path');
const folder = path.join(__dirname, 'illustrations');

const fileOf = name => path.join(folder, `${name}.svg`),
  names = fs
    .readdirSync(folder)
    .filter(file => file.endsWith('.svg'))
    .map(file => path.parse(file).name);

// The drawing in a square of 128, standing on its lower edge. As a picture in the picture it keeps its own styles and ids.
const drawingOf = name =>
  names.includes(name) &&
  `<image width="128" height="128" preserveAspectRatio="xMidYMax" href="data:image/svg+xml;base64,${fs.readFileSync(fileOf(name), 'base64')}"/>`;

module.exports = { names, fileOf, drawingOf };
