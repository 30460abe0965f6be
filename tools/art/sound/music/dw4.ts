/*
 * Builds the data for a piece of 42 bars: the texts are parsed once into melodies and four-part
 * chords, and the sections at the end combine them for the instruments of `band`. The theme comes
 * in three forms over one chord list, so all of them must keep its length. The accompaniment is
 * largely derived from the chords: single chord tones for choir and bass, broken chords for setar
 * and santur.
 */
import { daf } from "../instruments/drums";
import { santur, setar } from "../instruments/pluckedString";
import { duduk, hummingChoir, kamancheh, lowStrings, ney } from "../instruments/timbres";
import {
  arpeggio,
  chordTones,
  parseNotes,
  parseStrokes,
  transposed,
  withStrength,
} from "./notation";
import type { Piece } from "./Piece";

/**
 * The calm piece: the theme of all three pieces, here in D. A flute plays it first, then plucked
 * strings. After a second theme, the flute returns with ornaments.
 */

const BEATS = 4;
/**
 * The lengths between two bar lines add up to 4 or a multiple of it: `D2+A2+D3+A3:8` fills two
 * bars.
 */
const bars = (text: string) => parseNotes(text, BEATS);

/**
 * The first half stops on E4 and the second on D4, each with a beat of rest, so only the second
 * sounds finished.
 */
const theme = bars(`mf
  D4 A4:2 Bb4:0.5 A4:0.5 | G4:1.5 A4:0.5 F4:2 | G4 F4:0.5 E4:0.5 F4 D4 | E4:3 - |
  D4 A4:2 Bb4:0.5 C5:0.5 | D5:1.5 C5:0.5 Bb4 A4 | G4 A4:0.5 G4:0.5 F4 E4 | D4:3 - |`);

/**
 * Plucked tones die away, so short notes fill the long ones of `theme`: in bar 4, E4:3 and its
 * rest become E4:1.5 A3:0.5 C4:0.5 E4:0.5 A4.
 */
const themePlucked = bars(`mp
  D4:0.5 F4:0.5 A4:1.5 Bb4:0.5 A4:0.5 G4:0.5 | G4:0.5 A4:0.5 Bb4:0.5 A4:0.5 F4:1.5 E4:0.5 |
  G4:0.5 F4:0.5 E4:0.5 G4:0.5 F4:0.5 E4:0.5 D4 | E4:1.5 A3:0.5 C4:0.5 E4:0.5 A4 |
  D4:0.5 F4:0.5 A4:1.5 Bb4:0.5 C5 | D5 C5:0.5 D5:0.5 Bb4:0.5 C5:0.5 A4 |
  G4:0.5 A4:0.5 Bb4:0.5 G4:0.5 F4:0.5 G4:0.5 E4 | D4:2 A3+D4:2 |`);

/**
 * The ornaments take their time from the notes around them: D4 becomes D4:0.5 E4:0.25 F4:0.25, and
 * A4 still enters after one beat.
 */
const themeAdorned = bars(`mf
  D4:0.5 E4:0.25 F4:0.25 A4:2~ Bb4:0.5 A4:0.5 | G4:0.75 Bb4:0.25 A4:0.5 G4:0.5 F4:2~ |
  G4:0.5 A4:0.25 G4:0.25 F4:0.5 E4:0.5 F4~ D4 | E4:3~ - |
  D4:0.5 F4:0.5 A4:1.5 C5:0.5 Bb4:0.5 C5:0.5 | f D5:2~ C5:0.5 Bb4:0.5 A4 |
  mf Bb4:0.5 A4:0.5 G4:0.5 A4:0.5 F4 E4~ | mp D4:3 - |`);

/**
 * The A chord has C#3 in bar 7, but C3 in bar 4. Other parts follow this: in bar 7 the ney plays
 * C#5 in the third section and the kamancheh C#4 in the fifth. If this chord changes, those texts
 * must change too.
 */
