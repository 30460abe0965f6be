/*
 * Writes the melodies, chords and bass figures of one piece as text, parses them when the module
 * loads and arranges them in eight sections, which `mix` plays in order. The chord lists hold it
 * together: a section can take long tones for choir or strings and broken chords for the plucked
 * instruments from the same list, so a changed chord reaches all of them. The melodies are
 * separate texts and have to be adapted by hand.
 */
import { dohol, tombak } from "../instruments/drums";
import { oud, santur } from "../instruments/pluckedString";
import { duduk, hummingChoir, kamancheh, lowStrings, ney } from "../instruments/timbres";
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
 * The tense piece: the theme of all three pieces, here in E, over low strings with a rhythm of
 * 3 + 3 + 2 eighth notes. A second, restless theme follows.
 */

const BEATS = 4;
/**
 * A note without a length takes one beat, and the lengths in a bar add up to 4: E4 B4:2 C5:0.5
 * B4:0.5 is 1 + 2 + 0.5 + 0.5. Longer tones or rests, such as `-:16`, cover several bars at once.
 */
const bars = (text: string) => parseNotes(text, BEATS);

/**
 * Eight bars, as long as `themeHarmony`, which sounds beneath it. The kamancheh later plays it an
 * octave lower, so a change here is heard in two sections.
 */
const theme = bars(`mf
  E4 B4:2 C5:0.5 B4:0.5 | A4:1.5 B4:0.5 G#4:2 | A4 G#4:0.5 F4:0.5 G#4 E4 | F4:3 - |
  E4 B4:2 C5:0.5 D5:0.5 | f E5:1.5 D5:0.5 C5 B4 | mf A4 B4:0.5 A4:0.5 G#4 F4 | E4:3 - |`);

/**
 * Keeps the long notes of `theme` on their beats, so that the same harmony fits: in the first bar,
 * B4 still enters after one beat, which E4:0.5 G#4:0.5 now fills instead of a single E4.
 */
const themeAdorned = bars(`mf
  E4:0.5 G#4:0.5 B4:2~ C5:0.5 B4:0.5 | A4:0.75 C5:0.25 B4:0.5 A4:0.5 G#4:2~ |
  A4:0.5 G#4:0.25 A4:0.25 G#4:0.5 F4:0.5 G#4~ E4 | F4:2~ A4 - |
  E4:0.5 G#4:0.5 B4:1.5 C5:0.5 D5:0.5 C5:0.5 | f E5:2~ D5:0.5 C5:0.5 B4 |
  mf A4:0.5 C5:0.5 B4:0.5 A4:0.5 G#4~ F4 | mp E4:3 - |`);

/**
 * Each chord has four pitches, from low to high, and `chordTones` picks them by number. The
 * seventh section relies on this: its strings take 1 and 2, its choir 2, 3 and 4.
 */
const themeHarmony = bars(`mp
  E2+B2+E3+G#3:4 | A2+C3+E3+A3:2 E2+B2+E3+G#3:2 | D2+A2+D3+F3:2 E2+B2+E3+G#3:2 |
  F2+A2+C3+F3:4 | E2+B2+E3+G#3:2 G2+B2+D3+G3:2 | A2+C3+E3+A3:2 F2+A2+C3+F3:2 |
  D2+A2+D3+F3:2 E2+B2+D3+G#3:2 | E2+B2+E3+G#3:4 |`);

/**
 * Unlike `theme`, it ends without a rest, on B4 over the E chord, so it runs straight on into the
 * next section.
 */
const unrest = bars(`mf
  A4:0.5 B4:0.5 C5 B4:0.5 A4:0.5 E5 | D5:1.5 C5:0.5 B4:2 | C5:1.5 B4:0.5 A4 C5 | B4:2 G#4:2 |
  A4:0.5 B4:0.5 C5 D5:0.5 C5:0.5 E5 | f F5:1.5 E5:0.5 D5:2 | C5 D5:0.5 C5:0.5 A4 F4 |
  mf G#4:1.5 A4:0.5 B4:2 |`);

