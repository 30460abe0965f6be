/*
 * Builds a piece from text: `parseNotes` and `parseStrokes` turn melodies, chords and drum
 * patterns into timed notes while the module loads, so a misplaced bar line already fails on
 * import. The same themes then come back through `transposed`, `chordTones`, `arpeggio` and
 * `withStrength`, so a change to `themeHarmony` reaches choir, bass, marchers, oud and santur.
 * `war` arranges the results in sections, whose parts use the names in `band`.
 */
import { daf, dohol, tombak } from "../instruments/drums";
import { oud, santur } from "../instruments/pluckedString";
import { horn, kamancheh, lowStrings, marchingStrings, openChoir } from "../instruments/timbres";
import {
  arpeggio,
  chordTones,
  type Note,
  parseNotes,
  parseStrokes,
  transposed,
  withStrength,
} from "./notation";
import type { Piece } from "./Piece";

/**
 * The military piece: the theme of all three pieces, here in A, played by horns over a march.
 * A choir and a part for drums follow. Then the theme returns, first a fourth higher. The piece
 * ends on A, which leads well to the calm piece in D.
 */

/** One beat is an eighth note. A bar has two groups of three. */
const BEATS = 6;
/**
 * Each call starts again at beat 0 and at `mf`. A text that is joined to another one therefore
 * needs a rest in front, and its own mark if it is louder.
 */
const bars = (text: string) => parseNotes(text, BEATS);

/**
 * Sixteen bars, or 96 beats. Bars 8 and 16 are rests, which the santur fills when the horns first
 * play the theme. `ff` holds from bar 11 until the `f` in bar 13.
 */
const theme = bars(`f
  A3:3 E4:3 | E4:3 F4 E4:2 | D4:3 D4:2 E4 | C4:6 | D4:2 C4 B3:3 | C4:3 A3:3 | B3:5 - | -:6 |
  A3:3 E4:3 | E4:3 F4 G4:2 | ff A4:3 A4:2 G4 | F4:3 E4:3 | f D4:2 E4 D4:3 | C4:3 B3:3 | A3:5 - | -:6 |`);

/**
 * As long as `theme`, so both can start together. Each chord has four tones, the bass tone first:
 * with three, number 4 in `marching` would wrap to the lowest tone an octave higher.
 */
const themeHarmony = bars(`mf
  A1+A2+C3+E3:12 | D2+A2+D3+F3:6 | F2+A2+C3+F3:6 | G2+B2+D3+G3:6 | A2+C3+E3+A3:6 | E2+B2+E3+G#3:12 |
  A1+A2+C3+E3:12 | F2+A2+C3+F3:6 | D2+A2+D3+F3:3 A2+C3+E3+A3:3 | G2+B2+D3+G3:6 | E2+B2+E3+G#3:6 | A1+A2+C3+E3:12 |`);

const hymn = bars(`mf
  A4:3 C5:3 | B4:2 A4 G4:3 | A4:3 C5:3 | D5:6 | E5:3 D5:2 C5 | B4:3 G4:3 | A4:6 | A4:4 -:2 |
  F4:3 A4:3 | C5:2 B4 A4:3 | G4:3 B4:3 | D5:6 | f C5:3 B4:2 A4 | G#4:3 B4:3 | B4:6 | E5:4 -:2 |`);

/**
 * Also 96 beats; the last chord lasts 18, or three bars. The choir takes tones 1 to 3, so no chord
 * may have fewer.
 */
const hymnHarmony = bars(`mf
  F2+A2+C3+F3:6 | G2+B2+D3+G3:6 | F2+A2+C3+F3:6 | G2+B2+D3+G3:6 |
  C2+C3+E3+G3:6 | G2+B2+D3+G3:6 | A2+C3+E3+A3:12 |
  D2+A2+D3+F3:6 | F2+A2+C3+F3:6 | E2+B2+E3+G3:6 | G2+B2+D3+G3:6 |
  A2+C3+E3+A3:6 | E2+B2+E3+G#3:18 |`);

/**
 * Lasts 24 beats. The last section adds its final note after a rest of the same length, so both
 * must change together.
 */
