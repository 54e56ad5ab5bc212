// The timed events: the areas of their three levels, the four kinds that each hides, and their cards.
// content/events names the maps that are dealt from these rows: event-<name>-1 to -3.
const { item, dark, light, shadow, withoutShadow, circle, oval, box, shape, line, at } = require('./art'),
  { rimmed } = require('./effects');

const SIZE = 34;
const illustrated = (name, id) => ({ name, size: SIZE, looks: [item(id, 0, 0, SIZE)] });
const drawn = (name, ...looks) => ({ name, size: SIZE, looks: looks.map(look => shadow(2, -2, 13) + look) });

const egg = ([shell, band]) =>
  shape('M0-33C9-33 13-20 13-13C13-4 7 0 0 0S-13-4-13-13C-13-20-9-33 0-33Z', dark(shell, 0.2)) +
  shape('M0-33C8-33 10.500-21 10.500-14C10.500-6 6-2-1-2S-13-6-13-13C-13-20-9-33 0-33Z', shell) +
  line('M-11-15l4.400-4 4.400 4 4.400-4 4.400 4 4-4', band, 3) +
  [-6, 0, 6].map(x => circle(x - 0.5, -8, 1.9, '#FFFFFF')).join('') +
  oval(-4, -26, 2, 3.4, light(shell, 0.7), 'transform="rotate(28 -4 -26)"');
const luckyHat =
  oval(0, -5, 17, 5, '#14603C') +
  shape('M-13-30H13L10-6Q0-2-10-6Z', '#1E8A50') +
  shape('M7-30H13L10-6L5-4.500Z', '#14603C') +
  oval(0, -30, 13, 3.4, '#3DB673') +
  shape('M-11-15Q0-11 11-15L10-7Q0-3-10-7Z', '#352A4A') +
  box(-4.5, -14.5, 9, 10, 2, '#FFC526') +
  box(-2, -12, 4, 5, 1, '#352A4A');
const CANE = 'M5-3V-23A7.500 7.500 0 0 0-10-23';
const candyCane =
  line(CANE, '#A42532', 9) +
  line(CANE, '#FFFFFF', 6.5) +
  `<path d="${CANE}" fill="none" stroke="#E0342F" stroke-width="6.500" stroke-dasharray="5 4.500"/>`;
const bauble = color =>
  line('M0-29a2.500 2.500 0 1 1 .1 0', '#D98613', 1.5) +
  box(-4, -30, 8, 6, 1.5, '#FFC526') +
  circle(0, -13, 13, dark(color, 0.25)) +
  circle(-1.2, -14, 11.6, color) +
  line('M-11-12l3.700-3 3.700 3 3.700-3 3.700 3 3.700-3 3.500 3', '#FFF1C4', 2.2) +
  oval(-5, -20, 3, 1.8, light(color, 0.75), 'transform="rotate(-35 -5 -20)"');
const stocking =
  shape('M-3-28H11V-10Q11-5 6-3L-6 0Q-14 1-14-5Q-14-9-9-11L-3-14Z', '#D8382F') +
  shape('M-9-11Q-4-6-6 0Q-14 1-14-5Q-14-9-9-11ZM11-14V-10Q11-5 5-3Q2-12 11-14Z', '#1E8A50') +
  box(-5.5, -34, 19, 9, 4, '#C9CDD8') +
  box(-5.5, -34, 19, 7.5, 3.7, '#FFFFFF');

