/*
 * Synthesizes struck metal as a sum of decaying sine tones. A `MetalObject` gives their ratios,
 * ring and balance, and `strikeMetal` adds slight random differences to each stroke.
 */
import type { Random } from "../../../Random";
import { SAMPLE_RATE, type Signal, silence } from "../synth/signal";

export interface MetalObject {
  /** The frequencies of all tones, as multiples of the pitch. */
  partials: number[];
  /** How long the first tone sounds, in seconds. */
  ring: number;
  /** How loud each tone is, compared with the one before. */
  tilt: number;
}

export const coin: MetalObject = {
  partials: [1, 1.47, 2.09, 2.56, 3.39, 4.08],
  ring: 0.32,
  tilt: 0.72,
};

export const bell: MetalObject = {
  partials: [0.5, 1, 1.19, 1.5, 2, 2.74, 3.76, 4.07],
  ring: 0.9,
  tilt: 0.7,
};

export const blade: MetalObject = {
  partials: [1, 1.38, 1.83, 2.41, 2.95, 3.67, 4.52, 5.18, 6.03],
  ring: 0.5,
  tilt: 0.9,
};

export const hull: MetalObject = {
  partials: [1, 1.33, 1.78, 2.14, 2.87, 3.62, 4.4],
  ring: 0.7,
  tilt: 0.75,
};

export function strikeMetal(
  seconds: number,
  pitch: number,
  object: MetalObject,
  random: Random,
  bend = 0,
): Signal {
  const sound = silence(seconds);
  object.partials.forEach((ratio, index) => {
    const tuning = 1 + random.spread() * 0.004;
    const level = object.tilt ** index * random.between(0.75, 1) * 0.4;
    // Higher tones die sooner: the third tone of `coin` gets 0.32 / 1.6 = 0.2 seconds. At that
    // time the exponential below has fallen to a thousandth.
    const decay = object.ring / (1 + index * 0.3);
    let phase = 0;
    for (let i = 0; i < sound.length; i++) {
      const time = i / SAMPLE_RATE;
      // The phase is summed step by step because `bend` changes the frequency over time. A bend of
      // 0.5 raises it by 30 percent after 0.6 seconds.
      phase += (2 * Math.PI * pitch * ratio * tuning * (1 + bend * time)) / SAMPLE_RATE;
      const rise = Math.min(1, time / 0.0008);
      sound[i] += Math.sin(phase) * level * rise * Math.exp((-6.908 * time) / decay);
    }
  });
  return sound;
}