/**
 * One chord for each bar, so the figure of `running` starts again with a new chord on every first
 * beat.
 */
const unrestHarmony = bars(`mp
  A2+C3+E3+A3:4 | G2+B2+D3+G3:4 | F2+A2+C3+F3:4 | E2+B2+E3+G#3:4 |
  A2+C3+E3+A3:4 | D2+A2+D3+F3:4 | F2+A2+C3+F3:4 | E2+B2+E3+G#3:4 |`);

/**
 * Only E and B, without a third, so it sounds neither major nor minor. Its 16 beats fill exactly
 * the four bars of the two sections that use it.
 */
const openFifth = bars("p E2+B2+E3+B3:16");

/**
 * Each bar has three notes. The last section relies on this: `watch.slice(0, 9)` takes the first
 * three bars, the fourth stays silent, and the closing chord enters at beat 16.
 */
const watch = bars(`mp
  E2:1.5 E3:1.5 F3 | E2:1.5 E3:1.5 D3 | E2:1.5 E3:1.5 F3 | E2:1.5 G#3:1.5 F3 |`);

/** The rhythm of `watch`, with the notes of the harmony. */
function watchRhythm(harmony: Note[]): Note[] {
  // Eight steps of 0.5 beats fill a bar. The numbers other than 0 stand at beats 0, 1.5 and 3,
  // where `watch` has its notes, and at 3.5, which leads into the next bar.
  return arpeggio(harmony, [1, 0, 0, 5, 0, 0, 3, 2], 0.5);
}

function running(harmony: Note[]): Note[] {
  // No step is 0, so the eighth notes never pause, unlike in `watchRhythm`.
  return arpeggio(harmony, [1, 3, 4, 5, 3, 4, 5, 4], 0.5);
}

/**
 * The sections have 4, 8, 8, 8, 4, 8, 8 and 5 bars, 212 beats in all. Each sign of a drum text
 * lasts 0.5 beats, so a group of eight signs is one bar. `partOf` throws if a note or stroke
 * starts after the last bar of its section, so `bars` has to grow with the texts. Only the last 20
 * beats slow down.
 */
