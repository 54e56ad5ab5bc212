// A stroll: marimba and guitar, in F major.
module.exports = {
  beat: 0.62,
  beats: 4,
  swing: 0.035,
  chords: {
    F: 'F2 A3 C4 D4 G4',
    Dm: 'D3 A3 C4 F4 A4',
    Bb: 'Bb2 Bb3 D4 F4 G4',
    C: 'C3 G3 C4 D4 E4',
    Am: 'A2 G3 C4 E4 G4',
    Gm: 'G2 Bb3 D4 F4 G4',
    C7: 'C3 Bb3 D4 E4 G4',
    Csus: 'C3 Bb3 C4 F4 G4',
  },
  sections: [
    {
      // intro
      chords: 'Bb F Bb Csus',
      tunes: { kalimba: '-:4 | -:2 A5:.5 G5:.5 C5:1 | -:4 | -:2 G5:1 -:1' },
      patterns: { guitar: '1.23.4.3 1.32.4.3', bass: '0.......' },
      brushes: '....s...',
    },
    {
      // A
      chords: 'F Dm Bb C Am Dm Gm C',
      tunes: {
        marimba: `C5:.5 D5:.5 G5:2 A5:.5 F5:.5 | E5:1.5 F5:.5 D5:1 -:1 | Bb4:.5 D5:.5 F5:1.5 G5:.5 D5:1 | E5:2 C5:1 -:1 |
          C5:.5 E5:.5 G5:2 A5:.5 E5:.5 | F5:1.5 E5:.5 D5:1 A4:1 | Bb4:1 D5:1 F5:1.5 D5:.5 | E5:.5 D5:.5 G4:2 -:1`,
      },
      patterns: { guitar: '..23.4.3 ..32.4.2', bass: '0.....0. 0...0...' },
      brushes: 's.p...p.',
    },
    {
      // A'
      chords: 'F Dm Bb C Am Gm C7 F',
      tunes: {
        marimba: `C5:.5 D5:.5 G5:1.5 F5:.5 A5:1 | A5:.5 F5:.5 E5:1 D5:1 -:1 | D5:.5 F5:.5 G5:1.5 F5:.5 D5:1 | E5:1.5 D5:.5 G5:1 -:1 |
          E5:.5 G5:.5 C6:2 A5:1 | Bb5:1.5 A5:.5 F5:1 D5:1 | E5:1 G5:1 D5:1 E5:1 | F5:3 -:1`,
        bell: '-:4 | -:3 A5:1 | -:4 | -:3 C6:1 | -:4 | -:4 | -:4 | -:1 C6:1 A5:1 -:1',
      },
      patterns: { guitar: '..23.4.3 ..32.4.2', harp: '1...3... 2.......', bass: '0.....0. 0...0...' },
      brushes: 's.p.s.p.',
    },
    {
      // B
      chords: 'Bb C Am Dm Gm Am Bb Csus',
      tunes: {
        harp: `D5:1 F5:1 A5:2 | G5:1.5 F5:.5 E5:2 | C5:1 E5:1 G5:2 | F5:1.5 E5:.5 D5:1 -:1 |
          Bb4:1 D5:1 F5:1.5 D5:.5 | E5:2 C5:1 A4:1 | D5:1 C5:.5 D5:.5 F5:1 G5:1 | G5:2 -:2`,
      },
      patterns: { marimba: 'x...2.3. x...3.2.', bass: '0....... 0.....0.' },
      brushes: 's...s...',
    },
    {
      // A
      chords: 'F Dm Bb C Am Gm C7 F',
      tunes: {
        marimba: `C5:.5 D5:.5 G5:2 A5:.5 F5:.5 | E5:1.5 F5:.5 D5:1 -:1 | Bb4:.5 D5:.5 F5:1.5 G5:.5 D5:1 | E5:2 C5:1 -:1 |
          C5:.5 E5:.5 G5:2 E5:1 | D5:1.5 F5:.5 D5:1 Bb4:1 | C5:1 E5:1 D5:1 G4:1 | A4:3 -:1`,
        kalimba: '-:4 | -:2 A5:1 F5:1 | -:4 | -:2 G5:1 C6:1 | -:4 | -:4 | -:4 | -:1 F5:1 C5:1 G4:1',
      },
      patterns: { guitar: '..23.4.3 ..32.4.2', bass: '0.....0. 0...0...' },
      brushes: 's.p...p.',
    },
  ],
};
