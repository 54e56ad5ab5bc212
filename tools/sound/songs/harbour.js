// A waltz on the water: thumb piano and guitar, in B flat major.
module.exports = {
  beat: 2 / 3,
  beats: 3,
  swing: 0,
  chords: {
    Bb: 'Bb2 F3 Bb3 D4 F4',
    'Eb/Bb': 'Bb2 G3 Bb3 Eb4 G4',
    Eb: 'Eb3 G3 Bb3 F4 G4',
    Gm: 'G2 F3 Bb3 D4 F4',
    Cm: 'C3 G3 Bb3 Eb4 G4',
    Dm: 'D3 F3 A3 C4 F4',
    F: 'F2 F3 A3 C4 G4',
    F7: 'F2 A3 C4 Eb4 G4',
    Fsus: 'F2 G3 Bb3 Eb4 F4',
  },
  sections: [
    {
      // intro
      chords: 'Bb Eb/Bb Bb Fsus',
      tunes: { bell: '-:3 | -:1 G5:1 F5:1 | -:3 | -:1 C6:1 -:1' },
      patterns: { harp: '0.2343 0.3432' },
      brushes: '......',
    },
    {
      // A
      chords: 'Bb Eb/Bb Bb Gm Eb Dm Cm F7',
      tunes: {
        kalimba: `D5:2 C5:.5 D5:.5 | G4:2 Bb4:1 | C5:1 D5:1 F5:1 | D5:2 -:1 |
          G5:1.5 F5:.5 Eb5:1 | F5:1.5 D5:.5 A4:1 | C5:1 Eb5:1 D5:1 | C5:2 -:1`,
      },
      patterns: { guitar: '..2.3. ..3.42', bass: '0.....' },
      brushes: 's...p.',
    },
    {
      // A'
      chords: 'Bb Eb/Bb Bb Gm Eb Cm F7 Bb',
      tunes: {
        kalimba: `D5:2 C5:.5 D5:.5 | G4:1 Bb4:1 Eb5:1 | D5:.5 F5:.5 Bb5:1 A5:1 | G5:2 F5:1 |
          G5:1.5 F5:.5 Eb5:1 | D5:1 Eb5:1 G5:1 | F5:1 C5:1 A4:1 | Bb4:2 -:1`,
        marimba: '-:3 | -:3 | F4:3 | Bb4:2 D5:1 | Eb5:2 Bb4:1 | Bb4:2 C5:1 | A4:2 Eb4:1 | D4:2 -:1',
      },
      patterns: { guitar: '..2.3. ..3.42', bass: '0..... 0...0.' },
      brushes: 's.p.p.',
    },
    {
      // B
      chords: 'Eb F Dm Gm Cm Dm Eb Fsus',
      tunes: {
        marimba:
          'G5:2 Bb5:1 | A5:2 F5:1 | F5:1 A5:1 F5:1 | D5:2 -:1 | Eb5:2 G5:1 | F5:2 D5:1 | Eb5:1 D5:1 C5:1 | F5:2 -:1',
      },
      patterns: { harp: '..2343 ..3.4.', bass: '0.....' },
      brushes: 's.....',
    },
    {
      // A
      chords: 'Bb Eb/Bb Bb Gm Eb Cm F7 Bb',
      tunes: {
        kalimba: `D5:2 C5:.5 D5:.5 | G4:2 Bb4:1 | C5:1 D5:1 F5:1 | D5:2 -:1 |
          G5:1.5 F5:.5 Eb5:1 | D5:1 C5:1 G4:1 | A4:1 C5:1 Eb5:1 | D5:2 -:1`,
        bell: '-:3 | -:2 Bb5:1 | -:3 | -:2 D6:1 | -:3 | -:3 | -:3 | -:1 F5:1 -:1',
      },
      patterns: { guitar: '..2.3. ..3.42', harp: '0..... ......', bass: '0.....' },
      brushes: 's...p.',
    },
  ],
};
