// Writes a file that appears once it is complete, so that an interrupted run leaves no part of it: writeWhole(file, data).
const fs = require('fs');

module.exports = function writeWhole(file, data) {
  fs.writeFileSync(`${file}.new`, data);
  fs.renameSync(`${file}.new`, file);
};
