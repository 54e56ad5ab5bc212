// Pictures of the level editor, and the shapes of the masks other than the round one.
const { C, circle, box, shape, line } = require('./art');

const WHITE = '#FFFFFF',
  stroke = d => line(d, WHITE, 6.5),
  ring = (r, color, width) => circle(0, 0, r, 'none', `stroke="${color}" stroke-width="${width}"`);

const icons = {
  undo: stroke('M-8-19L-19-8L-8 3M-18-8H6a13 13 0 0 1 0 26H-6'),
  redo: stroke('M8-19L19-8L8 3M18-8H-6a13 13 0 0 0 0 26H6'),
  save: stroke('M0-19V6M-11-4L0 7L11-4M-19 8V19H19V8'),
  folder: stroke('M-20-15H-7L-2-8H20V17H-20Z'),
  bin: stroke('M-18-12H18M-6-19H6M-13-11L-11 20H11L13-11'),
  eye: stroke('M-22 0Q0-26 22 0Q0 26-22 0Z') + circle(0, 0, 6, WHITE),
  info: stroke('M0-3V17') + circle(0, -15, 4.5, WHITE),
  menu: stroke('M-17-13H17M-17 0H17M-17 13H17'),
  minus: stroke('M-16 0H16'),
};

// Each is one world unit wide, like the round one.
const masks = { box: box(-50, -50, 100, 100, 0, WHITE), half: shape('M-50 25a50 50 0 0 1 100 0Z', WHITE) };

const marker = color => ring(50, C.ink, 9) + ring(50, color, 5);
const pin = 'M0 0L-21-27H-9V-52H9V-27H21Z';

module.exports = ({ picture }) => {
  for (const name in icons) picture('icon-' + name, icons[name], 48);
  for (const name in masks) picture('mask-' + name, masks[name]);
  picture('editor-circle', marker(WHITE));
  picture('editor-circle-special', marker(C.marigold));
  picture('editor-pointer', line(pin, WHITE, 10) + shape(pin, C.coral));
  picture(
    'editor-generic',
    circle(0, 0, 30, C.plum) +
      ring(30, WHITE, 5) +
      line('M-9-8a9 9 0 1 1 13 8Q0 2 0 6', WHITE, 6) +
      circle(0, 17, 4, WHITE),
  );
};
