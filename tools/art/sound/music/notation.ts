import type { Stroke } from "../instruments/drums";

/** A note or a chord. Times are in beats. */
export interface Note {
  beat: number;
  beats: number;
  /** In semitones, A4 is 69. A chord has several, from the lowest to the highest. */
  pitches: number[];
  /** From 0 to 1. */
  strength: number;
}

export interface DrumNote {
  beat: number;
  stroke: Stroke;
  strength: number;
}

const DYNAMICS: Record<string, number> = { pp: 0.35, p: 0.48, mp: 0.6, mf: 0.72, f: 0.86, ff: 1 };
const SEMITONES: Record<string, number> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };
const ACCIDENTALS: Record<string, number> = { "": 0, "#": 1, b: -1, koron: -0.4 };
const TOLERANCE = 1e-6;
const ORNAMENT_BEATS = 0.13;

function pitchOf(name: string): number {
  const parts = /^([A-G])(#|b|koron|)(\d)$/.exec(name);
  if (!parts) throw new Error(`No such pitch: ${name}`);
  const [, letter, accidental, octave] = parts;
  return 12 * (Number(octave) + 1) + SEMITONES[letter] + ACCIDENTALS[accidental];
}

/**
 * Parses notes such as `mf D4:2 F4+A4 -:0.5 E4~ |`.
 *
 * A note has one or more pitches, and its length after `:`, in beats (1 by default). `-` is a rest,
 * `~` an ornament with the next higher tone, and `>` an accent. `koron` lowers a tone by 0.4
 * semitones. `|` must be at the end of a bar.
 */
export function parseNotes(text: string, beatsPerBar: number): Note[] {
  const notes: Note[] = [];
  let beat = 0;
  let dynamic = DYNAMICS.mf;
  for (const word of text.trim().split(/\s+/)) {
    if (word === "|") {
      const over = beat / beatsPerBar - Math.round(beat / beatsPerBar);
      if (Math.abs(over) > TOLERANCE) throw new Error(`No bar ends at beat ${beat} of: ${text}`);
      continue;
    }
    if (word in DYNAMICS) {
      dynamic = DYNAMICS[word];
      continue;
    }
    const [names, length = "1"] = word.replace(/[~>]/g, "").split(":");
    const beats = Number(length);
    if (names !== "-") {
      const pitches = names.split("+").map(pitchOf);
      const strength = Math.min(1, dynamic * (word.includes(">") ? 1.2 : 1));
      const note = { beat, beats, pitches, strength };
      notes.push(...(word.includes("~") ? withOrnament(note) : [note]));
    }
    beat += beats;
  }
  return notes;
}

function withOrnament(note: Note): Note[] {
  const turn = [0, 2].map((step, index) => ({
    ...note,
    beat: note.beat + index * ORNAMENT_BEATS,
    beats: ORNAMENT_BEATS,
    pitches: note.pitches.map((pitch) => pitch + step),
  }));
  const taken = turn.length * ORNAMENT_BEATS;
  return [...turn, { ...note, beat: note.beat + taken, beats: note.beats - taken }];
}

const STROKES: Record<string, [Stroke, number]> = {
  D: ["middle", 0.95],
  d: ["middle", 0.6],
  T: ["edge", 0.85],
  t: ["edge", 0.45],
  s: ["shake", 0.5],
};

/** Parses drum strokes such as `D.t.d.tt`, with one letter for each step. Spaces are ignored. */
export function parseStrokes(text: string, stepBeats: number, loudness = 1): DrumNote[] {
  return [...text.replace(/\s/g, "")].flatMap((letter, index) => {
    if (letter === ".") return [];
    if (!(letter in STROKES)) throw new Error(`No such stroke: ${letter}`);
    const [stroke, strength] = STROKES[letter];
    return [{ beat: index * stepBeats, stroke, strength: strength * loudness }];
  });
}

/**
 * Plays the tones of each chord one after the other. The pattern contains their numbers: 1 is the
 * lowest tone, numbers above the highest continue in the next octave, and 0 is a rest.
 */
export function arpeggio(chords: Note[], pattern: number[], stepBeats: number): Note[] {
  return chords.flatMap((chord) => {
    const steps = Math.round(chord.beats / stepBeats);
    return Array.from({ length: steps }, (_, step) => step).flatMap((step) => {
      const tone = pattern[step % pattern.length] - 1;
      if (tone < 0) return [];
      const count = chord.pitches.length;
      const pitch = chord.pitches[tone % count] + 12 * Math.floor(tone / count);
      const strength = chord.strength * (step === 0 ? 1 : 0.8);
      return [
        { beat: chord.beat + step * stepBeats, beats: stepBeats, pitches: [pitch], strength },
      ];
    });
  });
}

/** Only some tones of each chord. 1 is the lowest. */
export function chordTones(chords: Note[], ...tones: number[]): Note[] {
  return chords.map((chord) => ({
    ...chord,
    pitches: tones.map((tone) => chord.pitches[tone - 1]),
  }));
}

export function transposed(notes: Note[], semitones: number): Note[] {
  return notes.map((note) => ({
    ...note,
    pitches: note.pitches.map((pitch) => pitch + semitones),
  }));
}

/** Multiplies the strength of all notes. */
export function withStrength(notes: Note[], factor: number): Note[] {
  return notes.map((note) => ({ ...note, strength: Math.min(1, note.strength * factor) }));
}

export function delayed<T extends { beat: number }>(notes: T[], beats: number): T[] {
  return notes.map((note) => ({ ...note, beat: note.beat + beats }));
}
