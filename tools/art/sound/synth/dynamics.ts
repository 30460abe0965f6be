import { SAMPLE_RATE, type Signal } from "./signal";

/** The integral of tanh. */
function logCosh(x: number): number {
  const size = Math.abs(x);
  return size + Math.log1p(Math.exp(-2 * size)) - Math.LN2;
}

/**
 * Soft clipping, which adds overtones. Each sample is the average of the curve between two inputs
 * and not its value at one input. This prevents most aliasing without a higher sample rate.
 */
export function saturated(sound: Signal, drive: number): Signal {
  const scale = 1 / Math.tanh(drive);
  let previous = 0;
  let previousIntegral = 0;
  return sound.map((value) => {
    const input = value * drive;
    const integral = logCosh(input);
    const step = input - previous;
    const output =
      Math.abs(step) < 1e-4
        ? Math.tanh((input + previous) / 2)
        : (integral - previousIntegral) / step;
    previous = input;
    previousIntegral = integral;
    return output * scale;
  });
}

const LIMITER_ATTACK = 0.004;
const LIMITER_RELEASE = 0.08;

/** Makes loud moments softer, equally in all channels. It begins shortly before each moment. */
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

/** Fades a sound in and out, so that there is no click. Both times are in seconds. */
export function fadeEnds(sound: Signal, fadeIn: number, fadeOut: number): void {
  const rise = Math.round(fadeIn * SAMPLE_RATE);
  const fall = Math.round(fadeOut * SAMPLE_RATE);
  for (let i = 0; i < rise; i++) sound[i] *= Math.sin((Math.PI / 2) * (i / rise)) ** 2;
  for (let i = 0; i < fall; i++) {
    sound[sound.length - 1 - i] *= Math.sin((Math.PI / 2) * (i / fall)) ** 2;
  }
}
