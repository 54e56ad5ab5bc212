// An evening on the veranda: fingerpicked guitar and a thumb piano that takes its time, in B flat major.
module.exports = {
  beat: 0.74,
  beats: 4,
  swing: 0.05,
  chords: {
    Bb: 'Bb2 F3 Bb3 D4 F4',
    'Bb/D': 'D3 F3 Bb3 D4 F4',
    Dm: 'D3 F3 A3 C4 F4',
    Eb: 'Eb3 G3 Bb3 Eb4 G4',
    F: 'F2 A3 C4 F4 G4',
    Fsus: 'F2 G3 Bb3 C4 F4',
    Gm: 'G2 G3 Bb3 D4 F4',
    Cm: 'C3 G3 Bb3 Eb4 G4',
  },
  sections: [
    {
      // intro
      chords: 'Bb Eb Bb Fsus',
      tunes: { harp: '-:4 | -:2 F5:1 D5:1 | -:4 | -:2 C5:1 F5:1' },
      patterns: { guitar: '0.2.3.4. 0.2.4.3.' },
      brushes: '........',
    },
    {
      // A
      chords: 'Bb Dm Eb F Gm Dm Cm Fsus',
      tunes: {
        kalimba: `F5:1.5 D5:.5 C5:1 D5:1 | A4:2 -:1 C5:1 | Bb4:1.5 D5:.5 G5:1 F5:1 | C5:3 -:1 |
          D5:1.5 F5:.5 Bb5:1 A5:1 | F5:2 -:1 D5:1 | Eb5:1.5 D5:.5 C5:1 G4:1 | C5:3 -:1`,
      },
      patterns: { guitar: '..2.3.4. ..2.4.3.', bass: '0.......' },
      brushes: '....s...',
    },
    {
      // A'
      chords: 'Bb Dm Eb F Gm Cm F Bb',
      tunes: {
        kalimba: `F5:1.5 D5:.5 C5:1 D5:1 | A4:2 C5:1 F5:1 | G5:1.5 F5:.5 D5:1 Bb4:1 | C5:3 -:1 |
          D5:1 G5:1 Bb5:1.5 A5:.5 | G5:1 Eb5:1 D5:1 C5:1 | A4:1 C5:1 F5:1 C5:1 | Bb4:3 -:1`,
        flute: '-:4 | -:4 | -:4 | -:1 A4:1 C5:1 F5:1 | G5:3 -:1 | -:4 | -:4 | -:1 D5:1 F5:1 D5:1',
      },
      patterns: { guitar: '..2.3.4. ..2.4.3.', bass: '0.....2.' },
      brushes: 's...s.p.',
    },
    {
      // B
      chords: 'Eb F Dm Gm Eb Bb/D Cm F',
      tunes: {
        flute: `G5:3 F5:1 | A5:2 F5:1 -:1 | F5:3 D5:1 | D5:2 Bb4:1 -:1 |
          G5:2 F5:1 Eb5:1 | F5:2 D5:1 Bb4:1 | C5:2 Eb5:1 D5:1 | C5:3 -:1`,
        kalimba: '-:4 | -:3 C6:1 | -:4 | -:2 G5:1 D5:1 | -:4 | -:4 | -:4 | -:1 F5:1 A5:1 C6:1',
      },
      patterns: { harp: '0.2.4.3. 0.3.4.2.', bass: '0.......' },
      brushes: 's.......',
    },
    {
      // A
      chords: 'Bb Dm Eb F Gm Cm F Bb',
      tunes: {
        marimba: `F5:1.5 D5:.5 C5:1 D5:1 | A4:2 -:1 C5:1 | Bb4:1.5 D5:.5 G5:1 F5:1 | C5:3 -:1 |
          D5:1.5 F5:.5 Bb5:1 G5:1 | Eb5:1 G5:1 D5:1 C5:1 | F4:1 A4:1 C5:1 D5:1 | Bb4:3 -:1`,
        harp: '-:4 | -:2 F5:1 A5:1 | -:4 | -:2 A5:1 F5:1 | -:4 | -:4 | -:4 | -:1 F5:1 D5:1 Bb4:1',
      },
      patterns: { guitar: '..2.3.4. ..2.4.3.', bass: '0.......' },
      brushes: '....s...',
    },
  ],
};
