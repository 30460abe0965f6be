import type { Random } from "../../../Random";
import { fadeEnds, limit } from "../synth/dynamics";
import { highpass } from "../synth/filters";
import { peakLoudness } from "../synth/loudness";
import { decibels, type Signal, samples } from "../synth/signal";

export interface Effect {
  id: string;
  seconds: number;
  /** LUFS of the loudest moment. Sounds of one kind share it. */
  loudness: number;
  /** The end leads into the beginning, so neither may fade. */
  loops?: true;
  sound: (random: Random) => Signal;
}

/** Leaves room for what the encoder adds to the peaks. */
const CEILING = decibels(-2);

/** Brings a raw sound to its exact length and loudness. */
export function finished(effect: Effect, random: Random): Signal {
  const raw = effect.sound(random);
  let sound: Signal = new Float32Array(samples(effect.seconds));
  sound.set(raw.subarray(0, sound.length));
  if (!effect.loops) {
    sound = highpass(sound, 28);
    fadeEnds(sound, 0.001, Math.min(0.25, effect.seconds * 0.3));
  }
  // The limiter takes some loudness away again; a few rounds settle it.
  for (let round = 0; round < 6; round++) {
    const gain = decibels(effect.loudness - peakLoudness([sound]));
    sound = sound.map((value) => value * gain);
    limit([sound], CEILING);
  }
  return sound;
}
