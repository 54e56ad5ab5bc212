// Finds what gives light at night in the drawings of the things: every disc filled with the gradient 'glow' is a lamp or a
// fire, and every box in the colour of a pane is a window. A new prop that uses them lights up by itself.
const { look } = require('./map'),
  { parts } = require('./life');

const LIT_PANE = '#FFE9A6',
  DARK_PANE = '#9FD8E6';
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
