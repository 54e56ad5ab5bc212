// Sun on the lagoon: steel pan over a strummed guitar, three and three and two, in F major.
module.exports = {
  beat: 0.585,
  beats: 4,
  swing: 0,
  chords: {
    F: 'F2 C4 F4 A4 C5',
    Bb: 'Bb2 D4 F4 Bb4 D5',
    C: 'C3 C4 E4 G4 Bb4',
    Csus: 'C3 C4 F4 G4 Bb4',
    Dm: 'D3 D4 F4 A4 C5',
    Gm: 'G2 D4 G4 Bb4 D5',
    Am: 'A2 C4 E4 G4 C5',
  },
  sections: [
    {
      // intro
      chords: 'F Bb F Csus',
      tunes: { pan: '-:4 | -:2.5 F5:.5 A5:1 | C6:1.5 A5:2.5 | -:4' },
      patterns: { guitar: 'x..x..x.', bass: '0.....2.' },
      brushes: 'h.hhh.hh',
    },
    {
      // A
      chords: 'F F Bb F Bb F C F',
      tunes: {
        pan: `A5:1.5 G5:1.5 F5:1 | C5:1.5 F5:1.5 A5:1 | D6:1.5 C6:1.5 Bb5:1 | A5:2.5 -:1.5 |
          D5:.5 F5:.5 G5:.5 Bb5:1 F5:1.5 | A5:1.5 F5:1.5 C5:1 | E5:.5 G5:1 E5:.5 D5:1 E5:1 | F5:2.5 -:1.5`,
        marimba: '-:4 | -:4 | -:4 | -:1.5 C5:.5 F5:1 C5:1 | -:4 | -:4 | -:4 | -:1.5 A4:.5 C5:1 F5:1',
      },
      patterns: { guitar: 'x..x..x.', bass: '0..2..3.' },
      brushes: 'h.hhh.hh',
    },
    {
      // A'
      chords: 'F Dm Gm C F Dm C F',
      tunes: {
        pan: `A5:1.5 G5:1.5 F5:1 | F5:1.5 D5:1.5 F5:1 | G5:.5 Bb5:1 D6:1 Bb5:1.5 | C6:1.5 G5:1.5 -:1 |
          A5:.5 C6:1 A5:.5 G5:1 F5:1 | D5:1.5 F5:1.5 A5:1 | G5:1 E5:.5 G5:1 D5:.5 E5:1 | F5:2.5 -:1.5`,
        kalimba: '-:4 | -:4 | -:4 | -:3 E6:1 | C6:4 | -:4 | -:4 | -:1.5 C6:.5 A5:1 F5:1',
      },
      patterns: { guitar: 'x..x..x.', bass: '0..2..3.' },
      brushes: 'h.hph.hp',
    },
    {
      // In the shade: B
      chords: 'Dm Am Bb F Gm Dm Bb Csus',
      tunes: {
        marimba: `D5:.5 F5:.5 A5:1 G5:.5 F5:.5 D5:1 | E5:1.5 C5:1.5 -:1 | D5:.5 F5:.5 Bb5:1 A5:.5 G5:.5 F5:1 | C5:1.5 A4:1.5 -:1 |
          Bb4:.5 D5:.5 G5:1 F5:.5 D5:.5 Bb4:1 | A4:1.5 D5:1.5 F5:1 | G5:1.5 F5:1.5 D5:1 | C5:2.5 -:1.5`,
        pan: '-:4 | -:4 | -:4 | -:3 C6:1 | D6:4 | -:4 | -:4 | -:1.5 G5:.5 C6:2',
      },
      patterns: { guitar: '1.234.3. 1.243.2.', bass: '0..0..2.' },
      brushes: 'h...h...',
    },
    {
      // Under water: C
      chords: 'Bb C Am Dm Bb C F F',
      tunes: {
        flute: 'D5:3 F5:1 | G5:3 -:1 | E5:3 G5:1 | F5:3 -:1 | Bb5:2 F5:2 | G5:2 E5:2 | F5:4 | -:4',
        bell: '-:2 F6:1 D6:1 | -:4 | -:2 C6:1 G5:1 | -:4 | -:4 | -:4 | -:2 C6:1 A5:1 | F6:1 -:3',
      },
      patterns: { harp: '01234321 01243423', bass: '0.......' },
      brushes: '........',
    },
    {
      // A
      chords: 'F F Bb F Bb F C F',
      tunes: {
        pan: `A5:1.5 G5:1.5 F5:1 | C5:1.5 F5:1.5 A5:1 | D6:1.5 C6:1.5 Bb5:1 | A5:2.5 -:1.5 |
          Bb5:.5 A5:.5 G5:.5 F5:1 D5:1.5 | C5:1.5 F5:1.5 A5:1 | G5:.5 E5:1 G5:.5 D5:1 C5:1 | F5:2.5 -:1.5`,
        marimba: `F5:1.5 E5:1.5 C5:1 | A4:1.5 C5:1.5 F5:1 | Bb5:1.5 A5:1.5 G5:1 | F5:2.5 -:1.5 |
          -:4 | -:4 | -:4 | -:1.5 A4:.5 C5:1 A4:1`,
      },
      patterns: { guitar: 'x..x..x.', bass: '0..2..3.' },
      brushes: 'h.hhh.hh',
    },
  ],
};
