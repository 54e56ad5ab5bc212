// Pictures of the premium maps' section and offers.
const { item, at, box } = require('./art'),
  { view } = require('./map');

module.exports = ({ picture, scene }) => {
  picture('premium-section', item('crown', 0, 46, 92, { flat: true }), 96);
  // The feast before the great hall.
  const [x, y, wide] = require('./areas/village').card,
    village = view('vikings', 'village', { found: 'all', top: y, bottom: y + 560 });
  scene(
    'premium-vikings',
    at(0, 0, at(-x, -y, village), 820 / wide) + box(0, 0, 820, 520, 0, 'url(#daylight)'),
    820,
    520,
  );
};
