/*
 * Generates raw waves and noise as new signals. The waves share `oscillate`, which tracks the
 * position in the cycle from 0 to 1 and lets a shape function turn it into a sample. The noises
 * take one random value per sample, so their length affects what the same `Random` gives
 * afterwards.
 */
import type { Random } from "../../../Random";
import { at, type Curve, SAMPLE_RATE, type Signal, silence } from "./signal";

function oscillate(
  seconds: number,
  frequency: Curve,
  shape: (phase: number, step: number) => number,
): Signal {
  const sound = silence(seconds);
  let phase = 0;
  for (let i = 0; i < sound.length; i++) {
    // Steps are added up, not calculated from the time, so the wave has no jumps when the
    // frequency changes.
    const step = at(frequency, i / SAMPLE_RATE) / SAMPLE_RATE;
    sound[i] = shape(phase, step);
    phase += step;
    phase -= Math.floor(phase);
  }
  return sound;
}

/** A correction that rounds the jump of a sawtooth wave, to prevent aliasing (PolyBLEP). */
function roundedJump(phase: number, step: number): number {
  // Right after the jump the plain wave is -1 and this returns -1; right before it, both are near
  // 1. The difference is 0 on both sides, so the ends meet.
  if (phase < step) {
    const x = phase / step;
    return x + x - x * x - 1;
  }
  if (phase > 1 - step) {
    const x = (phase - 1) / step;
    return x * x + x + x + 1;
  }
  return 0;
}

export function sine(seconds: number, frequency: Curve): Signal {
  return oscillate(seconds, frequency, (phase) => Math.sin(2 * Math.PI * phase));
}

export function saw(seconds: number, frequency: Curve): Signal {
  // Half a cycle of offset makes the wave start at 0 and not at its jump.
  return oscillate(
    seconds,
    frequency,
    (phase, step) => ((phase + 0.5) % 1) * 2 - 1 - roundedJump((phase + 0.5) % 1, step),
  );
}

export function noise(seconds: number, random: Random): Signal {
  return silence(seconds).map(() => random.spread());
}

/** Noise that gets 3 dB softer with each octave, like most natural noise. */
export function pinkNoise(seconds: number, random: Random): Signal {
  let low = 0;
  let middle = 0;
  let high = 0;
  return silence(seconds).map(() => {
    // All three filters must get the same random value, as their sum forms the slope.
    const white = random.spread();
    low = 0.99765 * low + white * 0.099046;
    middle = 0.963 * middle + white * 0.2965164;
    high = 0.57 * high + white * 1.0526913;
    return (low + middle + high + white * 0.1848) * 0.25;
  });
}
