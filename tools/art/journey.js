// The journey's interface: customers, their moods, dishes, curtains, the goal's tray and the nodes of the days.
const { C, W, light, dark, item, circle, oval, box, shape, line, at } = require('./art'),
  { person, staff, viking, villager } = require('./props'),
  { cook } = require('./props/restaurants'),
  maps = require('./maps');

const cream = '#FFF6E4',
  navy = '#3B558C',
  face = '#3A2A3A';
const worn = (name, x, y, size) => item(name, x, y, size, { flat: true });
const spectacles = color =>
  [-4.4, 4.4].map(x => circle(x, -50, 3.8, 'none', `stroke="${color}" stroke-width="1"`)).join('');

// Each is one of our people, with what makes the character.
const customers = {
  tourist:
    person({ seed: 4, top: C.coral, hat: '#F3D98B', dress: false }) +
    line('M-6-39L0-30L6-39', face, 1) +
    worn('camera', 0, -21, 15),
  gardener:
    person({ seed: 9, top: C.leaf, hat: W.woodLight }) + box(-5, -33, 10, 16, 2, navy) + worn('sunflower', 9, -58, 12),
  sailor:
    person({ seed: 7, top: '#FFFFFF', dress: false }) +
    line('M-8-30H8M-9-25H9M-9-20H9', navy, 2) +
    shape('M-8-39L0-32L8-39Z', navy) +
    shape('M-12-58L-14-66Q0-72 14-66L12-58Q0-61-12-58Z', '#FFFFFF') +
    line('M-12-58Q0-61 12-58', navy, 2.4),
  guard:
    staff({ seed: 12 }) +
    shape('M0-47.500q-4-2-7 1q4 2 7 0q3 2 7 0q-3-3-7-1Z', W.woodDark) +
    circle(-4, -32, 1.8, C.marigold),
  skier:
    villager({ seed: 5, top: '#E86A9A', hat: C.lagoon, cap: 0, scarf: C.marigold }) +
    box(-9, -61, 18, 6.5, 3, cream) +
    box(-7.5, -60, 15, 4.5, 2, '#6FB4E8'),
  painter:
    person({ seed: 15, top: '#6FB4E8' }) +
    oval(-2, -62, 14, 5.5, C.coralDeep) +
    line('M-2-67v-3', C.coralDeep, 2) +
    worn('artist-palette', -11, -17, 17),
  diver:
    person({ seed: 18, top: C.lagoon, dress: false }) +
    box(-9, -54.5, 18, 8, 4, '#BFE9F0', `fill-opacity=".45" stroke="${C.marigold}" stroke-width="1.6"`) +
    line('M6-43Q15-42 15-50V-66', C.coral, 2.6),
  clown:
    [-12, 12].map(x => circle(x, -56, 6.5, C.coral)).join('') +
    person({ seed: 2, top: C.marigold, dress: false }) +
    circle(0, -48, 2.6, '#E2504C') +
    shape('M-7-62L0-77L7-62Z', C.plumLight) +
    circle(0, -77, 2.4, C.marigold) +
    shape('M0-37l-8-4v8ZM0-37l8-4v8Z', C.lagoon),
  viking: viking({ seed: 3, helmet: true, beard: '#D9803C', cloak: '#B9523F' }),
  magician:
    person({ seed: 21, top: C.plum, dress: false }) +
    worn('top-hat', 0, -56, 25) +
    shape('M0-37l-5-3v6ZM0-37l5-3v6Z', C.marigold),
  professor:
    person({ seed: 26, top: '#8C5A3B', dress: false }) +
    [-11, 11].map(x => circle(x, -54, 4.5, '#F1EAF2')).join('') +
    spectacles(face) +
    worn('graduation-cap', 0, -54, 26) +
    worn('closed-book', -11, -17, 14),
  queen:
    person({ seed: 30, top: '#C2417A', dress: true }) +
    worn('crown', 0, -58, 19) +
    line('M-6-38Q0-31 6-38', cream, 2, 'stroke-dasharray="0 2.600"'),
};

const mood = (color, features) =>
  circle(0, 3, 44, dark(color, 0.2)) + circle(0, 0, 44, color) + oval(-16, -26, 14, 7, light(color, 0.5)) + features;
const eyes = circle(-15, -6, 5, face) + circle(15, -6, 5, face),
  laugh = shape('M-20 10H20Q18 31 0 31T-20 10Z', '#A8413F') + oval(0, 26, 10, 5, '#FF8F7A'),
  heart = x => at(x, -8, shape('M0 11C-18-1-10-15 0-6C10-15 18-1 0 11Z', '#E2504C')),
  frown = line('M-14 24Q0 11 14 24', face, 5);
