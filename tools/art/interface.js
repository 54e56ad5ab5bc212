// Writes all parts of the interface for the game: node interface.js <folder> [theme]. A theme other than Default has only
// the parts that it colours; the rest is Default's.
// pictures.json names them; lengths are in pixels of the picture, four of them go left, top, right, bottom:
//   pixelsPerUnit  2; less for large pictures
//   slice   what keeps its size when the picture is stretched; top and bottom 0: stretched in width only
//   margin  what lies outside the widget's own rectangle (shadow, lip of a pressed button, what reaches beyond the screen);
//           below 0: room inside it
//   inset   from that rectangle to where words and pictures may stand
//   pivot   the point that lies on the place of a mark or an effect
const fs = require('fs'),
  path = require('path'),
  [, , out, id = 'Default'] = process.argv;
process.env.THEME = id;
const { theme, svg, at } = require('./art'),
  U = require('./ui'),
  { cloud, marks, effects } = require('./effects'),
  store = require('./store'),
  { C } = U;
const { cards, cardClouds } = require('./cards'),
  backdrops = require('./backdrops'),
  pictures = require('./pictures'),
  maps = require('./maps');
const ZOOM = 2,
  MOST = 1024,
  parts = {};

// A face that stretches, w by h units as drawn. flat: in width only; bleed: how much of it lies beyond the screen.
function face(name, w, h, drawing, { inset = [0, 0, 0, 0], flat, bleed: [l, t, r, b] = [0, 0, 0, 0] } = {}) {
  parts[name] = { drawing, rect: [l, t, w - l - r, h - t - b], inset, stretch: flat ? 'width' : 'both' };
}
// A picture whose widget is w by h units, centred on 0, 0; without a size it is a mark or an effect with a pivot.
const picture = (name, drawing, w, h = w) => {
  parts[name] = { drawing, rect: w && [-w / 2, -h / 2, w, h] };
};
// A picture for the map, with its pivot at 0, 0 and its own pixels per unit.
const sprite = (name, drawing, zoom, room) => {
  parts[name] = { drawing, zoom, room };
};
// A picture that fills its frame, from 0, y, with one pixel per unit.
const scene = (name, drawing, w, h, y = 0) => {
  parts[name] = { drawing, frame: [0, y, w, h], rect: [0, y, w, h] };
};

const { button: lip, pressed } = theme.lip;
for (const kind in U.kinds)
  for (const state of kind === 'off' ? ['disabled'] : ['normal', 'pressed']) {
    const name = kind + (state === 'pressed' ? '-pressed' : ''),
      down = state === 'pressed' ? lip - pressed : 0;
    face('button-' + name, 160, 150, U.buttonFace(0, 0, 160, 150, kind, state), { inset: [28, down, 28, lip - down] });
    picture('round-' + name, U.roundFace(0, 0, 54, kind, state), 108);
  }
const bleed = { 'top-bar': [20, 60, 20, 0], tray: [20, 0, 20, 60], side: [60, 60, 0, 60] };
for (const name in U.faces) {
  const flat = name.startsWith('chip'),
    w = { popup: 316, tray: 300, side: 300 }[name] || 220,
    h = flat ? 76 : w,
    deep = U.faces[name][3] ?? theme.lip.card;
  face(name, w, h, U.face(name, 0, 0, w, h), { inset: [16, 16, 16, 16 + deep], flat, bleed: bleed[name] });
}
face('purse', 200, 64, U.face('chip', 0, 0, 200, 64), { inset: [62, 0, 24, 6], flat: true }); // its coin, 82 wide, stands over the left end
for (const hue in U.ribbons)
  face('ribbon-' + hue, 300, 116, U.ribbonFace(150, 0, 300, hue), { inset: [40, 0, 40, 7], flat: true });
face('track', 100, 50, U.track(0, 0, 100, 50), { inset: [5.5, 5.5, 5.5, 5.5], flat: true });
for (const hue in U.bars) face('fill-' + hue, 100, 39, U.fill(0, 0, 100, 39, hue), { flat: true });
for (const [name, color] of Object.entries({ coral: C.coral, lagoon: C.lagoon, plum: C.plum, off: C.offDeep }))
  face('badge-' + name, 70, 44, U.badgeFace(35, 22, 70, color), { inset: [11, 4, 11, 4], flat: true });
face('tab', 212, 192, U.tile(0, 0), { inset: [8, 8, 8, 16] });
for (const state of ['on', 'off', 'disabled'])
  picture('switch-' + state, at(-62, -33, U.switchTrack(0, 0, state)), 124, 66);
face('switch-knob', 80, 54, U.knob(0, 0, 80), { flat: true });
face('switch-knob-disabled', 80, 54, U.knob(0, 0, 80, true), { flat: true });
picture('tooltip-tip', U.tip(C.ink));
picture('bubble-tip', U.tip(C.paper));
for (const [name, mark, color] of [
  ['done', 'check', C.leaf],
  ['closed', 'lock', C.plum],
  ['more', 'plus', C.leaf],
  ['failed', 'close', C.coral],
])
  picture(name, U.seal(mark, color), 60);