const themeHarmony = bars(`mp
  D2+A2+D3+F3:4 | G2+Bb2+D3+G3:2 Bb1+Bb2+D3+F3:2 | C2+C3+E3+G3:2 D2+A2+D3+F3:2 |
  A1+A2+C3+E3:4 | D2+A2+D3+F3:4 | Bb1+Bb2+D3+F3:2 F2+A2+C3+F3:2 |
  G2+Bb2+D3+G3:2 A1+A2+C#3+E3:2 | D2+A2+D3+F3:4 |`);

/**
 * Ends on A4 instead of D4, so it leads back to the theme rather than closing.
 */
const answer = bars(`mf
  A4:1.5 Bb4:0.5 C5:2 | Bb4 A4:0.5 G4:0.5 A4:2 | G4:1.5 A4:0.5 Bb4:2 | A4 G4:0.5 F4:0.5 G4:2 |
  A4:1.5 C5:0.5 D5:2 | f E5:0.5 D5:0.5 C5 D5 A4 | mf Bb4 A4:0.5 G4:0.5 F4 G4 | A4:3 - |`);

/**
 * In the last bar only D3 moves, to C#3, while the melody holds A4. This is the third pitch of the
 * chord, so the choir, which takes pitches 1 to 3, is the part that sings the step.
 */
const answerHarmony = bars(`mp
  F2+A2+C3+F3:4 | G2+Bb2+D3+G3:2 F2+A2+C3+F3:2 | Bb1+Bb2+D3+G3:4 |
  D2+A2+D3+F3:2 C2+C3+E3+G3:2 | F2+A2+C3+F3:2 Bb1+Bb2+D3+F3:2 |
  A1+A2+C3+E3:2 D2+A2+D3+F3:2 | G2+Bb2+D3+G3:2 Bb1+Bb2+D3+F3:2 |
  A1+A2+D3+E3:2 A1+A2+C#3+E3:2 |`);

/**
 * 8 + 4 + 4 beats fill the four bars of the first section. The first chord has only D and A, which
 * leaves major or minor open.
 */
const introHarmony = bars("pp D2+A2+D3+A3:8 | p Bb1+Bb2+D3+A3:4 | A1+A2+D3+E3:4 |");

/**
 * The setar takes `slice(0, 4)`, the four chords of one bar each, and is silent during the final
 * chord of two bars. The santur enters in the second of these. A chord added earlier would shift
 * what the slice contains.
 */
const codaHarmony = bars(`p
  Bb1+Bb2+D3+F3:4 | C2+C3+E3+G3:4 | D2+A2+D3+F3:4 | G2+Bb2+D3+G3:4 | pp D2+A2+D3+A3:8 |`);

/**
 * The last section slows down over 24 beats, which adds (60 / 54 - 60 / 72) * 24 / 2 = 3.33
 * seconds. The 168 beats therefore end after about 143.4 seconds, and the tail adds 4 more. The
 * choir needs the most work: four pitches and three players make 12 runs of `performVoice` over
 * the whole length.
 */
