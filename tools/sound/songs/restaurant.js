// Lunch is served: a bossa nova for a squeezebox, guitar and marimba, in F major with late chords.
module.exports = {
  beat: 0.49,
  beats: 4,
  swing: 0,
  chords: {
    F: 'F2 E3 A3 C4 G4',
    Dm: 'D3 F3 C4 F4 A4',
    Gm: 'G2 F3 Bb3 D4 F4',
    C: 'C3 E3 Bb3 D4 G4',
    Am: 'A2 G3 C4 E4 G4',
    Bb: 'Bb2 F3 A3 D4 F4',
    Eb: 'Eb3 G3 Bb3 D4 F4',
  },
  sections: [
    {
      // The table is laid: intro
      chords: 'F Dm Gm C',
      tunes: { marimba: '-:4 | -:2.5 A4:.5 C5:.5 E5:.5 | D5:2 -:2 | -:2.5 E5:.5 G5:.5 A5:.5' },
      patterns: { guitar: 'x..x..x. ..x..x..', bass: '0..20..2' },
      brushes: 's..ps..p',
    },
    {
      // A
      chords: 'F Dm Gm C Am Dm Gm C',
      tunes: {
        squeezebox: `-:.5 C5:.5 E5:1 G5:1.5 A5:.5 | F5:2.5 -:1.5 | -:.5 Bb4:.5 D5:1 F5:1.5 G5:.5 | E5:2.5 -:1.5 |
          -:.5 E5:.5 G5:1 C6:1.5 A5:.5 | F5:1 E5:.5 D5:1 A4:1.5 | Bb4:.5 D5:1 F5:1 A5:1.5 | G5:2.5 -:1.5`,
        marimba: '-:4 | -:2 A5:.5 F5:.5 D5:1 | -:4 | -:2 G5:.5 E5:.5 D5:1 | -:4 | -:4 | -:4 | -:2 D5:.5 E5:.5 G5:1',
      },
      patterns: { guitar: 'x..x..x. ..x..x..', bass: '0..20..2' },
      brushes: 's..ps..p',
    },
    {
      // A'
      chords: 'F Dm Gm C Am Dm Gm F',
      tunes: {
        squeezebox: `-:.5 C5:.5 E5:1 G5:1.5 A5:.5 | F5:2.5 -:1.5 | -:.5 Bb4:.5 D5:1 F5:1.5 G5:.5 | E5:2.5 -:1.5 |
          -:.5 G5:.5 A5:1 C6:1.5 G5:.5 | A5:1 F5:.5 D5:1 F5:1.5 | D5:.5 F5:1 Bb4:1 D5:1.5 | C5:2.5 -:1.5`,
        harp: '-:4 | -:2 D5:1 A5:1 | -:4 | -:2 Bb5:1 G5:1 | -:4 | -:4 | -:4 | -:1.5 A4:.5 C5:.5 E5:.5 G5:1',
      },
      patterns: { guitar: 'x..x..x. ..x..x..', bass: '0..20..2' },
      brushes: 's..ps..p',
    },
    {
      // The cook hums: B
      chords: 'Bb Bb Am Dm Gm Eb C C',
      tunes: {
        marimba: `D5:1 F5:.5 A5:1 F5:.5 D5:1 | C5:1.5 D5:.5 -:2 | E5:1 G5:.5 C6:1 G5:.5 E5:1 | D5:1.5 F5:.5 -:2 |
          D5:1 G5:.5 Bb5:1 A5:.5 G5:1 | F5:1.5 G5:1.5 D5:1 | E5:1 D5:.5 G5:1 E5:.5 D5:1 | C5:2 -:2`,
        bell: '-:4 | -:2.5 F6:1.5 | -:4 | -:2.5 A5:1.5 | -:4 | -:4 | -:4 | -:2 G5:.5 A5:.5 C6:1',
      },
      patterns: { guitar: '.x..x.x. x..x..x.', bass: '0...2...' },
      brushes: 's...s..p',
    },
    {
      // Coffee: C
      chords: 'Gm C Am Dm Gm C F F',
      tunes: {
        squeezebox: 'D5:3 F5:1 | E5:3 -:1 | G5:3 E5:1 | F5:3 -:1 | Bb5:3 A5:1 | G5:2 E5:1 D5:1 | C5:4 | -:4',
        kalimba: '-:4 | -:2 A5:1 D5:1 | -:4 | -:2 A5:1 E5:1 | -:4 | -:4 | -:2 G5:1 A5:1 | C6:2 -:2',
      },
      patterns: { harp: '1.2.3.4. 1.3.2.4.', bass: '0.......' },
      brushes: '....s...',
    },
    {
      // A
      chords: 'F Dm Gm C Am Dm Gm F',
      tunes: {
        marimba: `-:.5 C5:.5 E5:1 G5:1.5 A5:.5 | F5:2.5 -:1.5 | -:.5 Bb4:.5 D5:1 F5:1.5 G5:.5 | E5:2.5 -:1.5 |
          -:.5 E5:.5 G5:1 C6:1.5 A5:.5 | F5:1 E5:.5 D5:1 A4:1.5 | Bb4:.5 D5:1 F5:1 D5:1.5 | C5:2.5 -:1.5`,
        squeezebox: '-:4 | -:2 D5:1 F5:1 | -:4 | -:2 D5:1 Bb4:1 | C5:4 | -:4 | -:4 | -:1.5 E5:2.5',
      },
      patterns: { guitar: 'x..x..x. ..x..x..', bass: '0..20..2' },
      brushes: 's..ps..p',
    },
  ],
};