const call = bars("f A3:2 A3 E4:3 | E4:5 - | A3:2 A3 E4:3 | F4:2 E4 E4:2 - |");

/**
 * Twelve letters make one bar, as a step is half a beat: 12 * 0.5 = 6. Each of these four patterns
 * lasts two bars, which is why `drumming` counts in pairs.
 */
const march = "D...t.D.t.t. D...t.D.t.tt";
const marchFill = "D...t.D.t.t. D.ttt.D.tttt";
const marchSteps = "D.....d..... D.....d.d...";
const sway = "D..ttsd..t.s D..ttsd.ttts";

/**
 * The spaces between the copies take no time, because `parseStrokes` removes them. 24 dots are two
 * bars of rest.
 */
function times(count: number, pattern: string): string {
  return Array(count).fill(pattern).join(" ");
}

/** The drums for pairs of bars. Every fourth pair has a faster end. */
function drumming(pairs: number, loudness: number) {
  // Pairs count from 0, so eight pairs have the fill at 3 and 7. Two pairs have none, so the
  // section of four bars sets its own `tombak`, which must come after the spread to replace this
  // one.
  const hands = Array.from({ length: pairs }, (_, pair) => (pair % 4 === 3 ? marchFill : march));
  return {
    tombak: parseStrokes(hands.join(" "), 0.5, loudness),
    daf: parseStrokes(times(pairs, sway), 0.5, loudness),
    dohol: parseStrokes(times(pairs, marchSteps), 0.5, loudness),
  };
}

/** Short notes in the rhythm of the march, with the tones of each chord. */
function marching(harmony: Note[]): Note[] {
  // The pattern restarts with each chord. Six beats of A1+A2+C3+E3 give A2, a rest, A2, C3, A2,
  // E3; tone 1 is left to the bass. The factor 0.8 shortens the tones but not the steps between
  // them, which leaves small gaps.
  return arpeggio(harmony, [2, 0, 2, 3, 2, 4, 2, 0, 2, 4, 3, 3], 1).map((note) => ({
    ...note,
    beats: note.beats * 0.8,
  }));
}

/**
 * A section of 16 bars needs 96 beats, or 192 drum steps. When the theme returns higher, the
 * harmony moves by 5 semitones and the kamancheh by 17, the same fourth plus an octave, so these
 * numbers belong together. In the santur pattern, 10 is the second of four tones, two octaves up.
 */
