/*
 * Turns the notes of a piece into a finished stereo signal. For each instrument of the band, `mix`
 * joins its notes from all sections, and `play` makes the sounds and hands them to `place`, which
 * adds them to the direct sound and to the input of the hall. The echo is added at the end, and
 * `master` then sets loudness, peaks and fades. All instruments draw from one `Random` in turn, so
 * the order of the band and of the calls affects the result.
 */
import { Random } from "../../../Random";
import { type Drum, strike } from "../instruments/drums";
import { pluck, type StringInstrument } from "../instruments/pluckedString";
import { frequencyOf, performVoice, type Timbre, type Tone } from "../instruments/voice";
import { fadeEnds, limit } from "../synth/dynamics";
import { highpass } from "../synth/filters";
import { integratedLoudness } from "../synth/loudness";
import { type Room, reverberate } from "../synth/reverb";
import { decibels, mixInto, type Signal, type Stereo, samples } from "../synth/signal";
import { type DrumNote, delayed, type Note } from "./notation";

interface Placement {
  /** In decibels. */
  gain: number;
  /** From -1 (left) to 1 (right). */
  pan: number;
  /** The strength of the hall's echo, compared with the direct sound. */
  distance: number;
}

export interface Strings extends Placement {
  strings: StringInstrument;
}

export interface Voices extends Placement {
  voices: Timbre;
  /** How many musicians play each part. */
  players: number;
}

export interface Drums extends Placement {
  drums: Drum;
  players: number;
}

/**
 * `play` tells the kinds apart by the key `strings`, `voices` or `drums`, so each kind needs a key
 * that the others lack.
 */
type Instrument = Strings | Voices | Drums;

/** A section of a piece. `parts` has the names of the instruments as keys. */
export interface Section {
  bars: number;
  /**
   * The keys must match those of `band`, because `mix` looks up only these names. An instrument
   * without a key here rests.
   */
  parts: Record<string, Note[] | DrumNote[]>;
}

export interface Piece {
  seed: number;
  beatsPerBar: number;
  /** In beats per minute. */
  tempo: number;
  /** The tempo at the end. The last section slows down to it. */
  lastTempo: number;
  hall: Room;
  band: Record<string, Instrument>;
  /**
   * The last section needs at least one bar, because `clockOf` divides by its length.
   */
  sections: Section[];
}

const LOUDNESS = -18;
const CEILING = decibels(-1.5);
/** Silence before the first beat, in seconds. */
const LEAD_IN = 0.05;
const TAIL_SECONDS = 4;
/** In seconds. Musicians never play exactly on the beat. */
const MAX_DELAY = 0.009;

export function perform(piece: Piece): Stereo {
  return master(mix(piece));
}

/** All instruments together with the echo of the hall, before `master` sets the loudness. */
export function mix(piece: Piece): Stereo {
  const clock = clockOf(piece);
  const length = samples(clock(beatsOf(piece, piece.sections)) + TAIL_SECONDS);
  const dry = stereo(length);
  const toHall = stereo(length);
  const random = new Random(piece.seed);
  for (const [name, instrument] of Object.entries(piece.band)) {
    const place = (sound: Signal, start: number, pan: number) => {
      // The angle goes from 0 at the left to a quarter turn at the right, so the power stays
      // equal; the centre gives 0.71 on each side. Without the clamp, a pan of 1.2 would make the
      // cosine negative and invert the left channel.
      const angle = ((Math.max(-1, Math.min(1, pan)) + 1) * Math.PI) / 4;
      const left = decibels(instrument.gain) * Math.cos(angle);
      const right = decibels(instrument.gain) * Math.sin(angle);
      mixInto(dry.left, sound, start, left);
      mixInto(dry.right, sound, start, right);
      mixInto(toHall.left, sound, start, left * instrument.distance);
      mixInto(toHall.right, sound, start, right * instrument.distance);
    };
    play(instrument, partOf(piece, name), { clock, length, random, place });
  }
  // There is one echo for the sum of all instruments, so it has to wait until the loop has filled
  // `toHall`.
  const wet = reverberate(toHall, piece.hall, random);
  mixInto(dry.left, wet.left);
  mixInto(dry.right, wet.right);
  return dry;
}

function stereo(length: number): Stereo {
  return { left: new Float32Array(length), right: new Float32Array(length) };
}

function beatsOf(piece: Piece, sections: Section[]): number {
  return piece.beatsPerBar * sections.reduce((sum, section) => sum + section.bars, 0);
}

/** Returns a function that converts beats to seconds. */
function clockOf(piece: Piece): (beat: number) => number {
  const slowFrom = beatsOf(piece, piece.sections.slice(0, -1));
  const slowBeats = beatsOf(piece, piece.sections.slice(-1));
  const pace = 60 / piece.tempo;
  const lost = 60 / piece.lastTempo - pace;
  return (beat) => {
    const slow = Math.max(0, beat - slowFrom);
    // The seconds per beat grow evenly over the last section, so the lost time grows with the
    // square. From 92 to 66 over 20 beats, the end comes 0.257 * 20 / 2 = 2.57 seconds later than
    // at a steady tempo.
    return LEAD_IN + beat * pace + (lost * slow * slow) / (2 * slowBeats);
  };
}

