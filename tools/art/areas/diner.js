// A roadside diner: kitchen and counter, booths, a dance by the jukebox, a terrace and the car park with its pumps.
const { C, W, box, line, oval } = require('../art'),
  { tiles, house, wallWindow, figure, guest, seated, upon, tableForTwo, serve } = require('../restaurants');
const red = '#E2504C',
  mint = '#7CCDBE',
  pink = '#F58FB0',
  cream = '#FFF6E4',
  asphalt = '#9A93AB',
  yellow = { a: '#FFD66B' };
const waitress = { top: pink, dress: true };

const boothFor = (x, y, ...guests) => [
  ['booth', x, y - 42, {}],
  ...guests.flatMap(([dx, seed, look]) => [seated(x + dx, y - 40, seed, look), upon('emptyPlate', x + dx, y - 40, y)]),
  ['longBoard', x, y, { w: 150, h: 22 }],
];

module.exports = {
  name: 'Starlight Diner',
  card: [60, 560, 960],
  props: require('../props/restaurants'),
  ground: [
    [
      'painted',
      box(-20, 70, 1120, 140, 0, W.kerb) +
        box(-20, 78, 1120, 124, 0, asphalt) +
        line('M-20 140H1100', cream, 5, 'stroke-dasharray="40 36"') +
        box(-20, 1572, 1120, 400, 0, W.kerb) +
        box(-20, 1584, 1120, 400, 0, asphalt) +
        oval(380, 1740, 420, 130, 'url(#sun)', 'opacity=".25"') +
        line('M40 1610l-20 130M280 1610l-20 130M520 1610l-20 130', cream, 5) +
        line('M-20 1850H1100', '#FFD66B', 6, 'stroke-dasharray="44 34"') +
        box(770, 1690, 220, 34, 16, W.stone) +
        box(50, 1320, 980, 236, 10, W.woodDark) +
        tiles([54, 1320, 972, 228], 162, 19, (c, r) => ((c + r) % 3 ? W.woodLight : '#D6A26E'), { gap: 2, shift: 80 }),
    ],
    house({
      top: 330,
      foot: 460,
      front: 1320,
      wall: '#A9E0D2',
      trim: red,
      floors:
        box(50, 460, 980, 300, 0, '#E9D9C0') +
        tiles([50, 460, 980, 300], 49, 30, (c, r) => ((c * 3 + r) % 5 ? '#F8ECD6' : '#F3E0C0'), { gap: 2 }) +
        tiles([50, 760, 980, 560], 49, 35, (c, r) => ((c + r) % 2 ? cream : '#B9B2D2')) +
        oval(850, 1090, 150, 84, C.plum) +
        oval(850, 1090, 140, 76, '#F7B6CB') +
        oval(850, 1090, 92, 48, '#FBD3DF'),
      onWall:
        tiles([50, 422, 980, 28], 14, 14, (c, r) => ((c + r) % 2 ? cream : red)) +
        wallWindow(520, 348, cream) +
        wallWindow(850, 348, cream),
    }),
  ],
  things: [
    // the highway and the desert behind the house
    ['car', 250, 130, { a: '#6FB4E8' }], ['car', 800, 196, { a: '#FFD66B', open: true }], seated(816, 160, 61, { hat: cream }, 195),
    ['cactus', 90, 300, 76], ['cactus', 420, 62, 60], ['cactus', 700, 296, 64], ['cactus', 1000, 290, 84], ['cactus', 940, 58, 54],
    ['rocks', 250, 292, { wet: false, seed: 2 }], ['rocks', 640, 50, { wet: false, seed: 4, w: 90 }], ['lizard', 340, 290, 30],
    ['signpost', 540, 290, {}], ['rocks', 860, 294, { wet: false, seed: 5, w: 80, n: 4 }],
    // the kitchen
    ['wallFan', 110, 412, {}], ['shelf', 250, 400, {}], ['utensils', 400, 408, {}], ['shelf', 690, 400, { w: 150 }], ['wallFan', 970, 412, {}],
    ['fridge', 116, 540, {}], ['worktop', 250, 540, { a: red, top: mint }], ['cooker', 404, 540, {}], ['cooker', 546, 540, { a: C.lagoon }],
    ['worktop', 700, 540, { a: red, top: mint }], ['sink', 856, 540, { a: red }], ['fridge', 974, 540, { a: pink }],
    figure('cook', 440, 590, 3, { arm: 'up', hold: 'cooking' }), figure('cook', 580, 596, 8, { arm: 'out', hold: 'spoon' }),
    figure('cook', 880, 596, 12, { arm: 'out', hold: 'sponge' }), ['bucket', 926, 606, 32], ['bubbles', 826, 596, 26],
    ['worktop', 250, 680, { w: 220, a: C.lagoon }], figure('cook', 250, 618, 5, { arm: 'out', hold: 'kitchen-knife' }),
    upon('onion', 236, 630, 680, 22), upon('tomato', 262, 632, 680, 22), ['crate', 100, 690, { goods: 'potato' }], ['sacks', 976, 700, {}],
    ['worktop', 700, 690, { w: 200, a: C.lagoon }], upon('cloche', 700, 640, 690), ['cat', 850, 700, 40], ['mouse', 904, 716, 22],
    figure('waiter', 470, 700, 14, waitress), ['broom', 1004, 626, 52],
    // the counter
    ['serviceCounter', 250, 830, { w: 340, a: red }], ['serviceCounter', 620, 830, { w: 260, a: red }], upon('till', 716, 776, 830),
    guest(690, 764, 17, { ...waitress, arm: 'up' }), figure('waiter', 200, 758, 19, waitress), upon('bellhop-bell', 566, 776, 830, 22),
    ...[120, 200, 280, 360, 540, 620].map(x => ['stool', x, 880, { a: C.lagoon }]),
    figure('staff', 200, 868, 21, { pose: 'bench', top: '#4C6FB0', cap: '#3B558C' }, 881), seated(360, 868, 23, { hat: W.wood }, 881),
    seated(620, 866, 25, { child: true, arm: 'up' }, 881), ['dog', 410, 892, 40],
    ['pinball', 970, 880, {}], guest(914, 894, 27, { child: true, arm: 'out' }), guest(866, 880, 28, { child: true, arm: 'up' }),
    // the booths: a family, a birthday, two truckers, a first date
    ...boothFor(170, 1060, [-48, 31], [48, 32, { child: true }]),
    ...boothFor(410, 1060, [-48, 33, { child: true, arm: 'up' }], [48, 34, { child: true }]),
    ['balloon', 500, 960, 40, 1, 1020], ['balloon', 322, 956, 36, 1, 1020], ['wrapped-gift', 516, 1078, 32],
    ...boothFor(170, 1236, [-48, 35, { hat: C.lagoon }], [48, 36, { arm: 'out', hold: 'newspaper' }]),
    ...boothFor(410, 1236, [-48, 37, { arm: 'out', hold: 'rose' }], [48, 38, { dress: true }]),
    figure('waiter', 590, 1010, 39, waitress), figure('waiter', 610, 1200, 41, { top: mint }), ['floorFan', 680, 960, {}],
    // the dance
    ['jukebox', 850, 1020, {}], guest(790, 1096, 43, { arm: 'up', pose: 'walk', dress: true, top: red }), guest(834, 1106, 44, { arm: 'out', pose: 'walk' }),
    guest(916, 1112, 45, { arm: 'up', dress: true, top: C.lagoon }), guest(960, 1070, 46, { arm: 'out', hold: 'guitar' }), ['potted-plant', 996, 990, 54],
    ...tableForTwo(860, 1256, yellow, red, [47, 48], [{ top: C.plum }, { arm: 'up' }]),
    // the front and the terrace
    ['lowWall', 266, 1350, { w: 456, a: mint, cap: red }], ['lowWall', 844, 1350, { w: 396, a: mint, cap: red }],
    ['potted-plant', 506, 1372, 52], ['potted-plant', 640, 1372, 52], ['menuBoard', 690, 1440, {}], guest(560, 1420, 49, { pose: 'walk' }),
    guest(596, 1440, 50, { pose: 'walk', child: true, arm: 'up', hold: 'balloon' }),
    ...tableForTwo(160, 1480, { a: pink }, C.lagoon, [51, 52], [{ hat: cream }]),
    ...tableForTwo(390, 1500, yellow, C.lagoon, [53, 0]), ['parasol', 276, 1450, { a: red }, 1.25], ['poodle', 480, 1536, 42],
    ...tableForTwo(830, 1500, { a: mint }, red, [54, 55], [{ arm: 'out', hold: 'world-map' }]), ['bird', 916, 1540, 24],
    ['neonSign', 980, 1660, {}, 0.8],
    // the car park
    ['car', 150, 1700, {}], ['car', 390, 1712, { a: mint, open: true }], seated(404, 1676, 56, { arm: 'up' }, 1711), seated(434, 1676, 57, {}, 1710),
    figure('waiter', 540, 1690, 58, waitress), ['roller-skate', 572, 1706, 22], ['motorcycle', 660, 1680, 84], guest(716, 1660, 59, { top: '#4A4660' }),
    ['petrolPump', 810, 1712, {}], ['petrolPump', 890, 1712, { a: C.lagoon }], ['car', 860, 1810, { a: red }],
    figure('staff', 990, 1790, 60, { top: C.marigold, cap: red, arm: 'out', hold: 'wrench' }), ['toolbox', 1030, 1812, 32],
    ['car', 300, 1910, { a: C.plumLight }],
  ],
  items: serve(
    ['hamburger', 'french-fries', 'cup-with-straw', 'hot-dog', 'doughnut', 'pancakes'],
    [
      [208, 500, 540], [290, 500, 540], [660, 500, 540], [740, 500, 540], [116, 608], [172, 636, 680], [326, 636, 680], [392, 628],
      [514, 636], [632, 646, 690], [768, 646, 690], [800, 590], [960, 640, 700], [404, 714], [548, 720], [106, 780, 830],
      [258, 780, 830], [396, 780, 830], [326, 780, 830], [520, 782, 830], [626, 780, 830], [800, 770], [892, 790], [120, 866, 880],
      [280, 866, 880], [470, 880], [540, 866, 880], [770, 880], [170, 1030, 1060], [410, 1030, 1060], [90, 946], [286, 1004],
      [590, 930], [744, 980], [680, 1060], [560, 1104], [290, 1110], [860, 1166], [984, 1170], [170, 1206, 1236],
      [410, 1206, 1236], [706, 1170], [530, 1240], [860, 1228, 1256], [690, 1274], [290, 1270], [984, 1270], [120, 1312, 1350],
      [420, 1312, 1350], [770, 1312, 1350], [160, 1452, 1480], [390, 1472, 1500], [830, 1472, 1500], [620, 1530], [270, 1544], [900, 1410],
      [156, 1622, 1700], [320, 1666, 1712], [740, 1750], [520, 1780],
    ],
  ),
};
