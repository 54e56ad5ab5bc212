// A pizzeria: the stone oven, a family feast, musicians, a terrace under vines, a fountain and the delivery scooters.
const { C, W, box, line } = require('../art'),
  { tiles, house, wallWindow, figure, guest, seated, upon, tableForTwo, serve } = require('../restaurants');
const red = '#D9534A',
  green = '#4F9462',
  cream = '#FFF6E4',
  clay = ['#DB9670', '#D58B66', '#DF9F78'],
  checked = { a: red, checked: true },
  olive = { a: green, checked: true };

module.exports = {
  name: 'Pizzeria Bella',
  card: [60, 330, 960],
  props: require('../props/restaurants'),
  ground: [
    ['path', 'M540 1150V1560', 120, 'lane'],
    ['square', 540, 1530, 620, 330, 'lane'],
    ['street', 'M-60 1850H1140', 130],
    house({
      top: 330,
      foot: 460,
      front: 1170,
      wall: '#FBDFA0',
      trim: W.tiles,
      floors:
        box(50, 460, 980, 710, 0, '#F6DCC0') +
        tiles([50, 460, 980, 710], 70, 44, (c, r) => clay[(c * 2 + r * r) % 3], { gap: 3, shift: 35 }) +
        box(520, 460, 510, 290, 0, '#DCCFC8') +
        tiles([522, 462, 508, 288], 42, 32, (c, r) => ((c + r) % 2 ? '#BFD9CE' : '#A9CBBE'), { gap: 2 }) +
        box(290, 830, 480, 190, 14, '#4F7FA8') +
        box(302, 840, 456, 170, 10, '#79A6C6') +
        line('M318 854H742V996H318Z', cream, 3, 'stroke-dasharray="10 10"'),
      onWall:
        tiles([520, 410, 510, 40], 20, 20, (c, r) => ((c + r) % 2 ? cream : '#6F9CC6')) +
        [130, 440].map(x => box(x - 58, 356, 116, 62, 6, green) + wallWindow(x, 356, cream, 20)).join(''),
    }),
  ],
  things: [
    // the orchard behind the house
    ...[70, 330, 620, 1010].map((x, i) => ['tree', x, 230 + (i % 2) * 50, { seed: i, kind: 'fruit' }]),
    ...[190, 480, 860].map((x, i) => ['tree', x, 130 + i * 20, { seed: i }]),
    ['laundry', 770, 280, {}], ['bush', 190, 300, { flowers: C.coral }], ['bush', 470, 300, { seed: 2 }], ['goat', 530, 250, 46],
    ['nameBoard', 286, 404, { words: 'PIZZERIA', w: 180 }, 1, 461], ['vine', 130, 346, { w: 130 }, 1, 461], ['vine', 440, 346, { w: 130, seed: 2 }, 1, 461],
    // the oven and the kitchen
    ['stoneOven', 900, 580, {}], ['utensils', 590, 404, {}], ['wallFan', 716, 404, {}], ['cooker', 600, 540, { a: green }], ['worktop', 726, 540, { w: 100, a: green }],
    figure('cook', 830, 630, 4, { arm: 'out', hold: 'wood' }), figure('cook', 570, 590, 9, { arm: 'up', hold: 'spoon' }), ['sacks', 976, 680, {}],
    figure('doughTosser', 700, 664, 6), ['serviceCounter', 690, 750, { w: 330, a: green, top: W.woodLight }], upon('tomato', 668, 700, 750, 22),
    upon('garlic', 692, 698, 750, 20), upon('herb', 716, 700, 750, 24), ['boxStack', 900, 760, { n: 8 }], ['crate', 980, 770, { goods: 'tomato' }],
    figure('cook', 780, 680, 11, { child: true, arm: 'up' }),
    // the bar
    ['bottleRack', 130, 550, {}], ['barrel', 220, 540, {}, 1.2], ['worktop', 340, 540, { a: W.woodDark, top: '#79A6C6' }], ['potTree', 470, 540, { fruit: '#FFD93D' }],
    guest(250, 630, 13, { top: cream, arm: 'up', hold: 'wine-glass' }), ['serviceCounter', 230, 700, { w: 290, a: W.woodDark, top: '#79A6C6', stripe: C.marigold }],
    upon('till', 340, 646, 700), ['stool', 140, 750, {}], ['stool', 230, 750, {}], ['stool', 320, 750, {}], seated(140, 738, 15, { hat: '#4A4660' }, 751),
    seated(320, 738, 16, { dress: true }, 751), figure('waiter', 460, 690, 18), ['black-cat', 420, 770, 38],
    // the family feast
    ...[370, 450, 530, 610, 690].flatMap((x, i) => [
      ['chair', x, 902, {}], seated(x, 904, 21 + i, { child: i % 2 === 1, arm: i === 2 ? 'up' : 'down' }), upon('emptyPlate', x, 912, 956),
    ]),
    ['longBoard', 530, 956, { w: 400, a: red, legs: W.woodDark, h: 22 }], upon('cloche', 530, 934, 956), ['chair', 300, 950, {}],
    seated(300, 952, 27, { top: C.plum }), ['chair', 760, 950, {}], seated(760, 952, 28, { arm: 'up', hold: 'wine-glass' }), ['dog', 610, 1000, 42],
    // musicians, and the small tables
    guest(900, 880, 31, { arm: 'out', hold: 'accordion', hat: W.woodLight }), guest(966, 900, 32, { arm: 'out', hold: 'violin' }), ['musical-notes', 930, 812, 26, 1, 901],
    ...tableForTwo(160, 900, olive, W.wood, [33, 34]), ...tableForTwo(170, 1090, checked, W.wood, [35, 36], [{ arm: 'out', hold: 'ring' }, { arm: 'up', dress: true }]),
    ...tableForTwo(900, 1080, olive, W.wood, [37, 38], [{}, { child: true }]), figure('waiter', 420, 1090, 39), figure('waiter', 690, 1096, 40), ['floorFan', 330, 1110, { a: green }],
    ['lowWall', 256, 1200, { w: 436, a: '#F3CE8A', cap: W.tiles }], ['lowWall', 824, 1200, { w: 436, a: '#F3CE8A', cap: W.tiles }],
    ['potTree', 470, 1230, {}], ['potTree', 612, 1230, { fruit: '#FFD93D', seed: 2 }], guest(540, 1230, 41, { top: '#4A4660', arm: 'up' }),
    ['flowers', 150, 1226, {}], ['flowers', 940, 1226, { seed: 5 }], ['menuBoard', 660, 1300, {}],
    // the terrace under the vines
    ['pergola', 190, 1370, { w: 200, hue: '#8E5BB5' }, 1.3], ['pergola', 880, 1370, { w: 200, hue: '#8E5BB5' }, 1.3],
    ...tableForTwo(190, 1410, checked, green, [42, 43]), ...tableForTwo(880, 1410, checked, green, [44, 45], [{ hat: cream }]),
    ...tableForTwo(150, 1580, olive, red, [46, 0]), figure('waiter', 370, 1360, 47), ['cat', 230, 1620, 36],
    // the fountain
    ['fountain', 540, 1560, {}, 1.25], guest(396, 1560, 48, { child: true, arm: 'up', hold: 'coin' }), guest(690, 1540, 49, { arm: 'out', hold: 'camera' }),
    ['dove', 450, 1640, 26], ['dove', 490, 1656, 24], ['bird', 620, 1646, 22], ['easel', 900, 1580, {}, 1.25], guest(954, 1590, 50, { arm: 'out', hold: 'artist-palette', hat: red }),
    ['lamp', 300, 1690, {}, 1.2], ['lamp', 770, 1690, {}, 1.2],
    // the deliveries
    ['scooter', 130, 1770, {}, 1.2], ['scooter', 400, 1776, { a: red }, 1.2], ['scooter', 900, 1770, { a: '#FFD66B' }, 1.2], ['boxStack', 436, 1722, { n: 4 }, 0.9, 1777],
    figure('staff', 500, 1770, 51, { top: red, cap: green, arm: 'up' }), ['boxStack', 556, 1776, {}], guest(990, 1750, 52, { pose: 'walk' }),
    ['scooter', 700, 1890, { a: '#6FB4E8' }, 1.2], seated(716, 1850, 53, { arm: 'out', hat: cream }, 1891), ['cyclist', 240, 1890, { seed: 54 }, 1.25],
  ],
  items: serve(
    ['pizza', 'spaghetti', 'green-salad', 'soft-ice-cream', 'shortcake', 'hot-beverage'],
    [
      [300, 500, 540], [380, 500, 540], [726, 500, 540], [980, 524, 580], [400, 604], [500, 616], [630, 636], [900, 660],
      [116, 650, 700], [190, 650, 700], [290, 650, 700], [560, 704, 750], [626, 706, 750], [820, 704, 750], [230, 736, 750], [490, 780],
      [90, 810], [290, 820], [600, 810], [720, 812], [830, 830], [160, 872, 900], [410, 936, 956], [480, 936, 956],
      [580, 936, 956], [650, 936, 956], [850, 950], [990, 976], [100, 980], [230, 976], [380, 1010], [500, 1020],
      [170, 1062, 1090], [900, 1052, 1080], [590, 1090], [790, 1030], [490, 1126], [110, 1162, 1200], [260, 1162, 1200], [400, 1162, 1200],
      [700, 1162, 1200], [810, 1162, 1200], [980, 1162, 1200], [190, 1382, 1410], [880, 1382, 1410], [460, 1330], [570, 1340], [760, 1108],
      [330, 1460], [150, 1552, 1580], [470, 1572, 1560], [614, 1574, 1560], [790, 1500], [426, 834], [350, 1620], [222, 1566, 1573],
      [100, 1680], [560, 1690], [680, 1750], [542, 1590, 1560],
    ],
  ),
};