// The card shows the first area.
const events = {
  weekend: {
    areas: ['park', 'town', 'camp'],
    kinds: {
      skateboard: illustrated('Skateboard', 'skateboard'),
      racket: illustrated('Racket', 'badminton'),
      basketball: illustrated('Basketball', 'basketball'),
      burger: illustrated('Burger', 'hamburger'),
    },
  },
  fair: {
    areas: ['fair', 'plaza', 'park'],
    kinds: {
      tent: illustrated('Circus tent', 'circus-tent'),
      clown: illustrated('Clown', 'clown-face'),
      target: illustrated('Target', 'bullseye'),
      popper: illustrated('Party popper', 'party-popper'),
    },
  },
  seaside: {
    areas: ['quay', 'beach', 'cove'],
    kinds: {
      boat: illustrated('Toy boat', 'sailboat'),
      whale: illustrated('Whale', 'spouting-whale'),
      shark: illustrated('Shark', 'shark'),
      jellyfish: illustrated('Jellyfish', 'jellyfish'),
    },
  },
  trains: {
    areas: ['concourse', 'freight', 'plaza'],
    kinds: {
      engine: illustrated('Toy engine', 'locomotive'),
      carriage: illustrated('Toy carriage', 'railway-car'),
      signal: illustrated('Signal', 'vertical-traffic-light'),
      clock: illustrated('Old clock', 'mantelpiece-clock'),
    },
  },
  valentine: {
    mode: 'Valentine',
    areas: ['town', 'park', 'lagoon'],
    kinds: {
      heart: illustrated('Heart', 'red-heart'),
      gift: illustrated('Box of chocolates', 'heart-with-ribbon'),
      arrow: illustrated('Cupid’s heart', 'heart-with-arrow'),
      kiss: illustrated('Kiss', 'kiss-mark'),
    },
  },
  stpatrick: {
    mode: 'St_Patrick',
    areas: ['camp', 'town', 'quay'],
    kinds: {
      hat: drawn('Lucky hat', luckyHat),
      clover: illustrated('Clover', 'four-leaf-clover'),
      rainbow: illustrated('Rainbow', 'rainbow'),
      gold: illustrated('Bag of gold', 'money-bag'),
    },
  },
  easter: {
    mode: 'Easter',
    areas: ['park', 'camp', 'town'],
    kinds: {
      egg: drawn(
        'Painted egg',
        ...[
          ['#F0568C', '#FFE066'],
          ['#2F8FE8', '#FFFFFF'],
          ['#9B59D8', '#FFE066'],
        ].map(egg),
      ),
      bunny: illustrated('Easter bunny', 'rabbit-face'),
      chick: illustrated('Hatching chick', 'hatching-chick'),
      nest: illustrated('Nest', 'nest-with-eggs'),
    },
  },
  spring: {
    mode: 'Spring',
    areas: ['plaza', 'park', 'jungle'],
    kinds: {
      blossom: illustrated('Cherry blossom', 'cherry-blossom'),
      ladybird: illustrated('Ladybird', 'lady-beetle'),
      caterpillar: illustrated('Caterpillar', 'bug'),
      cherries: illustrated('Cherries', 'cherries'),
    },
  },
  summer: {
    mode: 'Summer',
    areas: ['beach', 'lagoon', 'cove'],
    kinds: {
      sun: illustrated('Little sun', 'sun-with-face'),
      lemon: illustrated('Lemon', 'lemon'),
      peach: illustrated('Peach', 'peach'),
      strawberry: illustrated('Strawberry', 'strawberry'),
    },
  },
  halloween: {
    mode: 'Halloween2022',
    dusk: '#A583E8',
    areas: ['camp', 'fair', 'town'],
    kinds: {
      pumpkin: illustrated('Pumpkin', 'jack-o-lantern'),
      ghost: illustrated('Ghost', 'ghost'),
      bat: illustrated('Bat', 'bat'),
      skull: illustrated('Skull', 'skull'),
    },
  },
  christmas: {
    mode: 'Christmas',
    areas: ['snowmarket', 'skihill', 'icymill'],
    kinds: {
      santa: illustrated('Santa', 'santa-claus'),
      cane: drawn('Candy cane', candyCane),
      bauble: drawn('Bauble', ...['#D8382F', '#2F6FD8', '#9B59D8'].map(bauble)),
      stocking: drawn('Stocking', stocking),
    },
  },
};

// As the sets of item-sets.js. A kind's id begins with its event's name.
const eventSets = Object.fromEntries(
  Object.entries(events).map(([name, { kinds = {} }]) => [
    `event-${name}`,
    Object.fromEntries(Object.entries(kinds).map(([id, kind]) => [`${name}-${id}`, kind])),
  ]),
);

// As the rows of dealt-maps.js. A design holds up to twice the 8 items of a level.
const eventRows = Object.entries(events).flatMap(([name, { mode, areas = [] }]) =>
  areas.map((area, i) => ({
    id: `event-${name}-${i + 1}`,
    areas: [area],
    mode: mode ? `TimeLimitedEvent_${mode}` : 'TimeLimitedEvent',
    world: 'events',
    set: `event-${name}`,
    least: 8,
    count: 16,
  })),
);

// Where the four kinds stand on a card, as stickers: x, y of the foot, height, turn.
const STICKERS = [
  [150, 486, 220, -10],
  [760, 490, 190, 9],
  [362, 496, 130, 7],
  [566, 496, 130, -8],
];
function addEventCards(scene, cards) {
  for (const [name, { areas, kinds, dusk }] of Object.entries(events)) {
    const stickers = Object.values(kinds).map(({ looks }, i) => {
      const [x, y, height, turn] = STICKERS[i],
        thing = at(0, 0, withoutShadow(looks[0]), height / SIZE);
      return `<g transform="translate(${x} ${y}) rotate(${turn})">${rimmed(thing, 8)}</g>`;
    });
    const veil = dusk ? `<rect width="900" height="520" fill="${dusk}" style="mix-blend-mode:multiply"/>` : '';
    scene(`card-event-${name}`, cards[`area-${areas[0]}`]() + veil + stickers.join(''), 900, 520);
  }
}

module.exports = { events, eventSets, eventRows, addEventCards };
