// The things of the daily sets, the runaways with their poster, and the album. They are pictures of the interface, so
// that they show on every world and at home. No map may show a set's thing or a runaway, not even as scenery.
const { C, light, dark, circle, box, shape, line, at, item } = require('./art');

const setThings = [
  'fortune-cookie',
  'alien-monster',
  'kiwi-fruit',
  'pinata',
  'military-medal',
  'alembic',
  'floppy-disk',
];
const runaways = ['raccoon', 'hamster', 'koala', 'turkey', 'skunk', 'camel', 'badger', 'rhinoceros', 'moose'];
// The first kind is the emblem of the badge.
const album = {
  toys: [C.marigold, 'teddy-bear nesting-dolls robot yo-yo racing-car puzzle-piece'],
  sea: [C.lagoon, 'octopus spiral-shell pirate-flag treasure-chest blowfish trident-emblem'],
  gala: [C.plum, 'womans-hat folding-hand-fan gem-stone top-hat high-heeled-shoe stopwatch'],
  band: [C.coral, 'saxophone performing-arts bellhop-bell trumpet harp banjo'],
  picnic: [C.leaf, 'banana lollipop sunglasses pretzel watermelon honey-pot'],
};

const centred = (kind, size) => item(kind, 0, size / 2, size, { flat: true });
// A thing on a map lands on any free spot, so a dark rim keeps it visible on ground of its own colour.
const rimmed = kind =>
  `<filter id="rim"><feMorphology in="SourceAlpha" operator="dilate" radius="3" result="wide"/><feFlood flood-color="${C.ink}" flood-opacity=".6"/>` +
  `<feComposite in2="wide" operator="in"/><feComposite in="SourceGraphic"/></filter><g filter="url(#rim)">${centred(kind, 120)}</g>`;
const both = drawing => drawing + at(0, 0, drawing, 1, true);

// A rosette with two ribbons, 200 units high.
function badge(color, emblem) {
  const pleats = fill =>
    [...Array(16)]
      .map((_, i) => circle(64 * Math.cos((i * Math.PI) / 8), 64 * Math.sin((i * Math.PI) / 8), 15, fill))
      .join('');
  return (
    both(shape('M-46 20L-66 88-42 82-28 99-2 36Z', dark(color, 0.3))) +
    at(0, -14, pleats(dark(color))) +
    at(
      0,
      -19,
      pleats(color) +
        circle(0, 0, 66, color) +
        circle(0, 0, 58, light(color, 0.55)) +
        circle(0, 0, 52, '#FFF9EC') +
        centred(emblem, 76),
    )
  );
}

// A nailed sheet with torn edges, 520 x 640 units.
const sheet =
  'M-250-306L-90-312-74-298-60-312 252-304 256-90 240-74 256-60 250 270 216 304-120 308-138 292-150 308-254 302-250 110-236 96-252 80Z';
const poster =
  at(3, 10, shape(sheet, '#B98B52')) +
  shape(sheet, '#F6DFAE') +
  shape('M250 270L216 304 214 266Z', '#DDBB7E') +
  box(-190, -186, 380, 340, 26, '#FFF4D8', 'stroke="#B98B52" stroke-width="6"') +
  both(circle(-218, -270, 12, '#8C5A3B') + circle(-220, -273, 5, '#E0AF7C'));

const book =
  box(-46, -46, 96, 104, 12, C.coralDeep) +
  box(-38, 38, 84, 13, 5, '#FFF4D8') +
  box(-46, -56, 96, 96, 12, C.coral) +
  line('M-30-53V37', C.coralDeep, 4, 'opacity=".5"') +
  shape('M18 42H34V63L26 56 18 63Z', C.marigold) +
  at(10, -8, circle(0, 0, 29, C.coralLight) + centred('star', 44));

module.exports = ({ picture }) => {
  for (const kind of setThings) picture('set-' + kind, rimmed(kind), 128);

  for (const kind of runaways) {
    picture('runaway-' + kind, rimmed(kind), 128);
    picture('portrait-' + kind, centred(kind, 280), 300);
  }
  picture('wanted-poster', poster, 520, 640);
  picture('wanted-poster-small', at(0, 0, poster, 0.16), 84, 104);

  picture('album', book, 128);
  for (const [set, [color, list]] of Object.entries(album)) {
    const kinds = list.split(' ');
    for (const kind of kinds) picture('album-' + kind, centred(kind, 120), 128);
    picture('album-badge-' + set, badge(color, kinds[0]), 200);
  }
};