export const dw4: Piece = {
  seed: 41,
  beatsPerBar: BEATS,
  tempo: 72,
  lastTempo: 54,
  hall: { decay: 3.4, size: 1.15, damping: 4200, preDelay: 0.035 },
  band: {
    choir: { voices: hummingChoir, players: 3, gain: -27, pan: 0, distance: 0.6 },
    bass: { voices: lowStrings, players: 2, gain: -21, pan: 0.15, distance: 0.35 },
    ney: { voices: ney, players: 1, gain: -5, pan: -0.12, distance: 0.5 },
    duduk: { voices: duduk, players: 1, gain: -9.5, pan: 0.12, distance: 0.45 },
    kamancheh: { voices: kamancheh, players: 1, gain: -17, pan: 0.35, distance: 0.5 },
    santur: { strings: santur, gain: -5, pan: 0.3, distance: 0.4 },
    setar: { strings: setar, gain: -10, pan: -0.4, distance: 0.3 },
    daf: { drums: daf, players: 1, gain: -6, pan: 0.05, distance: 0.35 },
  },
  sections: [
    {
      bars: 4,
      parts: {
        choir: introHarmony,
        santur: bars(`p
          D4 A4 D5:2 | -:2 A4:0.5 Bb4:0.5 A4 | D4 A4 D5:2 | - E4 A4:2 |`),
      },
    },
    {
      bars: 8,
      parts: {
        choir: themeHarmony,
        ney: theme,
        setar: arpeggio(themeHarmony, [5, 0, 7, 8, 0, 7, 6, 0], 0.5),
      },
    },
    {
      bars: 8,
      parts: {
        choir: withStrength(chordTones(themeHarmony, 2, 3, 4), 0.85),
        bass: withStrength(chordTones(themeHarmony, 1, 2), 0.7),
        santur: themePlucked,
        setar: arpeggio(themeHarmony, [5, 0, 6, 0], 0.5),
        ney: bars(`mp
          -:4 | Bb4:2 D5:2 | C5:2 A4:2 | C5:3 - | -:4 | F5:2 C5:2 | Bb4:2 C#5:2 | D5:3 - |`),
        daf: parseStrokes(
          `D.......  D...t...  D.......  D...t.t.
           D...t...  D..t....  D...t...  D..t.ts.`,
          0.5,
          0.7,
        ),
      },
    },
    {
      bars: 8,
      parts: {
        choir: chordTones(answerHarmony, 1, 2, 3),
        bass: transposed(chordTones(answerHarmony, 1), 12),
        duduk: answer,
        setar: arpeggio(answerHarmony, [5, 6, 7, 8, 7, 6, 7, 6], 0.5),
        santur: bars(`p
          -:3 F5:0.5 C5:0.5 | -:4 | -:2 G5:0.5 D5:0.5 Bb4 | -:4 |
          -:3 F5:0.5 D5:0.5 | -:4 | -:2 F5:0.5 D5:0.5 Bb4 | - A4:0.5 E5:0.5 A5:2 |`),
        daf: parseStrokes(
          `D..t..t.  d..t..t.  D..t..t.  d..t.tt.
           D..t..t.  d..t..t.  D..t..t.  D.t.t.ss`,
          0.5,
          0.75,
        ),
      },
    },
    {
      bars: 8,
      parts: {
        choir: themeHarmony,
        bass: transposed(chordTones(themeHarmony, 1), 12),
        ney: themeAdorned,
        kamancheh: bars(`mp
          A3:2 D4:2 | D4:2 Bb3:2 | C4:2 A3:2 | A3:2 C4:2 |
          A3:2 D4:2 | mf F4:2 C4:2 | D4:2 C#4:2 | mp A3:3 - |`),
        santur: withStrength(arpeggio(themeHarmony, [9, 10, 12, 11, 10, 12, 11, 10], 0.5), 0.6),
        daf: parseStrokes(
          `D..t..t.  d..tt.t.  D..t..t.  d..t..ts
           D..t..t.  D..tt.t.  D..t..t.  D......s`,
          0.5,
          0.75,
        ),
      },
    },
    {
      bars: 6,
      parts: {
        choir: codaHarmony,
        bass: withStrength(chordTones(codaHarmony, 1), 0.8),
        ney: bars(`mp
          D4 A4:3 | G4:1.5 A4:0.5 E4:2 | p F4:2 D4:2 | Bb4 A4 G4:0.5 F4:0.5 Ekoron4 | D4:6 -:2 |`),
        setar: arpeggio(codaHarmony.slice(0, 4), [5, 0, 7, 0, 8, 0, 0, 0], 0.5),
        santur: bars("p -:16 | -:4 | D4 A4 D5:2 |"),
        daf: parseStrokes("D....... ........ d.......", 0.5, 0.6),
      },
    },
  ],
};
