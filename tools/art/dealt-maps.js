// Every map but the classic ones, as rows. README.md ("Dealt maps") describes the fields.
const maps = require('./maps'),
  { eventRows } = require('./events'),
  { festRows } = require('./fest'),
  { ProgressionsData } = require('../../content/config/TrovaraProgression.json');

// The other modes by day of a world whose row names them. The time trial is hard enough by its clock.
const dayModes = {
  time: { mode: 'Time', kindCount: 10 },
  pairs: { mode: 'Pairs', pairs: true, hides: true },
  elite: { mode: 'EliteHunt', scale: 0.85, hides: true, covered: 0.35, newPlaces: true },
};
// The progressions in another light, which is also the name of their post effect and the ending of their modes' ids.
const lights = { night: 'Night', grey: 'BlackAndWhite' };

function mapsOfWorld(world) {
  const { areas, items = {} } = maps[world],
    whole = { world, areas: areas.map(([area]) => area) },
    played = Object.entries(dayModes).filter(([name]) => items[name]);
  const rows = played.map(([name, row]) => ({ id: `${world}-${name}`, ...whole, ...row, count: items[name] }));
  for (const [form, light] of Object.entries(lights)) {
    if (!items[form]) continue;
    rows.push({
      id: `${world}-${form}`,
      ...whole,
      mode: 'Classic' + light,
      count: items[form],
      light,
      hides: true,
      newPlaces: true,
    });
    const { ModesOnProgression } = ProgressionsData.find(entry => entry.ProgressionType === light);
    for (const [name, { mode }] of played)
      if (ModesOnProgression.some(listed => listed.Mode === mode + light))
        rows.push({ id: `${world}-${form}-${name}`, mode: mode + light, world, light, borrows: `${world}-${name}` });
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

// The post effects under which a row's deal is played, there or where it is borrowed; undefined is daylight.
const lightsOf = row => [
  ...new Set([row, ...rows.filter(({ borrows }) => borrows === row.id)].map(({ light }) => light)),
];

// The id of the drawing that an area is part of.
const drawingOf = area => Object.keys(maps).find(id => maps[id].areas.some(([name]) => name === area));

module.exports = { rows, holders, lights, lightsOf, drawingOf };
