// Every map but the classic ones, as rows. README.md ("Dealt maps") describes the fields.
const maps = require('./maps'),
  { eventRows } = require('./events'),
  { festRows } = require('./fest'),
  { ProgressionsData } = require('../../content/config/TrovaraProgression.json');

// The day modes of every world. The time trial is hard enough by its clock.
const dayModes = {
  time: { mode: 'Time', count: 30, kindCount: 10 },
  pairs: { mode: 'Pairs', pairs: true, hides: true },
  elite: { mode: 'EliteHunt', count: 60, scale: 0.85, hides: true },
};
// The progressions in another light, which is also the name of their post effect and the ending of their modes' ids.
const lights = { night: 'Night', grey: 'BlackAndWhite' };

function mapsOfWorld(world) {
  const whole = { world, areas: maps[world].areas.map(([area]) => area) };
  const rows = Object.entries(dayModes).map(([name, row]) => ({ id: `${world}-${name}`, ...whole, ...row }));
  for (const [form, light] of Object.entries(lights)) {
    const progression = ProgressionsData.find(entry => entry.ProgressionType === light);
    if (!progression.WorldsOnProgression.includes(world)) continue;
    rows.push({ id: `${world}-${form}`, ...whole, mode: 'Classic' + light, count: 60, light, hides: true });
    for (const [name, { mode }] of Object.entries(dayModes))
      if (progression.ModesOnProgression.some(listed => listed.Mode === mode + light))
        rows.push({ id: `${world}-${form}-${name}`, mode: mode + light, world, borrows: `${world}-${name}` });
  }
  return rows;
}

// One map for each of the areas, numbered from 1, with the area's name and picture.
const series = (name, areas, row) =>
  areas.map((area, i) => ({ id: `${name}-${i + 1}`, areas: [area], list: name, card: area, ...row }));

// Worlds that only hold maps in the areas of other worlds.
const holders = {
  special: { Name: 'Challenges', TrackingId: 101 },
  hard: { Name: 'Hard challenges', TrackingId: 102 },
  events: { Name: 'Events', TrackingId: 110 },
  duel: { Name: 'Duel', TrackingId: 120 },
  fest: { Name: 'SkelvarFest', TrackingId: 125 },
};

// A design holds up to twice the items of a run.
const challenge = (mode, run, more) => ({ mode, world: 'special', least: run, count: 2 * run, ...more });
const rows = [
  ...Object.keys(maps)
    .filter(world => !maps[world].standsAlone)
    .flatMap(mapsOfWorld),
  ...eventRows,
  ...festRows,
  ...series(
    'balloons',
    ['camp', 'beach', 'jungle', 'lagoon', 'skihill'],
    challenge('Special_Balloons', 12, { set: 'balloons', hides: true }),
  ),
  ...series(
    'thief',
    ['quay', 'town', 'concourse', 'plaza', 'snowmarket'],
    challenge('Special_Thief', 6, { set: 'thieves', lurks: true }),
  ),
  ...series(
    'cleanup',
    ['park', 'fair', 'freight', 'cove', 'icymill'],
    challenge('Special_Cleanup', 10, { set: 'litter', hides: true }),
  ),
  ...series(
    'hard',
    ['fair', 'town', 'plaza', 'jungle', 'snowmarket'],
    challenge('Hard', 15, { world: 'hard', scale: 0.75, kindCount: 10, hides: true }),
  ),
  ...series('duel', ['fair', 'camp', 'beach', 'town', 'plaza', 'freight', 'lagoon', 'jungle', 'skihill', 'icymill'], {
    mode: 'Pvp',
    world: 'duel',
    least: 12,
    count: 18,
    card: undefined,
  }),
];

// The id of the drawing that an area is part of.
const drawingOf = area => Object.keys(maps).find(id => maps[id].areas.some(([name]) => name === area));

module.exports = { rows, holders, lights, drawingOf };
