// A sushi house: the running belt, a kitchen, two rooms of mats behind paper walls, and a garden with pond and bridge.
const { C, W, box, line, oval, circle, shape } = require('../art'),
  { tiles, house, figure, guest, seated, upon, serve } = require('../restaurants');
const indigo = '#4C6FB0',
  lacquer = '#D0473C',
  cream = '#FFF6E4',
  slate = '#5E5873',
  planks = ['#B98058', '#B2784F', '#BF8860'];
const chef = { band: indigo },
  kimono = top => ({ top, dress: true });

const mats = x =>
  box(x, 1040, 380, 220, 4, '#4F7F62') +
  tiles([x + 4, 1044, 376, 216], 125, 54, (c, r) => ((c + r) % 2 ? '#D6DA9C' : '#C9D190'), { gap: 4 });
const lowTable = (x, y, seeds) => [
  ['longBoard', x, y, { w: 170, a: '#A5483F', legs: slate, h: 12 }],
  upon('teapot', x, y - 22, y, 26),
  ...[
    [-122, -8],
    [122, -8],
    [0, -50],
  ].flatMap(([dx, dy], i) => [
    ['cushion', x + dx, y + dy, { a: i % 2 ? indigo : C.plum }, 1, y + dy - 20],
    guest(x + dx, y + dy - 4, seeds[i], { pose: 'sit', child: seeds[i] % 5 === 0 }),
  ]),
];

