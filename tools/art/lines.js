// Finds the lines of what authors have written, so that a mistake can be named there.
const fs = require('fs'),
  path = require('path');

// A name as it stands in a script, quoted or not.
const named = name => new RegExp(`(?<![\\w-])${name.replace(/[^\w-]/g, '\\$&')}(?![\\w-])`);
// The row of a map in maps.js.
const rowOf = map => new RegExp(`^  ['"]?${map}['"]?:`, 'm');

// The line that holds text[at].
const lineAt = (text, at) => text.slice(0, at).split('\n').length;

// The line of a file on which the last of the patterns stands, each searched for behind the one before it, or 0. Comments do
// not count.
function lineOf(file, ...patterns) {
  const text = fs.readFileSync(file, 'utf8').replace(/^[ \t]*\/\/.*$/gm, '');
  let at = 0;
  for (const pattern of patterns) {
    const found = text.slice(at).match(pattern);
    if (!found) return 0;
    at += found.index;
  }
  return lineAt(text, at);
}

// The line of a thing in the file of its area or in a deal.
const lineOfThing = (file, kind, x, y) =>
  lineOf(file, new RegExp(`['"]${kind}['"],\\s*${x},\\s*${y}\\b`)) || lineOf(file, named(`${kind}`));

const placeOf = (file, line) => path.relative('', file) + (line ? `:${line}` : '');

module.exports = { named, rowOf, lineAt, lineOf, lineOfThing, placeOf };
