// The interface's pictures for the modes and the dealt maps.
const { item, at } = require('./art'),
  { cards } = require('./cards'),
  { rows } = require('./dealt-maps'),
  { sets, addPictures } = require('./item-sets');

const ROOM = [-120, -200, 240, 280]; // around the foot of an item
const CARD_SCALE = 0.63; // three fit above each other on a page

// White in the middle and clear at a radius of 100. The game tints and scales it.
const lightPool = `<radialGradient id="pool">${[1, 0.95, 0.72, 0.36, 0.11, 0]
  .map((alpha, i) => `<stop offset="${i / 5}" stop-color="#FFFFFF" stop-opacity="${alpha}"/>`)
  .join('')}</radialGradient><circle r="100" fill="url(#pool)"/>`;

const balloon = (look, x, y, turn) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(2.5)">${sets.balloons['party-balloon'].looks[look]}</g>`;
const icons = {
  balloons: balloon(2, -6, 58, -19) + balloon(1, 6, 58, 19) + balloon(0, 0, 50, 0),
  thief: at(-8, 62, sets.thieves.thief.looks[0], 1.85),
  cleanup: item('broom', 0, 60, 120, { flat: true }),
  hard: item('fire', 0, 60, 120, { flat: true }),
};

module.exports = function addModePictures({ picture, scene, sprite }) {
  for (const name in icons) picture('mode-' + name, icons[name], 128);
  for (const area of new Set(rows.flatMap(row => row.card ?? [])))
    scene('card-small-' + area, at(0, 0, cards['area-' + area](), CARD_SCALE), 567, 327);
  sprite('effect-light', lightPool, 1);
  addPictures((name, drawing) => sprite(name, drawing, 3, ROOM));
};
