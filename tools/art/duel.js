// The countries' flags, and the pictures of the duel.
const flags = require('@iconify-json/circle-flags/icons.json'),
  { Countries } = require('../../content/countries/Countries.json'),
  { C, item, at, box, circle, shape, line } = require('./art'),
  avatars = require('./avatars');

const FLAG = 64;
const flag = name => at(-FLAG / 2, -FLAG / 2, flags.icons[name].body, FLAG / flags.width);

// Two rivals and a cup between them. The card's tile gives the background.
function duelCard() {
  const rival = (x, name) => circle(x, 16, 78, '#3B2A5544') + circle(x, 10, 78, '#FFF9EC') + avatars[name](x, 10, 140);
  return rival(-122, 'avatar-0') + rival(122, 'avatar-1') + item('trophy', 0, 82, 160, { flat: true });
}

const unknownPlayer =
  '<clipPath id="unknown"><circle r="64"/></clipPath><g clip-path="url(#unknown)">' +
  box(-64, -64, 128, 128, 0, C.plumLight) +
  circle(0, -2, 29, C.plum) +
  shape('M-44 68Q-44 32 0 32T44 68Z', C.plum) +
  line('M-9-10Q-8-19 1-19T10-10Q10-5 1-1V3M1 13v.1', '#FFFFFF', 6) +
  '</g>';

module.exports = ({ picture }) => {
  for (const { CountrySprite } of Countries.Countries)
    picture(CountrySprite, flag(CountrySprite.replace('flag-', '')), FLAG);
  picture('duel-card', duelCard(), 400, 190);
  picture('duel-unknown', unknownPlayer, 128);
};
