// Finds what gives light at night in the drawings of the things: every disc filled with the gradient 'glow' is a lamp or a
// fire, and every box in the colour of a pane is a window. A new prop that uses them lights up by itself.
const { look } = require('./map'),
  { parts } = require('./life');

const LIT_PANE = '#FFE9A6',
  DARK_PANE = '#9FD8E6';
// Things that show no lamp by day but shine at night: [x, y, radius, strength], relative to the foot.
const NIGHT_ONLY = {
  palmHut: [-28, -66, 62, 0.9],
  beachHut: [0, -46, 66, 0.8],
  tent: [-3, -24, 60, 0.85],
  safariTent: [0, -34, 66, 0.85],
  caravan: [0, -56, 70, 0.8],
  greenhouse: [0, -50, 90, 0.6],
  lookout: [0, -150, 70, 0.8],
  guardTower: [0, -104, 76, 0.85],
  minibus: [0, -56, 78, 0.75],
  yacht: [0, -18, 60, 0.7],
  buoy: [0, -30, 36, 0.8],
  glassBoat: [0, -34, 104, 0.85],
  seaplane: [0, -44, 70, 0.7],
  clam: [0, -36, 74, 0.9],
  wreck: [0, -50, 110, 0.55],
  jellyfish: [0, -22, 50, 0.7],
};
const nightOnly = ([x, y, radius, strength] = []) => (radius ? [{ x, y, radius, strength }] : []);

const travels = life => life && (life.at || ['follow', 'ride', 'spin', 'drift'].includes(life.kind));

// Lights { x, y, radius, strength } of a drawing, relative to its foot. Turns are small and are ignored.
function lightsIn(drawing) {
  const lights = [],
    frames = [{ x: 0, y: 0, across: 1, down: 1 }];
  for (const [tag, name] of drawing.matchAll(/<(\/g|g|circle|rect)\b[^>]*>/g)) {
    const frame = frames[frames.length - 1],
      text = key => tag.match(new RegExp(` ${key}="([^"]*)"`))?.[1],
      number = key => Number(text(key));
    const add = (x, y, radius, more) =>
      lights.push({ x: frame.x + x * frame.across, y: frame.y + y * frame.down, radius: radius * frame.down, ...more });
    if (name === '/g') frames.pop();
    else if (name === 'g') {
      const pair = word =>
        tag
          .match(new RegExp(`${word}\\(([^)]*)\\)`))?.[1]
          .split(/[ ,]+/)
          .map(Number) ?? [];
      const [x = 0, y = 0] = pair('translate'),
        [across = 1, down = across] = pair('scale');
      frames.push({
        x: frame.x + x * frame.across,
        y: frame.y + y * frame.down,
        across: frame.across * across,
        down: frame.down * down,
      });
    } else if (name === 'circle' && text('fill') === 'url(#glow)') {
      add(number('cx'), number('cy'), 22 + number('r') * 1.9, { strength: number('r') < 12 ? 0.45 : 0.95 });
    } else if (name === 'rect' && [LIT_PANE, DARK_PANE].includes(text('fill'))) {
      const [width, height] = [number('width'), number('height')];
      add(number('x') + width / 2, number('y') + height / 2, 10 + Math.max(width, height) * 0.9, {
        strength: 1,
        isOptional: text('fill') === DARK_PANE,
      });
    }
  }
  return lights;
}

// The lights of an area in map units. Light adds up, so one that lies deep inside a larger one is left out.
module.exports = function lightsOf(map, areaId) {
  const all = map.things
    .filter(t => t.area === areaId)
    .flatMap(t =>
      parts(look(t))
        .filter(([, life]) => !travels(life))
        .flatMap(([drawing]) => lightsIn(drawing))
        .concat(nightOnly(NIGHT_ONLY[t.kind]))
        .map(light => ({
          ...light,
          x: t.x + light.x * t.scale * (t.flip ? -1 : 1),
          y: t.y + light.y * t.scale,
          radius: Math.abs(light.radius) * t.scale,
        })),
    )
    .filter((light, i) => !light.isOptional || i % 3); // not everybody is at home
  const kept = [];
  for (const light of all.sort((a, b) => b.radius - a.radius))
    if (!kept.some(other => Math.hypot(other.x - light.x, other.y - light.y) < other.radius * 0.6)) kept.push(light);
  return kept;
};
