// Names colours of text that are hard to read on what lies below them, in every theme: node contrast.js. Silence is good news;
// else it ends with status 1.
const { palettes } = require('../../content/interface/theme.json');
const pairs = {
  ink: ['paper', 'cream', 'quiet', 'card', 'cardNow', 'cardDone', 'cardGold'],
  inkSoft: ['paper', 'cream', 'card', 'cardNow', 'cardDone'],
  inkDeep: ['marigold', 'marigoldLight', 'track', 'leafLight'],
  paper: ['ink'],
  white: ['plum', 'lagoonDeep', 'coralDeep', 'leafDeep'],
};

const light = color =>
  [0.2126, 0.7152, 0.0722].reduce((sum, part, i) => {
    const v = parseInt(color.slice(1 + i * 2, 3 + i * 2), 16) / 255;
    return sum + part * (v > 0.04045 ? ((v + 0.055) / 1.055) ** 2.4 : v / 12.92);
  }, 0.05);
for (const id in palettes)
  for (const text in pairs)
    for (const ground of pairs[text]) {
      const [low, high] = [text, ground].map(name => light(palettes[id][name])).sort((a, b) => a - b);
      if (high / low >= 4.5) continue;
      console.log(`${id}: ${text} on ${ground} has a contrast of ${(high / low).toFixed(1)}, not 4.5`);
      process.exitCode = 1;
    }