export const war: Piece = {
  seed: 73,
  beatsPerBar: BEATS,
  tempo: 306,
  lastTempo: 236,
  hall: { decay: 2.4, size: 1.1, damping: 3600, preDelay: 0.025 },
  band: {
    horns: { voices: horn, players: 3, gain: -16, pan: -0.1, distance: 0.5 },
    choir: { voices: openChoir, players: 3, gain: -27.5, pan: 0, distance: 0.6 },
    kamancheh: { voices: kamancheh, players: 2, gain: -17, pan: 0.2, distance: 0.45 },
    marchers: { voices: marchingStrings, players: 2, gain: -14.5, pan: 0.25, distance: 0.3 },
    bass: { voices: lowStrings, players: 2, gain: -21.5, pan: 0, distance: 0.3 },
    oud: { strings: oud, gain: -12, pan: -0.35, distance: 0.25 },
    santur: { strings: santur, gain: -10, pan: 0.45, distance: 0.4 },
    tombak: { drums: tombak, players: 2, gain: -10, pan: 0.1, distance: 0.3 },
    daf: { drums: daf, players: 2, gain: -11, pan: -0.1, distance: 0.35 },
    dohol: { drums: dohol, players: 3, gain: -10, pan: 0, distance: 0.5 },
  },
  sections: [
    {
      bars: 8,
      parts: {
        dohol: parseStrokes(`${times(3, marchSteps)} D.....d..... D..d..D.dddd`, 0.5, 0.9),
        daf: parseStrokes(`${times(24, ".")} ${times(3, sway)}`, 0.5, 0.8),
        tombak: parseStrokes(`${times(48, ".")} ${march} ${marchFill}`, 0.5, 0.8),
        horns: bars("-:24 | f A3:2 A3 E4:3 | E4:5 - | A3:2 A3 E4:3 | E4:5 - |"),
      },
    },
    {
      bars: 4,
      parts: {
        ...drumming(2, 0.8),
        tombak: parseStrokes(`${march} ${marchFill}`, 0.5, 0.8),
        marchers: marching(bars("mf A1+A2+C3+E3:12 | A1+A2+D3+F3:6 | A1+A2+C3+E3:6 |")),
        bass: bars("mf A1:24"),
      },
    },
    {
      bars: 16,
      parts: {
        ...drumming(8, 0.85),
        horns: theme,
        marchers: marching(themeHarmony),
        bass: chordTones(themeHarmony, 1),
        santur: bars(`mf
          -:42 | E5 G#5 B5 E6:3 | -:42 | A4 C5 E5 A5:3 |`),
      },
    },
    {
      bars: 16,
      parts: {
        daf: parseStrokes(times(8, sway), 0.5, 0.7),
        dohol: parseStrokes(times(8, "D.....d..... D..........."), 0.5, 0.75),
        choir: chordTones(hymnHarmony, 1, 2, 3),
        kamancheh: hymn,
        bass: chordTones(hymnHarmony, 1),
        oud: arpeggio(hymnHarmony, [1, 3, 4, 5, 4, 3], 1),
      },
    },
    {
      bars: 8,
      parts: {
        dohol: parseStrokes(
          `D..D..D.d.d. ............ D..D..D.d.d. ............
           D..D..D..... D..D..D..... D.d.d.D.d.d. D..D..DdDdDd`,
          0.5,
        ),
        tombak: parseStrokes(
          `............ T.tTt.TtTtTt ............ TtT.tTtTTtTt
           ......T.tTtt ......TtTtTt t.T.t.T.t.T. TtTtTtTtTtTt`,
          0.5,
          0.9,
        ),
        horns: bars("-:24 | -:3 f A3:3 | -:3 Bb3:3 | A3:2 A3 Bb3:3 | E4:5 - |"),
        bass: bars("-:24 | mf A1:6 | Bb1:6 | A1:6 | E2:6 |"),
      },
    },
    {
      bars: 16,
      parts: {
        ...drumming(8, 0.85),
        kamancheh: transposed(theme, 17),
        horns: bars(`mf
          -:6 | D4:3 A3:3 | Bb3:6 | D4:6 | C4:6 | A3:6 | -:6 | A3:2 A3 E4:3 |
          -:6 | D4:3 A3:3 | D4:6 | Bb3:3 A3:3 | C4:6 | A3:6 | f D4:2 D4 A3:3 | E4:5 - |`),
        marchers: marching(transposed(themeHarmony, 5)),
        bass: chordTones(transposed(themeHarmony, 5), 1),
        oud: arpeggio(transposed(themeHarmony, 5), [1, 0, 3, 4, 0, 3], 1),
      },
    },
    {
      bars: 16,
      parts: {
        ...drumming(8, 1),
        horns: theme,
        kamancheh: withStrength(transposed(theme, 12), 0.9),
        choir: withStrength(themeHarmony, 1.2),
        marchers: marching(themeHarmony),
        bass: chordTones(themeHarmony, 1),
        santur: arpeggio(themeHarmony, [10, 11, 12, 11, 10, 12], 1),
      },
    },
    {
      bars: 6,
      parts: {
        dohol: parseStrokes(
          "D..D..D.d.d. D..D..D..... D..D..D.d.d. D..D..DdDdDd D...........",
          0.5,
        ),
        daf: parseStrokes(`${times(2, sway)} D...........`, 0.5, 0.9),
        horns: [...call, ...bars("-:24 | ff A3:10 -:2 |")],
        choir: bars("f -:24 | A2+E3+A3:10 -:2 |"),
        marchers: marching(bars("mf A1+A2+C3+E3:12 | F2+A2+C3+F3:6 | E2+B2+E3+G#3:6 |")),
        bass: bars("f A1:12 | F2:6 | E2:6 | A1:10 -:2 |"),
      },
    },
  ],
};
