import type { Random } from "../../../Random";
import { fadeEnds, limit } from "../synth/dynamics";
import { highpass } from "../synth/filters";
import { peakLoudness } from "../synth/loudness";
import { decibels, type Signal, samples } from "../synth/signal";

export interface Effect {
  id: string;
  seconds: number;
  /** The loudness of the loudest moment, in LUFS. Effects of one kind are equally loud. */
  loudness: number;
  /** Whether the effect is repeated without a pause, so that its ends must not fade. */
  loops?: true;
  sound: (random: Random) => Signal;
}

/** Below the maximum, because the encoder makes peaks louder. */
const CEILING = decibels(-2);

/** Creates the sound of an effect, with its exact length and loudness. */
export function renderEffect(effect: Effect, random: Random): Signal {
  const raw = effect.sound(random);
  let sound: Signal = new Float32Array(samples(effect.seconds));
  sound.set(raw.subarray(0, sound.length));
  if (!effect.loops) {
    sound = highpass(sound, 28);
    fadeEnds(sound, 0.001, Math.min(0.25, effect.seconds * 0.3));
  }
  // The limiter reduces the loudness a little, so several rounds are necessary.
  for (let round = 0; round < 6; round++) {
    const gain = decibels(effect.loudness - peakLoudness([sound]));
    sound = sound.map((value) => value * gain);
    limit([sound], CEILING);
  }
  return sound;
}
