import { SAMPLE_RATE, type Signal } from "./signal";

/** The frequency weighting of ITU-R BS.1770: louder high tones, and a cut of the lowest ones. */
function weighted(sound: Signal): Float64Array {
  const shelf = Math.tan((Math.PI * 1681.974450955533) / SAMPLE_RATE);
  const lift = 10 ** (3.999843853973347 / 20);
  const middle = lift ** 0.4996667741545416;
  const damping = shelf / 0.7071752369554196;
  const headScale = 1 + damping + shelf * shelf;
  const head = [
    (lift + middle * damping + shelf * shelf) / headScale,
    (2 * (shelf * shelf - lift)) / headScale,
    (lift - middle * damping + shelf * shelf) / headScale,
    (2 * (shelf * shelf - 1)) / headScale,
    (1 - damping + shelf * shelf) / headScale,
  ];
  const cut = Math.tan((Math.PI * 38.13547087602444) / SAMPLE_RATE);
  const cutDamping = cut / 0.5003270373238773;
  const cutScale = 1 + cutDamping + cut * cut;
  const bass = [
    1,
    -2,
    1,
    (2 * (cut * cut - 1)) / cutScale,
    (1 - cutDamping + cut * cut) / cutScale,
  ];
  return biquad(biquad(Float64Array.from(sound), head), bass);
}

function biquad(sound: Float64Array, [b0, b1, b2, a1, a2]: number[]): Float64Array {
  let first = 0;
  let second = 0;
  return sound.map((input) => {
    const output = b0 * input + first;
    first = b1 * input - a1 * output + second;
    second = b2 * input - a2 * output;
    return output;
  });
}

const WINDOW = 0.4;
const HOP = 0.1;

/** The power of overlapping windows of 400 ms, summed over the channels. */
function windowPowers(channels: Signal[]): number[] {
  const size = Math.round(WINDOW * SAMPLE_RATE);
  const hop = Math.round(HOP * SAMPLE_RATE);
  const weightedChannels = channels.map(weighted);
  const count = Math.max(1, Math.ceil((weightedChannels[0].length - size) / hop) + 1);
  return Array.from({ length: count }, (_, index) => {
    let power = 0;
    for (const channel of weightedChannels) {
      const end = Math.min(channel.length, index * hop + size);
      for (let i = index * hop; i < end; i++) power += channel[i] * channel[i];
    }
    return power / size;
  });
}

function toLufs(power: number): number {
  return -0.691 + 10 * Math.log10(power);
}

function mean(values: number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / values.length;
}

/** The loudness of a whole piece without its pauses, in LUFS. */
export function integratedLoudness(channels: Signal[]): number {
  const audible = windowPowers(channels).filter((power) => toLufs(power) > -70);
  const gate = toLufs(mean(audible)) - 10;
  return toLufs(mean(audible.filter((power) => toLufs(power) > gate)));
}

/** The loudness of the loudest 400 ms, in LUFS. It is the better measure for short sounds. */
export function peakLoudness(channels: Signal[]): number {
  return toLufs(Math.max(...windowPowers(channels)));
}
