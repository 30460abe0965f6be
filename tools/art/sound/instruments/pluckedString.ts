import type { Random } from "../../../Random";
import { Filter } from "../synth/filters";
import { mixInto, SAMPLE_RATE, type Signal, samples } from "../synth/signal";

export interface StringInstrument {
  /** Several strings sound together for each note. These are their detunings, in cents. */
  course: number[];
  /** How long the note A3 sounds, in seconds. */
  sustain: number;
  /** How slowly the high overtones fade, from 0 to 1. */
  brightness: number;
  /** Where a string is struck, as a share of its length. */
  position: number;
  /** In Hz. Overtones above it are weaker. A hard plectrum or hammer has a higher value. */
  hardness: number;
  /** The loudness of the plectrum or hammer itself. */
  knock: number;
  /** The resonances of the instrument's body: [Hz, strength]. */
  body: [number, number][];
}

export const santur: StringInstrument = {
  course: [-2.4, 0.3, 2.1],
  sustain: 5,
  brightness: 0.9,
  position: 0.11,
  hardness: 6500,
  knock: 0.1,
  body: [
    [310, 0.5],
    [820, 0.35],
  ],
};

export const setar: StringInstrument = {
  course: [-1.5, 1.5],
  sustain: 3.2,
  brightness: 0.8,
  position: 0.16,
  hardness: 4200,
  knock: 0.12,
  body: [
    [240, 0.7],
    [560, 0.5],
    [1300, 0.25],
  ],
};

export const oud: StringInstrument = {
  course: [-1.2, 1.4],
  sustain: 2.2,
  brightness: 0.55,
  position: 0.2,
  hardness: 2400,
  knock: 0.16,
  body: [
    [105, 0.8],
    [210, 0.7],
    [430, 0.4],
  ],
};

/**
 * Simulates a string with a delay line that is as long as one vibration. Its output goes back to
 * its input through a filter, which weakens high overtones first (Karplus and Strong).
 */
function vibrateString(
  frequency: number,
  strength: number,
  instrument: StringInstrument,
  random: Random,
): Signal {
  const ring = instrument.sustain * (220 / frequency) ** 0.45;
  const sound = new Float32Array(samples(Math.min(ring, 7)));
  const angle = (2 * Math.PI * frequency) / SAMPLE_RATE;
  const softness = (1 - instrument.brightness) * 0.6;
  const filterDelay =
    Math.atan2(softness * Math.sin(angle), 1 - softness * Math.cos(angle)) / angle;
  const delay = SAMPLE_RATE / frequency - filterDelay;
  const whole = Math.floor(delay - 0.3);
  const rest = delay - whole;
  const allpass = (1 - rest) / (1 + rest);
  const keep = 10 ** (-3 / (frequency * ring));

  const delayLine = pulse(
    whole,
    instrument.hardness * (0.45 + 0.55 * strength),
    instrument.position,
    random,
  );
  let soft = 0;
  let allpassIn = 0;
  let allpassOut = 0;
  for (let i = 0, head = 0; i < sound.length; i++) {
    const value = delayLine[head];
    sound[i] = value;
    soft = value + (soft - value) * softness;
    allpassOut = allpass * (soft - allpassOut) + allpassIn;
    allpassIn = soft;
    delayLine[head] = allpassOut * keep;
    head = head + 1 === whole ? 0 : head + 1;
  }
  return sound;
}

function pulse(length: number, hardness: number, position: number, random: Random): Float64Array {
  const shape = new Float64Array(length);
  const touch = new Filter(hardness, 0.6);
  // The stroke excites overtones above the second one less and less.
  const smoothing = 1 - Math.exp((-2 * Math.PI * 2) / length);
  let moved = 0;
  for (let i = 0; i < length; i++) {
    touch.feed((i === 0 ? 1.4 * Math.sqrt(length) : 0) + random.spread() * 0.4);
    moved += (touch.low - moved) * smoothing;
    shape[i] = moved;
  }
  // The stroke also runs to the near end of the string and returns. This cancels some overtones.
  const echo = Math.max(1, Math.round(length * position));
  return shape.map((value, i) => value - shape[(i - echo + length) % length]);
}

/** Plays one note. `strength` is from 0 to 1. */
export function pluck(
  frequency: number,
  strength: number,
  instrument: StringInstrument,
  random: Random,
): Signal {
  const strings = instrument.course.map((cents) =>
    vibrateString(frequency * 2 ** (cents / 1200), strength, instrument, random),
  );
  const sound = new Float32Array(strings[0].length);
  for (const string of strings) {
    mixInto(sound, string, 0, 1 / strings.length);
  }

  const knockLength = samples(0.025);
  const knock = new Filter(instrument.hardness * 0.5, 1.2);
  for (let i = 0; i < knockLength; i++) {
    knock.feed(random.spread());
    sound[i] += knock.band * instrument.knock * strength * (1 - i / knockLength) ** 3;
  }

  const resonances = instrument.body.map(([centre, gain]) => ({
    filter: new Filter(centre, 2.5),
    gain,
  }));
  const level = 0.35 + 0.65 * strength;
  const fade = samples(0.05);
  for (let i = 0; i < sound.length; i++) {
    let value = sound[i];
    for (const { filter, gain } of resonances) {
      filter.feed(sound[i]);
      value += filter.band * gain;
    }
    sound[i] = value * level * Math.min(1, (sound.length - i) / fade);
  }
  return sound;
}
