// Wheels over the joints of the rails: a shuffle in C major, where a whistle answers the marimba.
module.exports = {
  beat: 0.55,
  beats: 4,
  swing: 0.09,
  chords: {
    C: 'C3 G3 C4 E4 A4',
    'C/E': 'E3 G3 C4 E4 G4',
    Am: 'A2 G3 C4 E4 G4',
    F: 'F2 A3 C4 F4 A4',
    Dm: 'D3 A3 C4 F4 A4',
    G: 'G2 F3 A3 D4 G4',
    Bb: 'Bb2 F3 Bb3 D4 F4',
  },
  sections: [
    {
      // The train starts: intro
      chords: 'C Bb F G',
      tunes: { kalimba: 'G5:1 E5:.5 C5:.5 -:2 | F5:1 D5:.5 Bb4:.5 -:2 | A5:1 F5:.5 C5:.5 -:2 | G5:2 -:2' },
      patterns: { guitar: '..1...2. ..1...3.', bass: '0...2...' },
      brushes: 'cc..cc..',
    },
    {
      // A
      chords: 'C C/E F C Am F Dm G',
      tunes: {
        marimba: `E5:1 G5:.5 E5:.5 A5:1 G5:1 | E5:.5 D5:.5 C5:1 -:2 | F5:1 A5:.5 F5:.5 C6:1 A5:1 | G5:2 -:2 |
          E5:.5 G5:.5 A5:1 C6:1 A5:1 | A5:.5 G5:.5 F5:1 C5:1 -:1 | D5:1 E5:.5 F5:.5 A5:1 F5:1 | G5:2 -:2`,
        flute: '-:4 | -:2 G5:.5 A5:1.5 | -:4 | -:2 E5:.5 C6:1.5 | -:4 | -:4 | -:4 | -:2 D5:.5 G5:1.5',
      },
      patterns: { guitar: '..x...x.', bass: '0...2...' },
      brushes: 'cc.pcc.p',
    },
    {
      // A'
      chords: 'C C/E F C Am F G C',
      tunes: {
        marimba: `E5:1 G5:.5 E5:.5 A5:1 G5:1 | E5:.5 D5:.5 C5:1 E5:1 -:1 | F5:1 A5:.5 F5:.5 C6:1 A5:1 | G5:1.5 E5:.5 C5:1 -:1 |
          C6:1 A5:.5 G5:.5 E5:1 G5:1 | A5:1 G5:.5 F5:.5 C5:1 A4:1 | D5:1 F5:.5 D5:.5 A5:1 G5:1 | C5:3 -:1`,
        kalimba: '-:4 | -:4 | -:4 | -:4 | -:4 | -:4 | -:4 | -:1 G5:.5 E5:.5 A5:1 G5:1',
      },
      patterns: { guitar: '..x...x.', harp: '0....... 4...3...', bass: '0...2...' },
      brushes: 'cc.pcc.p',
    },
    {
      // The country goes by: B
      chords: 'F F C/E C Bb F Dm G',
      tunes: {
        flute: `A5:3 G5:1 | F5:2 C5:1 -:1 | G5:3 E5:1 | C5:2 -:2 |
          D5:2 F5:1 Bb5:1 | A5:3 F5:1 | F5:2 D5:1 F5:1 | G5:3 -:1`,
        harp: '-:4 | -:2 A4:1 F5:1 | -:4 | -:2 E5:1 G5:1 | -:4 | -:4 | A4:2 F4:2 | D5:2 -:2',
      },
      patterns: { guitar: '1.2.3.4. 1.3.4.3.', bass: '0.......' },
      brushes: 'c...c...',
    },
    {
      // A tunnel: C
      chords: 'Am Am F F Dm Dm Bb G',
      tunes: {
        kalimba: `A4:.5 C5:.5 E5:.5 G5:.5 A5:1 -:1 | -:4 | A4:.5 C5:.5 F5:.5 G5:.5 A5:1 -:1 | -:4 |
          D5:.5 F5:.5 A5:.5 C6:.5 D6:1 -:1 | -:4 | D6:1 Bb5:.5 F5:.5 D5:1 -:1 | G5:.5 A5:.5 G5:1 -:2`,
        marimba: `-:4 | -:1 E5:.5 C5:.5 A4:1 -:1 | -:4 | -:1 F5:.5 C5:.5 A4:1 -:1 |
          -:4 | -:1 F5:.5 D5:.5 A4:1 -:1 | -:4 | -:4`,
      },
      patterns: { bass: '0...0.2. 0...4.2.' },
      brushes: 'cc..cc..',
    },
    {
      // A
      chords: 'C C/E F C Am F G C',
      tunes: {
        marimba: `E5:1 G5:.5 E5:.5 A5:1 G5:1 | E5:.5 D5:.5 C5:1 -:2 | F5:1 A5:.5 F5:.5 C6:1 A5:1 | G5:2 -:2 |
          E5:.5 G5:.5 A5:1 C6:1 G5:1 | F5:.5 A5:.5 G5:.5 F5:.5 C5:1 -:1 | D5:1 F5:.5 D5:.5 G4:1 D5:1 | C5:3 -:1`,
        flute: '-:4 | -:2 G5:1 E5:1 | -:4 | -:2 C5:1 E5:1 | -:4 | -:4 | -:4 | -:2 G5:2',
      },
      patterns: { guitar: '..x...x.', bass: '0...2...' },
      brushes: 'cc.pcc.p',
    },
  ],
};