module.exports = {
  name: 'Sakura Sushi',
  card: [60, 500, 960],
  props: require('../props/restaurants'),
  ground: [
    [
      'pond',
      'M366 1626C360 1570 200 1590 180 1524S330 1440 450 1466S720 1450 710 1520S520 1570 514 1626S660 1660 640 1706S300 1740 280 1700S372 1670 366 1626Z',
    ],
    ['path', 'M540 1280C560 1400 840 1380 860 1560S800 1800 820 2000', 70],
    [
      'painted',
      box(60, 1750, 420, 130, 50, W.stoneDark) +
        box(66, 1754, 408, 120, 46, '#F1EBE2') +
        [30, 48, 66]
          .map(r => oval(200, 1814, r * 1.5, r * 0.75, 'none', 'stroke="#D8CFC8" stroke-width="3"'))
          .join('') +
        line('M320 1780H450M326 1802H460M326 1824H460M320 1846H450', '#D8CFC8', 3),
    ],
    house({
      top: 330,
      foot: 460,
      front: 1280,
      wall: cream,
      trim: slate,
      floors:
        box(50, 460, 980, 820, 0, '#96603F') +
        tiles([50, 460, 980, 820], 196, 26, (c, r) => planks[(c + r * 2) % 3], { gap: 2, shift: 90 }) +
        box(50, 460, 980, 150, 0, '#A9B3C4') +
        tiles([52, 462, 978, 148], 49, 37, (c, r) => ((c + r) % 3 ? '#C5CEDB' : '#BAC5D5'), { gap: 2 }) +
        mats(70) +
        mats(630),
      onWall:
        box(50, 336, 980, 114, 0, W.wood) +
        tiles([52, 340, 978, 110], 35, 28, () => cream, { gap: 3 }) +
        box(420, 336, 240, 114, 0, W.woodDark) +
        box(428, 344, 224, 100, 3, '#F8E3CC') +
        circle(600, 376, 20, lacquer) +
        shape('M436 444L510 362H534L612 444Z', indigo) +
        shape('M510 362H534L556 386L536 380L522 392L508 380L490 384Z', '#FFFFFF'),
    }),
  ],
  things: [
    // bamboo and cherry trees behind the house
    ...[70, 190, 880, 1010].map((x, i) => ['bambooGrove', x, 270 + (i % 2) * 30, { seed: i + 1 }, 1.2]),
    ...[340, 560, 740].map((x, i) => ['tree', x, 210 + (i % 2) * 70, { seed: i, color: 'blossom' }]),
    ['rabbit', 280, 306, 36],
    ['stoneLantern', 440, 296, {}],
    ['bush', 660, 110, {}],
    ['bush', 200, 90, { seed: 2 }],
    ['rocks', 900, 90, { wet: false }],
    ...[110, 250, 380, 700, 830, 970].map((x, i) => ['paperLamp', x, 400, { a: i % 2 ? '#FFE2A8' : lacquer }, 1, 461]),
    // the kitchen
    ['sink', 140, 540, { a: indigo }],
    ['cooker', 284, 540, { a: indigo }],
    ['worktop', 470, 540, { w: 200, a: slate, top: '#7FB59A' }],
    ['worktop', 690, 540, { w: 200, a: slate, top: '#7FB59A' }],
    ['fishTank', 930, 550, {}],
    upon('fish', 690, 494, 540, 30),
    upon('cucumber', 470, 494, 540, 24),
    figure('cook', 180, 596, 3, { ...chef, arm: 'out', hold: 'sponge' }),
    figure('cook', 330, 600, 7, { ...chef, arm: 'up', hold: 'spoon' }),
    figure('cook', 690, 600, 9, { ...chef, arm: 'out', hold: 'kitchen-knife' }),
    ['cat', 900, 600, 40],
    guest(980, 616, 10, { child: true, arm: 'up' }),
    ['sacks', 110, 690, {}],
    ['barrel', 100, 770, {}, 1.2],
    ['floorFan', 990, 760, { a: lacquer }],
    // the belt
    ['sushiBelt', 540, 810, {}, 1, 700],
    ['sushiBelt', 540, 810, { near: true }, 1, 900],
    ['beltPlates', 540, 778, {}, 1, 900.5],
    figure('cook', 430, 812, 12, { ...chef, arm: 'up' }),
    figure('cook', 650, 812, 14, { ...chef, arm: 'out', hold: 'chopsticks' }),
    ['worktop', 540, 826, { w: 110, a: slate, top: '#7FB59A' }],
    ...[
      [226, 850, 16],
      [300, 946, 17],
      [420, 984, 0],
      [540, 996, 19],
      [660, 984, 20],
      [780, 946, 0],
      [856, 850, 22],
    ].flatMap(([x, y, seed]) => [
      ['stool', x, y, { a: indigo }],
      ...(seed ? [seated(x, y - 12, seed, { child: seed === 20 }, y + 1)] : []),
    ]),
    figure('waiter', 150, 900, 23, kimono('#F58FB0')),
    ['bigDrum', 970, 900, {}],
    guest(916, 924, 24, { top: lacquer, arm: 'up' }),
    // the rooms of mats
    ['paperScreen', 150, 1056, {}],
    ['paperScreen', 930, 1056, {}],
    ['bonsai', 420, 1076, {}],
    ['bonsai', 664, 1076, {}],
    ...lowTable(260, 1200, [26, 27, 30]),
    ...lowTable(820, 1200, [31, 35, 33]),
    figure('waiter', 550, 1130, 34, kimono(C.plumLight)),
    ['running-shoe', 476, 1226, 22],
    ['womans-sandal', 606, 1230, 22],
    ['lowWall', 256, 1310, { w: 436, a: '#EADBC0', cap: slate }],
    ['lowWall', 824, 1310, { w: 436, a: '#EADBC0', cap: slate }],
    guest(520, 1320, 36, { ...kimono(lacquer), arm: 'up' }),
    ['stoneLantern', 450, 1370, {}],
    ['menuBoard', 660, 1366, {}],
    // the garden
    ['tree', 90, 1470, { seed: 1, color: 'blossom' }],
    ['tree', 1010, 1700, { seed: 2, color: 'blossom' }],
    ['archedBridge', 440, 1630, {}, 1.3],
    guest(420, 1572, 37, { ...kimono('#F58FB0'), arm: 'up', hold: 'folding-hand-fan' }, 1631),
    guest(466, 1574, 38, { child: true }, 1631),
    ['lily', 240, 1530, { flower: true }],
    ['lily', 350, 1706, {}],
    ['lily', 650, 1516, { flower: true }],
    ['lily', 580, 1500, {}],
    ['duck', 300, 1510, { size: 30, wet: true }],
    ['turtle', 560, 1708, { size: 30, wet: true }],
    ['tropical-fish', 450, 1700, { size: 26, wet: true }],
    ['reeds', 190, 1570, {}],
    ['bush', 170, 1650, { flowers: cream }],
    ['reeds', 700, 1560, { seed: 2 }],
    ['frog', 660, 1640, 22],
    ['stoneLantern', 90, 1720, {}],
    ['longBoard', 950, 1470, { w: 130, a: lacquer, legs: slate, h: 14 }],
    ['parasol', 1016, 1440, { a: lacquer, b: lacquer }, 1.2],
    guest(900, 1426, 39, { pose: 'sit', ...kimono(indigo) }),
    ['flowers', 250, 1350, { colors: ['#F58FB0', cream] }],
    ['bush', 800, 1350, { flowers: '#F58FB0' }],
    ['carp-streamer', 340, 1420, 70],
    ['gardenGate', 826, 1850, {}, 1.15],
    guest(850, 1660, 40, { pose: 'walk', arm: 'out', hold: 'camera' }),
    guest(816, 1890, 41, { pose: 'walk' }),
    ['rocks', 200, 1824, { wet: false, n: 3, w: 60 }],
    guest(400, 1830, 42, { top: indigo, hat: W.woodLight, arm: 'out', hold: 'broom' }),
    ['deer', 620, 1850, 58],
    ['bambooGrove', 1020, 1900, { seed: 6 }],
    ['bush', 540, 1910, { seed: 1 }],
  ],
  items: serve(
    ['sushi', 'rice-ball', 'dango', 'fried-shrimp', 'dumpling', 'steaming-bowl'],
    [
      [406, 500, 540],
      [530, 500, 540],
      [624, 500, 540],
      [756, 500, 540],
      [100, 610],
      [256, 616],
      [430, 610],
      [380, 668],
      [610, 610],
      [800, 610],
      [210, 700],
      [300, 680],
      [800, 686],
      [900, 690],
      [540, 786, 826],
      [170, 790],
      [920, 790],
      [90, 870],
      [340, 880, 900],
      [470, 908, 900],
      [600, 908, 900],
      [730, 884, 900],
      [420, 970, 984],
      [780, 932, 946],
      [220, 950],
      [860, 970],
      [340, 1030],
      [730, 1030],
      [540, 1050],
      [270, 1090],
      [810, 1090],
      [110, 1120],
      [970, 1120],
      [204, 1180, 1200],
      [316, 1180, 1200],
      [764, 1180, 1200],
      [876, 1180, 1200],
      [460, 1150],
      [630, 1160],
      [540, 1220],
      [110, 1284, 1310],
      [250, 1272, 1310],
      [400, 1272, 1310],
      [690, 1272, 1310],
      [830, 1272, 1310],
      [980, 1272, 1310],
      [190, 1400],
      [420, 1440],
      [600, 1430],
      [760, 1400],
      [956, 1450, 1470],
      [780, 1530],
      [940, 1560],
      [350, 1590, 1631],
      [536, 1592, 1631],
      [730, 1660],
      [200, 1750],
      [330, 1750],
      [560, 1770],
      [930, 1770],
    ],
  ),
};
