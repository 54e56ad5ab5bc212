// Snow falls past a lit window: a music box and a harp rock in six eighths, from D minor towards F major.
module.exports = {
  beat: 0.68,
  beats: 3,
  swing: 0,
  chords: {
    Dm: 'D3 A3 D4 F4 A4',
    C: 'C3 G3 C4 E4 G4',
    Bb: 'Bb2 F3 Bb3 D4 F4',
    F: 'F2 F3 A3 C4 F4',
    Gm: 'G2 G3 Bb3 D4 G4',
    Am: 'A2 G3 C4 E4 A4',
    Asus: 'A2 G3 A3 D4 E4',
  },
  sections: [
    {
      // intro
      chords: 'Dm Bb Dm Asus',
      tunes: { bell: '-:3 | -:1.5 A5:1 F5:.5 | D5:3 | -:1.5 E5:1 A5:.5' },
      patterns: { harp: '012343 013432' },
      brushes: 'j.....',
    },
    {
      // A
      chords: 'Dm C Bb F Gm Dm Bb Am',
      tunes: {
        box: `D5:1 E5:.5 F5:1 A5:.5 | G5:1.5 E5:1.5 | F5:1 D5:.5 Bb4:1 D5:.5 | C5:2.5 -:.5 |
          Bb4:1 D5:.5 G5:1 F5:.5 | A5:1.5 F5:1.5 | D5:1 E5:.5 F5:1 D5:.5 | E5:2.5 -:.5`,
      },
      patterns: { harp: '0.2343 0.3432', bass: '0.....' },
      brushes: 'j..j..',
    },
    {
      // A'
      chords: 'Dm C Bb F Gm Dm Am Dm',
      tunes: {
        box: `D5:1 E5:.5 F5:1 A5:.5 | G5:1 A5:.5 C6:1.5 | D6:1 C6:.5 A5:1 F5:.5 | A5:2.5 -:.5 |
          Bb5:1 A5:.5 G5:1 D5:.5 | F5:1 E5:.5 D5:1.5 | C5:1 E5:.5 G5:1 E5:.5 | D5:2.5 -:.5`,
        guitar: '-:3 | E4:1.5 G4:1.5 | F4:3 | C5:1 A4:.5 F4:1.5 | D4:3 | D4:1.5 F4:1.5 | E4:3 | F4:1.5 A4:1.5',
      },
      patterns: { harp: '0.2343 0.3432', bass: '0..2..' },
      brushes: 'j.jj.j',
    },
    {
      // The clouds open: B
      chords: 'F C Gm Dm Bb F Gm C',
      tunes: {
        flute: `A5:1.5 C6:1 A5:.5 | G5:2.5 -:.5 | Bb5:1.5 A5:1 G5:.5 | A5:1 F5:.5 D5:1.5 |
          D5:1 F5:.5 A5:1.5 | A5:1 G5:.5 F5:1.5 | G5:1 F5:.5 D5:1 Bb4:.5 | C5:2.5 -:.5`,
        box: '-:3 | -:1.5 E6:1 C6:.5 | -:3 | -:3 | -:3 | -:1.5 C6:1 A5:.5 | -:3 | -:1 G5:.5 C6:1.5',
      },
      patterns: { guitar: '0.2343 0.3432', bass: '0.....' },
      brushes: 'j..j..',
    },
    {
      // Footprints: C
      chords: 'Bb F Gm Dm Bb F Gm Asus',
      tunes: {
        kalimba: `F5:1 -:.5 D5:1 -:.5 | C5:1 -:.5 A4:1 -:.5 | Bb4:1 -:.5 D5:1 -:.5 | A4:2 -:1 |
          D5:1 -:.5 F5:1 -:.5 | A5:1 -:.5 F5:1 -:.5 | G5:1 F5:.5 D5:1 -:.5 | E5:2 -:1`,
        bell: '-:3 | -:1.5 F6:1.5 | -:3 | -:1.5 D6:1.5 | -:3 | -:1.5 C6:1.5 | -:3 | -:1.5 A5:1.5',
      },
      patterns: { bass: '0..2..' },
      brushes: 'j.....',
    },
    {
      // A
      chords: 'Dm C Bb F Gm Dm Am Dm',
      tunes: {
        box: `D5:1 E5:.5 F5:1 A5:.5 | G5:1.5 E5:1.5 | F5:1 D5:.5 Bb4:1 D5:.5 | C5:2.5 -:.5 |
          Bb4:1 D5:.5 G5:1 F5:.5 | A5:1 F5:.5 D5:1.5 | E5:1 C5:.5 A4:1 E5:.5 | D5:2.5 -:.5`,
        flute: '-:3 | -:3 | -:3 | -:1.5 F5:1.5 | G5:3 | F5:3 | E5:2 G5:1 | A5:2.5 -:.5',
      },
      patterns: { harp: '0.2343 0.3432', bass: '0.....' },
      brushes: 'j..j..',
    },
  ],
};
