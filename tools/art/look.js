// A spot of a map as players see it from afar, at the start and near by: node look.js <map> <area> [x y]
const { svg, box } = require('./art'),
  { WIDE, HIGH, load, view } = require('./map'),
  { folder, save } = require('./save');
const [map, area, x = WIDE / 2, y = HIGH / 2] = process.argv.slice(2);

const areas = load(map).areas.map(({ id }) => id);
if (!areas.includes(area)) {
  console.error(`'${map}' has no area '${area}'; there are ${areas.join(', ')}`);
  process.exit(1);
}

const zoomed = zoom => () => {
  const left = Math.min(Math.max(x - WIDE / 2 / zoom, 0), WIDE - WIDE / zoom),
    top = y - HIGH / 2 / zoom;
  const seen = view(map, area, { top, bottom: top + HIGH / zoom, left, right: left + WIDE / zoom });
  return svg(
    WIDE,
    HIGH,
    `<g transform="scale(${zoom}) translate(${-left} ${-top})">${seen}</g>` +
      box(0, 0, WIDE, HIGH, 0, 'url(#daylight)'),
  );
};
save(folder, Object.fromEntries([1, 1.7, 4].map(zoom => [`${map}-${area}-${zoom}`, zoomed(zoom)])));