for (const state in U.steps) picture('step-' + state, U.stepFace(state), 66);
picture('lock', U.lock(0, 0), 88);
picture('disc', U.disc(0, 0, 74), 148);
picture('news', U.news(0, 0), 34);
picture('sticker', U.sticker(0, 0), 124);
scene('ground-sky', backdrops.sky, 1080, 1920); // covers the screen
parts['ground-sky'].compressed = true;
scene('ground-paper', backdrops.paper, 500, 500); // repeats
scene('card-clouds', cardClouds, 900, 520);
scene('card-soon', cards.soon(), 900, 520);

if (id === 'Default') {
  for (const name in U.glyphs) picture('icon-' + name, U.glyph(name, 0, 0, C.white), 48);
  for (const name in pictures) picture(name, pictures[name](0, 0, 128), 128);
  for (const name in marks) picture('mark-' + name, marks[name]);
  for (const name in effects) picture('effect-' + name, effects[name]);
  for (let i = 0; i < 6; i++) picture('cloud-' + i, cloud(i));
  for (const id in maps) scene('card-' + id, cards[id](), 900, 520);
  require('./modes')({ picture, scene, sprite });
  picture('logo', U.logo(0, 0));
  require('./chests')({ picture });
  require('./shop')({ picture, scene });
  require('./sales')({ picture });
  require('./ads')({ picture });
  require('./duel')({ picture });
  require('./fest').addFestPictures(picture);
  require('./jumble-card')({ picture });
  require('./publisher')({ face, picture });
  require('./boosters')({ picture });
  require('./premium')({ picture, scene });
  require('./pickups')({ picture });
  require('./farm-pass')({ picture, scene });
  require('./races')({ picture });
  require('./daily')({ picture });
  require('./collections')({ picture });
  require('./events').addEventCards(scene, cards);
  require('./editor')({ picture });
  require('./journey')({ face, picture, scene });
  picture('start-lens', backdrops.lens());
  scene('start-top', backdrops.start(), 1080, 970);
  scene('start-bottom', backdrops.start(), 1080, 960, 960); // they overlap by 10 units
}

// The longest run of columns (or rows) that look alike may be stretched; without one, the face would show it.
function slice({ width, height, pixels }, across) {
  const seen = (i, c) => (c < 3 ? (pixels[i + c] * pixels[i + 3]) / 255 : pixels[i + 3]);
  const [n, m, step, next] = across ? [width, height, 4, width * 4] : [height, width, width * 4, 4];
  const same = (a, b) => {
    for (let j = 0, p = a * step, q = b * step; j < m; j++, p += next, q += next)
      for (let c = 0; c < 4; c++) if (Math.abs(seen(p, c) - seen(q, c)) > 3) return false;
    return true;
  };
  let best = [0, 0];
  for (let from = 0, to; from < n; from = to) {
    to = from + 1;
    while (to < n && same(from, to)) to++;
    if (to - from > best[1] - best[0]) best = [from, to];
  }
  if (best[1] - best[0] < 8) throw new Error('a face has no part that can be stretched');
  return [best[0] + 1, n - best[1] + 1];
}
const study = { both: p => [slice(p, true), slice(p, false)], width: p => [slice(p, true), [0, 0]] },
  jobs = {};
for (const name in parts) {
  const { drawing, frame, stretch, room = [-600, -500, 1400, 1000] } = parts[name],
    [x, y, w, h] = frame || (name === 'effect-rays' ? [-1000, -1000, 2000, 2000] : room); // to draw in
  jobs[name] = {
    drawing: svg(w, h, U.filters + drawing, x, y),
    zoom: parts[name].zoom ?? (frame ? 1 : ZOOM),
    most: frame ? Infinity : MOST,
    trim: !frame,
    study: study[stretch],
  };
}

store(out, jobs).then(drawn => {
  const rows = Object.entries(parts).map(([name, { rect, inset, stretch, compressed }]) => {
    const { width, height, left, top, zoom, found } = drawn[name],
      px = list => list.map(v => Math.round(v * zoom)),
      row = { name, pixelsPerUnit: zoom, compressed };
    if (stretch) {
      const [[l, r], [t, b]] = found;
      row.slice = [l, t, r, b];
    }
    if (rect) {
      const [x, y, w, h] = rect;
      row.margin = px([x - left, y - top, left + width / zoom - x - w, top + height / zoom - y - h]);
    } else row.pivot = px([-left, -top]);
    return inset ? { ...row, inset: px(inset) } : row;
  });
  fs.writeFileSync(
    path.join(out, 'pictures.json'),
    `{"loose": true, "pictures": [\n${rows.map(row => JSON.stringify(row)).join(',\n')}\n]}\n`,
  );
});
