// What the boosters show on a map: the parts of the compass, the lantern's light and the dart.
const { C, circle, shape, line, at } = require('./art');

const ring = (r, width, color, more = '') =>
    circle(0, 0, r, 'none', `stroke="${color}" stroke-width="${width}" ${more}`),
  turned = (degrees, body) => `<g transform="rotate(${degrees})">${body}</g>`,
  around = (count, draw) => [...Array(count)].map((_, i) => turned((i * 360) / count, draw(i))).join('');

const compassCase =
  circle(2, 8, 133, 'url(#soft)', 'opacity=".5"') +
  circle(0, 6, 116, C.marigoldDeep) +
  circle(0, 0, 116, C.marigold) +
  line('M-96-48A107 107 0 0 1 20-105', C.marigoldLight, 8) +
  circle(0, 0, 99, C.marigoldDeep) +
  circle(0, 0, 95, C.sand) +
  circle(0, 3, 92, C.paper) +
  around(24, i => (i % 6 ? line('M0-87V-80', C.line, 3) : line('M0-87V-74', C.inkSoft, 5)));

const rose =
  ring(52, 2.5, C.line) +
  turned(
    45,
    around(4, () => shape('M0-58L10 0H-10Z', C.sand)),
  ) +
  around(4, () => shape('M0-70L13 0H0Z', C.line) + shape('M0-70L-13 0H0Z', C.sand));

// It points up.
const needle =
  shape('M0-102L22 0L0 74L-22 0Z', C.white, `stroke="${C.white}" stroke-width="8" stroke-linejoin="round"`) +
  shape('M0-102L-22 0H0Z', C.coral) +
  shape('M0-102L22 0H0Z', C.coralDeep) +
  shape('M0 74L-22 0H0Z', C.lagoon) +
  shape('M0 74L22 0H0Z', C.lagoonDeep);

// The glint of the glass, and the cap on the needle's axis.
const front =
  shape('M-80-22A83 83 0 0 1 10-82Q-52-68-80-22Z', C.white, 'opacity=".75"') +
  circle(0, 2, 14, C.marigoldDeep) +
  circle(0, 0, 13, C.marigold) +
  circle(-4, -4, 4, C.white);

const light =
  '<radialGradient id="lantern-light"><stop offset="0" stop-color="#FFE9A0" stop-opacity=".3"/>' +
  '<stop offset=".55" stop-color="#FFD064" stop-opacity=".42"/><stop offset=".8" stop-color="#FFAE34" stop-opacity=".8"/>' +
  '<stop offset="1" stop-color="#FF9A2A" stop-opacity="0"/></radialGradient>' +
  circle(0, 0, 64, 'url(#lantern-light)');

// Its tip is at 0, 0, and its flights point to the upper right.
const flights = 'M0-78L24-106V-136L0-120L-24-136V-106Z',
  dart = turned(
    41,
    line('M0-6V-80', C.white, 12) +
      line('M0-34V-62', C.white, 23) +
      shape(flights, C.white, `stroke="${C.white}" stroke-width="9" stroke-linejoin="round"`) +
      line('M0-2V-84', C.inkSoft, 5) +
      line('M0-34V-62', C.marigold, 15) +
      line('M-6-42H6M-6-54H6', C.marigoldDeep, 3) +
      shape(flights, C.lagoon) +
      shape('M0-78L24-106V-136L0-120Z', C.lagoonDeep) +
      line('M0-76V-122', C.lagoonLight, 4),
  );

// The compass is drawn at the size at which it is shown, which is one pixel for each of its units.
const half = drawing => at(0, 0, drawing, 0.5);

module.exports = ({ picture }) => {
  picture('booster-compass-case', half(compassCase), 135);
  picture('booster-compass-rose', half(rose), 85);
  picture('booster-compass-needle', half(needle), 30, 110);
  picture('booster-compass-front', half(front), 100);
  picture('booster-light', light, 128);
  picture('booster-dart', dart);
};
