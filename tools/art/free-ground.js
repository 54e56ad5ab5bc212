// Finds where something could stand in an area: on even ground, with little that moves over it.
const { WIDE, HIGH, drawLater } = require('./map'),
  { MOMENTS, thingsNear, paintArea } = require('./survey');

const STEP = 6, // between the places that are tried
  MARGIN = 90; // to the area's border, so that a place also suits a map of this area alone

// What lies in a box with its foot at (x, y). `scenery`: pictures of the things alone, at several moments.
function examine(x, y, { wide, high }, land, scenery) {
  const foot = (y * WIDE + x) * 4,
    [red, green, blue] = land.subarray(foot, foot + 3);
  const counts = { all: 0, covered: 0, moving: 0, uneven: 0, atFoot: 0, atTop: 0 };
  for (let v = y - high; v <= y + 4; v += 2)
    for (let u = x - wide / 2; u <= x + wide / 2; u += 2) {
      const i = (v * WIDE + u) * 4;
      let covers = 0;
      for (const pixels of scenery) covers += pixels[i + 3] > 160;
      counts.all++;
      counts.covered += covers > 0;
      counts.moving += covers > 0 && covers < scenery.length;
      counts.atFoot += covers > 0 && v > y - 8 && Math.abs(u - x) < 8;
      counts.atTop += covers > 0 && v < y - high * 0.65;
      counts.uneven +=
        v >= y - 30 &&
        Math.max(Math.abs(land[i] - red), Math.abs(land[i + 1] - green), Math.abs(land[i + 2] - blue)) > 28;
    }
  return {
    isCalm: counts.moving < counts.all * 0.06 && counts.uneven < counts.all * 0.15,
    isFootFree: !counts.atFoot,
    isTopFree: counts.atTop < counts.all * 0.02,
    covered: counts.covered / counts.all,
    isWet: blue > red + (blue > 190 ? 20 : 45) && green > red + 24, // bright blue water, or the green of a fjord
  };
}

// All such places for a box { wide, high } (even numbers): { x, y, covered, isWet, isFootFree, isTopFree }.
module.exports = async function freeGround(map, area, size) {
  const moments = [0, ...MOMENTS].map(seconds =>
    thingsNear(map, area)
      .map(t => drawLater(t, seconds))
      .join(''),
  );
  const [land, ...scenery] = await paintArea(area, [map.ground(area.y, area.y + HIGH), ...moments], 1);
  const [top, bottom] = area === map.areas[0] ? [360, HIGH - 140] : [200, HIGH - MARGIN],
    places = [];
  for (let y = top; y < bottom; y += STEP)
    for (let x = MARGIN; x < WIDE - MARGIN; x += STEP) {
      const { isCalm, ...facts } = examine(x, y, size, land, scenery);
      if (isCalm) places.push({ x, y, ...facts });
    }
  return places;
};
