import { SAMPLE_RATE, type Signal } from "./signal";

/** The integral of tanh. */
function logCosh(x: number): number {
  const size = Math.abs(x);
  return size + Math.log1p(Math.exp(-2 * size)) - Math.LN2;
}

/**
 * Soft clipping that adds overtones. Each sample is the mean of the curve between two inputs,
 * not its value at one: that keeps most of the aliases out without a higher sample rate.
 */
export function saturated(sound: Signal, drive: number): Signal {
  const scale = 1 / Math.tanh(drive);
  let before = 0;
  let beforeIntegral = 0;
  return sound.map((value) => {
    const input = value * drive;
    const integral = logCosh(input);
    const step = input - before;
    const output =
      Math.abs(step) < 1e-4 ? Math.tanh((input + before) / 2) : (integral - beforeIntegral) / step;
    before = input;
    beforeIntegral = integral;
    return output * scale;
  });
}

const LIMITER_ATTACK = 0.004;
const LIMITER_RELEASE = 0.08;

/** Turns loud moments down, beginning shortly before them. All channels move together. */
export function limit(channels: Signal[], ceiling: number): void {
  const gains = new Float32Array(channels[0].length).fill(1);
  for (const channel of channels) {
    for (let i = 0; i < gains.length; i++) {
      const size = Math.abs(channel[i]);
      if (size > ceiling) gains[i] = Math.min(gains[i], ceiling / size);
    }
  }
  const attack = 1 / (LIMITER_ATTACK * SAMPLE_RATE);
  const release = 1 / (LIMITER_RELEASE * SAMPLE_RATE);
  for (let i = gains.length - 2; i >= 0; i--) gains[i] = Math.min(gains[i], gains[i + 1] + attack);
  for (let i = 1; i < gains.length; i++) gains[i] = Math.min(gains[i], gains[i - 1] + release);
  for (const channel of channels) {
    for (let i = 0; i < gains.length; i++) channel[i] *= gains[i];
  }
}

/** Lets a sound begin and end at zero, without a click. */
export function fadeEnds(sound: Signal, fadeIn: number, fadeOut: number): void {
  const rise = Math.round(fadeIn * SAMPLE_RATE);
  const fall = Math.round(fadeOut * SAMPLE_RATE);
  for (let i = 0; i < rise; i++) sound[i] *= Math.sin((Math.PI / 2) * (i / rise)) ** 2;
  for (let i = 0; i < fall; i++) {
    sound[sound.length - 1 - i] *= Math.sin((Math.PI / 2) * (i / fall)) ** 2;
  }
}