function partOf(piece: Piece, name: string): (Note | DrumNote)[] {
  return piece.sections.flatMap((section, index) => {
    const notes: (Note | DrumNote)[] = section.parts[name] ?? [];
    // Beats still count from the start of the section here. Only the start of a note is checked,
    // so it may sound beyond the end.
    if (notes.some((note) => note.beat >= section.bars * piece.beatsPerBar)) {
      throw new Error(`In section ${index + 1} the part of ${name} is too long`);
    }
    return delayed(notes, beatsOf(piece, piece.sections.slice(0, index)));
  });
}

function master(mix: Stereo): Stereo {
  const left = highpass(mix.left, 30);
  const right = highpass(mix.right, 30);
  // Measured after the highpass, so the removed bass does not count. A mix at -23 gets 5 decibels
  // more.
  const gain = decibels(LOUDNESS - integratedLoudness([left, right]));
  for (const channel of [left, right]) {
    for (let i = 0; i < channel.length; i++) channel[i] *= gain;
  }
  // This follows the gain, which can lift peaks above the ceiling.
  limit([left, right], CEILING);
  for (const channel of [left, right]) fadeEnds(channel, 0.01, TAIL_SECONDS * 0.6);
  return { left, right };
}

interface Stage {
  clock: (beat: number) => number;
  length: number;
  random: Random;
  place: (sound: Signal, start: number, pan: number) => void;
}

function play(instrument: Instrument, part: (Note | DrumNote)[], stage: Stage): void {
  // Notes of the wrong kind are dropped: a string instrument ignores strokes.
  const notes = part.filter((note): note is Note => "pitches" in note);
  const strokes = part.filter((note): note is DrumNote => "stroke" in note);
  if ("strings" in instrument) playStrings(instrument, notes, stage);
  if ("voices" in instrument) playVoices(instrument, notes, stage);
  if ("drums" in instrument) playDrums(instrument, strokes, stage);
}

function playStrings(instrument: Strings, notes: Note[], stage: Stage): void {
  const { clock, random, place } = stage;
  for (const note of notes) {
    note.pitches.forEach((pitch, index) => {
      const strength = note.strength * random.between(0.9, 1.05);
      const sound = pluck(frequencyOf(pitch), strength, instrument.strings, random);
      // The notes of a chord follow each other quickly.
      const moment = clock(note.beat) + index * 0.018 + random.next() * MAX_DELAY;
      // Lower pitches move to the left: with a pan of -0.2, E2 (40) lands at -0.2 - 22 * 0.012 =
      // -0.464.
      place(sound, samples(moment), instrument.pan + (pitch - 62) * 0.012);
    });
  }
}

/** Each tone of a chord is a separate part, which several musicians can play. */
function playVoices(instrument: Voices, notes: Note[], stage: Stage): void {
  const { clock, length, random, place } = stage;
  const lines = Math.max(0, ...notes.map((note) => note.pitches.length));
  for (let voice = 0; voice < lines; voice++) {
    for (let player = 0; player < instrument.players; player++) {
      const alone = instrument.players === 1;
      // Drawn once for each player and line, like `tuning`, so both stay the same through the
      // whole piece. A soloist gets neither.
      const late = alone ? 0 : random.next() * 0.04;
      const tuning = alone ? 0 : random.spread() * 0.09;
      // `Performer` walks through the tones in order, so the notes must be sorted by beat.
      const tones: Tone[] = notes
        .filter((note) => voice < note.pitches.length)
        .map((note) => {
          const start = clock(note.beat) + late + random.next() * MAX_DELAY;
          // The random delay of the start is taken from the duration, so the tone still ends on
          // time and a connected one follows within `MAX_DELAY`.
          const duration = clock(note.beat + note.beats) + late - start;
          return { start, duration, pitch: note.pitches[voice] + tuning, strength: note.strength };
        });
      const sound = performVoice(tones, length, instrument.voices, random);
      place(sound, 0, instrument.pan + (alone ? 0 : random.spread() * 0.55));
    }
  }
}

function playDrums(instrument: Drums, notes: DrumNote[], stage: Stage): void {
  const { clock, random, place } = stage;
  for (const note of notes) {
    for (let player = 0; player < instrument.players; player++) {
      const strength = Math.min(1, note.strength * random.between(0.85, 1.05));
      const sound = strike(note.stroke, strength, instrument.drums, random);
      // Three players stand at -0.45, 0 and 0.45. A single player would divide 0 by 0.
      const spread = instrument.players > 1 ? (player / (instrument.players - 1) - 0.5) * 0.9 : 0;
      const late = random.next() * MAX_DELAY * instrument.players;
      place(sound, samples(clock(note.beat) + late), instrument.pan + spread);
    }
  }
}
