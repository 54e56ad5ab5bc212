// The ring round the progress chest. It is white, and the template tints it.
const { C, circle } = require('./art');

module.exports = ({ picture }) => {
  picture('chest-ring', circle(0, 0, 43, 'none', `stroke="${C.white}" stroke-width="10"`), 96);
};
