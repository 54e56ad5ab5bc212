// Paints drawings on all cores: paint([{ drawing, zoom, large, most, trim, raw, study }]) answers { width, height, left, top,
// zoom, png, pixels } of each. large: the zoom for what would have more than 160,000 pixels; most: pixels that a side may
// have, else zoom is less; trim: only as large as what is painted; raw: pixels (RGBA) instead of a PNG; study: both; left,
// top: the corner, in the drawing's units.
// resvg ends the whole process when a clipped, filtered or sheer group lies two picture sizes outside: leave out what is far away.
const { Resvg } = require('@resvg/resvg-js');
const { serve, sideBySide } = require('../side-by-side');
const fontFiles = ['600SemiBold', '700Bold', '800ExtraBold'].map(weight =>
  require.resolve(`@expo-google-fonts/baloo-2/${weight}/Baloo2_${weight}.ttf`),
);

const render = (drawing, zoom) =>
  new Resvg(drawing, {
    font: { loadSystemFonts: false, fontFiles: drawing.includes('<text') ? fontFiles : [] },
    fitTo: { mode: 'zoom', value: zoom },
  }).render();

function work({ drawing, zoom = 1, large = zoom, most = Infinity, trim, raw, study }) {
  const frame = /width="\d+" height="\d+" viewBox="(\S+) (\S+) (\d+) (\d+)"/;
  let [left, top, width, height] = drawing.match(frame).slice(1).map(Number);
  if (trim) {
    const { pixels } = render(drawing, 1);
    let x0 = width,
      y0 = height,
      x1 = 0,
      y1 = 0;
    for (let y = 0, i = 3; y < height; y++)
      for (let x = 0; x < width; x++, i += 4)
        if (pixels[i] > 3) {
          if (x < x0) x0 = x;
          if (x > x1) x1 = x;
          if (y < y0) y0 = y;
          y1 = y;
        }
    x0 = Math.max(0, x0 - 1);
    y0 = Math.max(0, y0 - 1);
    width = Math.min(width, x1 + 2) - x0;
    height = Math.min(height, y1 + 2) - y0;
    left += x0;
    top += y0;
    drawing = drawing.replace(frame, `width="${width}" height="${height}" viewBox="${left} ${top} ${width} ${height}"`);
  }
  if (width * height * zoom * zoom > 160000) zoom = large;
  zoom = Math.min(zoom, Math.floor((most / Math.max(width, height)) * 20) / 20);
  const picture = render(drawing, zoom);
  return {
    width: picture.width,
    height: picture.height,
    left,
    top,
    zoom,
    png: raw ? undefined : picture.asPng(),
    pixels: raw || study ? picture.pixels : undefined,
  };
}

serve(work);

module.exports = jobs => sideBySide(__filename, jobs);