export const duskward: Piece = {
  seed: 59,
  beatsPerBar: BEATS,
  tempo: 92,
  lastTempo: 66,
  hall: { decay: 2.9, size: 1, damping: 3300, preDelay: 0.03 },
  band: {
    choir: { voices: hummingChoir, players: 2, gain: -26, pan: 0, distance: 0.7 },
    strings: { voices: lowStrings, players: 2, gain: -25, pan: 0.1, distance: 0.4 },
    duduk: { voices: duduk, players: 1, gain: -9, pan: -0.1, distance: 0.45 },
    kamancheh: { voices: kamancheh, players: 1, gain: -14, pan: 0.25, distance: 0.45 },
    ney: { voices: ney, players: 1, gain: -6, pan: -0.3, distance: 0.6 },
    oud: { strings: oud, gain: -7, pan: -0.2, distance: 0.25 },
    santur: { strings: santur, gain: -4, pan: 0.45, distance: 0.55 },
    tombak: { drums: tombak, players: 1, gain: -6, pan: 0.2, distance: 0.3 },
    dohol: { drums: dohol, players: 1, gain: -7, pan: -0.05, distance: 0.5 },
  },
  sections: [
    {
      bars: 4,
      parts: {
        strings: chordTones(openFifth, 1, 2),
        oud: watch,
        dohol: parseStrokes("d....... ........ d....... ....d.d.", 0.5, 0.8),
      },
    },
    {
      bars: 8,
      parts: {
        strings: chordTones(themeHarmony, 1, 2),
        duduk: theme,
        oud: watchRhythm(themeHarmony),
        dohol: parseStrokes(
          "D....... ........ D....... ........ D....... ........ D....... ....d.d.",
          0.5,
        ),
      },
    },
    {
      bars: 8,
      parts: {
        strings: chordTones(unrestHarmony, 1, 2, 3),
        kamancheh: unrest,
        oud: running(unrestHarmony),
        santur: bars(`p
          -:4 | -:2 G5:0.5 D5:0.5 B4 | -:4 | -:2 E5:0.5 B4:0.5 G#4 |
          -:4 | -:2 A5:0.5 F5:0.5 D5 | -:4 | -:2 E5:0.5 G#5:0.5 B5 |`),
        tombak: parseStrokes(
          `D..t..t.  d..t..t.  D..t..t.  d..t.tt.
           D..t..t.  d..t..t.  D..t..tt  D.tt.tTt`,
          0.5,
          0.8,
        ),
      },
    },
    {
      bars: 8,
      parts: {
        choir: themeHarmony,
        kamancheh: transposed(theme, -12),
        santur: arpeggio(themeHarmony, [11, 0, 12, 0, 0, 11, 0, 10], 0.5),
        ney: bars(`mp
          -:4 | -:4 | -:4 | A4:1.5 C5:0.5 F5:2~ | -:4 | -:4 | -:4 | B4:1.5 D5:0.5 E5:2~ |`),
        oud: watchRhythm(themeHarmony),
        tombak: parseStrokes(
          `D.....t.  ...t....  D.....t.  ...t..t.
           D.....t.  ...t..t.  D..t..t.  D..t.ttt`,
          0.5,
          0.75,
        ),
        dohol: parseStrokes(
          "D....... ........ D....... ........ D....... ........ D....... ........",
          0.5,
        ),
      },
    },
    {
      bars: 4,
      parts: {
        choir: openFifth,
        duduk: bars(`mp
          -:2 E4 F4 | G#4:3~ F4 | mf A4:0.5 G#4:0.5 F4 G#4:0.5 F4:0.5 E4 | mp F4:1.5 D4:0.5 E4:2 |`),
        dohol: parseStrokes("D.d..... ........ D.d..... ....d.dd", 0.5),
      },
    },
    {
      bars: 8,
      parts: {
        choir: withStrength(unrestHarmony, 1.2),
        strings: chordTones(unrestHarmony, 1, 3),
        kamancheh: withStrength(unrest, 1.1),
        duduk: bars(`mp
          C4:2 E4:2 | B3:2 D4:2 | A3:2 F4:2 | E4:2 B3:2 |
          mf C4:2 E4:2 | A4:2 F4:2 | A4:2 C4:2 | B3:2 E4:2 |`),
        oud: running(unrestHarmony),
        tombak: parseStrokes(
          `D.ttD.t.  d.ttD.t.  D.ttD.t.  d.ttD.tt
           D.ttD.t.  d.ttD.t.  D.ttD.tt  DttTttTt`,
          0.5,
          0.85,
        ),
        dohol: parseStrokes(
          "D...d... D...d... D...d... D...d... D...d... D...d... D...d... D.d.d.dd",
          0.5,
        ),
      },
    },
    {
      bars: 8,
      parts: {
        choir: chordTones(themeHarmony, 2, 3, 4),
        strings: chordTones(themeHarmony, 1, 2),
        duduk: themeAdorned,
        oud: watchRhythm(themeHarmony),
        santur: arpeggio(themeHarmony, [0, 0, 0, 0, 12, 11, 10, 0], 0.5),
        tombak: parseStrokes(
          `D..t..t.  ...t..t.  D..t..t.  ...t..t.
           D..t..t.  ...t..t.  D..t....  D.......`,
          0.5,
          0.7,
        ),
      },
    },
    {
      bars: 5,
      parts: {
        strings: chordTones(bars("p E2+B2:16 | pp E2+B2:4"), 1, 2),
        ney: bars("p -:4 | B4:2 C5 B4 | A4:1.5 G#4:0.5 F4:2 | E4:6 -:2 |"),
        oud: [...watch.slice(0, 9), ...bars("p -:16 | E2+B2+E3:4")],
        dohol: parseStrokes("d....... ........ d....... ........ d.......", 0.5, 0.8),
      },
    },
  ],
};
