// SkelvarFest: the themes with their items and costumed hosts, and the maps of the races.
const { C, item, light, dark, circle, oval, box, shape, line, at } = require('./art'),
  { person } = require('./props/park');

const WHITE = '#FFFFFF',
  NIGHT = '#352A4A',
  KHAKI = '#D2B074',
  SIZE = 32;

// Any item of a theme may lie on any place of any race, so each has a thin contour that shows on every ground.
const contoured = drawing =>
  `<filter id="contour" x="-20%" y="-20%" width="140%" height="140%"><feMorphology in="SourceAlpha" operator="dilate" radius="0.9" result="wide"/><feFlood flood-color="${NIGHT}"/><feComposite in2="wide" operator="in"/><feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter><g filter="url(#contour)">${drawing}</g>`;
const thing = (name, x, y, size) => item(name, x, y, size, { flat: true });
const host = (seed, top, hold, dress = false) => person({ seed, top, hold, dress, arm: 'out' });

// Each host is about 86 units tall with the hat. The items are illustrations, with their names.
const themes = {
  magic: {
    host:
      shape('M-8-39L-19-6Q0-1 19-6L8-39Z', '#43307A') +
      host(5, '#6C4FC0', 'crystal-ball', true) +
      shape('M-9-47Q-10-31 0-26Q10-31 9-47Q5-42 0-42.500Q-5-42-9-47Z', '#F4EEF8') +
      oval(0, -59, 19, 4.5, '#43307A') +
      shape('M-11-60Q-5-74 0-83Q6-88 13-81Q7-81 6-76L11-60Q0-56-11-60Z', '#6C4FC0') +
      line('M-10-61.500Q0-58 10-61.500', C.marigold, 3) +
      thing('star', 0, -66, 8),
    items: {
      'magic-wand': 'Magic wand',
      'crystal-ball': 'Crystal ball',
      owl: 'Owl',
      alembic: 'Potion',
      scroll: 'Spell scroll',
      mushroom: 'Toadstool',
      'nazar-amulet': 'Amulet',
      'hourglass-done': 'Hourglass',
    },
  },
  space: {
    host:
      box(-14, -42, 28, 22, 5, '#9A9CB0') +
      circle(0, -52, 17, '#BFE6F7') +
      host(8, WHITE, 'rocket') +
      box(-5.5, -32, 11, 8, 2, '#4C8FD0') +
      circle(-2.2, -28, 1.4, C.coral) +
      circle(2.2, -28, 1.4, C.marigold) +
      circle(0, -52, 17, 'none', `stroke="${WHITE}" stroke-width="3.600"`) +
      line('M-12-57Q-10-63-4-65', WHITE, 1.8) +
      box(-10, -38.5, 20, 4.5, 2.2, C.coral) +
      line('M10-67L14-77', WHITE, 1.6) +
      circle(14.5, -78, 2.6, C.coral),
    items: {
      rocket: 'Rocket',
      'flying-saucer': 'Flying saucer',
      'ringed-planet': 'Planet',
      satellite: 'Satellite',
      telescope: 'Telescope',
      'alien-monster': 'Pixel monster',
      comet: 'Comet',
      'globe-showing-americas': 'Earth',
    },
  },
  pirates: {
    host:
      host(3, WHITE, 'money-bag') +
      shape('M-8-38L-3-39L-4-14L-10-13Z', '#C8443A') +
      shape('M8-38L3-39L4-14L10-13Z', '#A5332F') +
      box(-9.5, -21, 19, 4, 1, NIGHT) +
      box(-2.2, -21.5, 4.4, 5, 1, C.marigold) +
      line('M-10-56L11-48', NIGHT, 1.1) +
      circle(4.2, -50, 3.2, NIGHT) +
      shape('M-22-58Q-15-62-12-70Q0-80 12-70Q15-62 22-58Q10-54 0-58Q-10-54-22-58Z', NIGHT) +
      line('M-21-58Q-10-54.500 0-58.500Q10-54.500 21-58', C.marigold, 1.5) +
      thing('skull-and-crossbones', 0, -62, 10) +
      thing('parrot', 19, -33, 18),
    items: {
      'pirate-flag': 'Pirate flag',
      'gem-stone': 'Diamond',
      crown: 'Crown',
      compass: 'Compass',
      bomb: 'Cannonball',
      'money-bag': 'Bag of gold',
      octopus: 'Octopus',
      'old-key': 'Old key',
    },
  },
  safari: {
    host:
      box(5, -41, 13, 21, 4, '#7C8F4A') +
      host(14, KHAKI, 'camera') +
      line('M-6-38L8-17', '#7A5236', 2.4) +
      shape('M-6-40H6L0-32Z', C.coral) +
      oval(0, -58, 19, 4.6, dark(KHAKI, 0.15)) +
      shape('M-12-59Q-12-73 0-73T12-59Q0-55-12-59Z', light(KHAKI, 0.35)) +
      line('M-11.500-60.500Q0-57 11.500-60.500', '#7A5236', 2.6) +
      circle(0, -73.5, 2, KHAKI),
    items: {
      zebra: 'Zebra',
      giraffe: 'Giraffe',
      rhinoceros: 'Rhino',
      camel: 'Camel',
      kangaroo: 'Kangaroo',
      panda: 'Panda',
      bison: 'Bison',
      koala: 'Koala',
    },
  },
  kitchen: {
    host:
      host(11, WHITE, 'shallow-pan-of-food') +
      shape('M-8.500-25H8.500L10-10Q0-7-10-10Z', C.lagoon) +
      box(-4, -20, 8, 6, 1.5, C.lagoonLight) +
      shape('M-7-40H7L0-33Z', C.coral) +
      circle(-9, -72, 7.5, '#EDE6F0') +
      circle(9, -72, 7.5, '#EDE6F0') +
      circle(0, -76, 9, WHITE) +
      box(-11, -69, 22, 11, 2, WHITE) +
      line('M-4-67V-62M4-67V-62', '#D9D0E0', 1.2),
    items: {
      avocado: 'Avocado',
      eggplant: 'Aubergine',
      'ear-of-corn': 'Corn cob',
      broccoli: 'Broccoli',
      'hot-pepper': 'Chilli pepper',
      taco: 'Taco',
      sushi: 'Sushi',
      cooking: 'Frying pan',
    },
  },
  builders: {
    host:
      host(21, '#FF8A3D', 'hammer') +
      shape('M-6-30H6V-23H9L9.500-15Q0-12-9.500-15L-9-23H-6Z', '#3F6FB5') +
      line('M-5-30V-38M5-30V-38', '#3F6FB5', 2.4) +
      circle(-4.5, -28.5, 1.2, C.marigold) +
      circle(4.5, -28.5, 1.2, C.marigold) +
      shape('M-13-57Q-13-71 0-71T13-57Z', C.marigold) +
      box(-3, -73, 6, 14, 2.5, C.marigoldLight) +
      box(-16, -59, 32, 4, 2, C.marigoldDeep),
    items: {
      wrench: 'Spanner',
      screwdriver: 'Screwdriver',
      brick: 'Bricks',
      gear: 'Cogwheel',
      magnet: 'Magnet',
      'light-bulb': 'Light bulb',
      tractor: 'Tractor',
      'fire-extinguisher': 'Fire extinguisher',
    },
  },
};

const festSets = Object.fromEntries(
  Object.entries(themes).map(([theme, { items }]) => [
    'fest-' + theme,
    Object.fromEntries(
      Object.entries(items).map(([id, name]) => [
        'fest-' + id,
        { name, size: SIZE, looks: [contoured(thing(id, 0, 0, SIZE))] },
      ]),
    ),
  ]),
);

const festRows = Object.entries({
  park: ['park', 'fair'],
  harbour: ['quay', 'town'],
  station: ['concourse', 'plaza'],
  coral: ['cove', 'jungle'],
  snow: ['snowmarket', 'skihill'],
  vikings: ['fjord', 'village'],
}).map(([world, areas]) => ({
  id: 'fest-' + world,
  mode: 'SkelvarFest',
  world: 'fest',
  areas,
  set: 'fest-magic',
  themes: Object.keys(festSets),
  least: 20,
  count: 40,
}));

function addFestPictures(picture) {
  for (const [theme, { host }] of Object.entries(themes)) picture('fest-' + theme, at(22, 150, host, 3.6), 260, 340);
}

module.exports = { festSets, festRows, addFestPictures };
