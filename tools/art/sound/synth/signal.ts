/**
 * Defines sounds as arrays of samples at one fixed rate, with the helpers to create, mix and shape
 * them. Times are in seconds outside and become sample positions through `samples`, except in
 * `mixInto`, whose `start` is already a position.
 */
export const SAMPLE_RATE = 44100;

export type Signal = Float32Array<ArrayBuffer>;

export interface Stereo {
  left: Signal;
  right: Signal;
}

/** A fixed value, or a function of the time in seconds. */
export type Curve = number | ((time: number) => number);

export function samples(seconds: number): number {
  return Math.round(seconds * SAMPLE_RATE);
}

export function at(curve: Curve, time: number): number {
  return typeof curve === "number" ? curve : curve(time);
}

export function silence(seconds: number): Signal {
  return new Float32Array(samples(seconds));
}

export function mixInto(target: Signal, source: Signal, start = 0, gain = 1): void {
  // Whatever would go past the end of the target is cut off, so mixing never makes a sound longer.
  const end = Math.min(source.length, target.length - start);
  for (let i = 0; i < end; i++) target[start + i] += source[i] * gain;
}

/**
 * `gain` is a plain factor, not decibels.
 */
export interface Layer {
  sound: Signal;
  gain: number;
  /** In seconds. */
  start?: number;
}

export function layers(seconds: number, parts: Layer[]): Signal {
  const mix = silence(seconds);
  for (const part of parts) mixInto(mix, part.sound, samples(part.start ?? 0), part.gain);
  return mix;
}

export function shaped(sound: Signal, envelope: Curve): Signal {
  return sound.map((value, i) => value * at(envelope, i / SAMPLE_RATE));
}

/**
 * Converts to a factor for samples: -20 gives 0.1, and 0 gives 1.
 */
export function decibels(value: number): number {
  return 10 ** (value / 20);
}