const moods = {
  'happy-1': mood(C.marigold, line('M-23-4q8-12 16 0M7-4q8-12 16 0', face, 5) + laugh),
  'happy-2': mood(C.marigold, heart(-17) + heart(17) + laugh),
  'happy-3': mood(C.marigold, circle(-15, -6, 5, face) + line('M8-5q8-8 15 0M-18 14Q0 30 18 14', face, 5)),
  'sad-1': mood('#9CC4EC', eyes + frown + shape('M24 2q11 16 0 18q-11-2 0-18Z', '#FFFFFF')),
  'sad-2': mood(C.coralLight, eyes + frown + line('M-24-20l15 6M24-20l-15 6', face, 4.5)),
};

// One half of the curtain, 360 by 1280. It covers half of the screen.
function curtain() {
  const red = '#D0473C',
    folds = [0, 1, 2, 3, 4, 5].map(
      i =>
        box(i * 60, 0, 60, 1280, 0, red) +
        box(i * 60 + 8, 0, 20, 1280, 0, light(red, 0.14)) +
        box(i * 60 + 44, 0, 16, 1280, 0, dark(red, 0.18)),
    );
  return folds.join('') + box(0, 1040, 360, 12, 0, C.marigold) + box(0, 1060, 360, 4, 0, C.marigoldLight);
}
const emptyStar = shape(
  'M0-52L15-15L54-12L24 13L34 52L0 31L-34 52L-24 13L-54-12L-15-15Z',
  C.off,
  `stroke="${C.off}" stroke-width="10" stroke-linejoin="round"`,
);
const counter =
  box(0, 0, 120, 64, 0, W.woodDark) +
  box(0, 0, 120, 54, 0, W.wood) +
  box(0, 0, 120, 30, 0, W.woodLight) +
  box(0, 0, 120, 7, 0, light(W.woodLight, 0.5));
const tray =
  oval(0, 12, 190, 40, W.shadow, 'opacity=".16"') +
  oval(0, 4, 186, 40, '#9FACC0') +
  oval(0, -4, 186, 40, '#DDE4EE') +
  oval(0, -4, 156, 28, '#C3CEDA');
const cover =
  shape('M-110 56Q-112-62 0-62T110 56Q0 82-110 56Z', '#C3CEDA') +
  shape('M44-54Q112-30 110 56Q84 64 56 66Q76-6 44-54Z', '#9FACC0') +
  line('M-84 20Q-78-30-34-42', '#FFFFFF', 10) +
  line('M-114 56Q0 84 114 56', '#DDE4EE', 13) +
  circle(0, -70, 16, C.marigold) +
  circle(-5, -75, 5, C.marigoldLight);
const bubble = (x, y, inside) =>
  shape(`M${x - 30} ${y + 20}l-16 26l36-12Z`, '#FFFFFF') +
  box(x - 42, y - 38, 84, 76, 24, '#FFFFFF') +
  at(x, y, inside);
const vignette = drawing => circle(0, 0, 100, '#A9E0D2') + drawing;

module.exports = ({ face: stretched, picture, scene }) => {
  for (const name in customers) picture('customer-' + name, at(0, 160, customers[name], 4), 200, 320);
  for (const name in moods) picture('mood-' + name, moods[name], 96);
  for (const map of Object.values(maps).filter(map => map.mode === 'Journey'))
    for (const dish in map.kinds) picture('dish-' + dish, worn(dish, 0, 64, 128), 128);
  scene('journey-curtain', at(0, 0, curtain(), 0.75), 270, 960);
  picture('journey-star-empty', emptyStar, 128);
  stretched('journey-counter', 120, 64, counter, { flat: true });
  picture('journey-tray', tray, 390, 110);
  picture('journey-cover', cover, 250, 180);
  picture(
    'journey-node',
    circle(0, 5, 54, C.lagoonDeep) + circle(0, -3, 54, C.lagoon) + circle(0, -3, 43, cream),
    112,
    120,
  );
  picture(
    'journey-node-now',
    circle(0, 5, 54, C.marigoldDeep) + circle(0, -3, 54, C.marigold) + circle(0, -3, 43, cream),
    112,
    120,
  );
  picture(
    'journey-welcome-order',
    vignette(at(-36, 82, customers.sailor, 2) + bubble(48, -34, worn('hamburger', 0, 28, 56))),
    200,
  );
  picture(
    'journey-welcome-find',
    vignette(worn('hamburger', -14, 30, 84) + worn('magnifying-glass-tilted-left', 44, 88, 96)),
    200,
  );
  picture(
    'journey-welcome-serve',
    vignette(at(-32, 86, cook({ seed: 3 }), 2) + worn('star', 48, 0, 68) + worn('coin', 52, 62, 52)),
    200,
  );
};
