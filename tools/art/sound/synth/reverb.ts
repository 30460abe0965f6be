/*
 * Turns a dry sound into its echo alone. Each channel waits for the first echo, is smeared by its
 * own chain of `Diffuser`s, and enters a loop of delays that feed each other. Every pass through
 * the loop makes the sound softer and duller. The result is as long as the input, so an echo that
 * should fade out needs silence at the end of the sound.
 */
import type { Random } from "../../../Random";
import { SAMPLE_RATE, type Signal, type Stereo, samples } from "./signal";

export interface Room {
  /** How long the echo lasts, in seconds. */
  decay: number;
  /** 1 is a hall, and 0.2 a small room. */
  size: number;
  /** The walls absorb frequencies above this one, in Hz. */
  damping: number;
  /** How long the first echo takes, in seconds. */
  preDelay: number;
}

/**
 * In samples at size 1, so about 30 to 82 ms.
 */
const DELAYS = [
  1327, 1481, 1627, 1783, 1931, 2087, 2239, 2393, 2549, 2699, 2851, 3001, 3163, 3319, 3467, 3623,
];
const DIFFUSERS = [113, 241, 379, 557];

/**
 * Spreads a click into many without favouring any frequency. An input of 1 gives -0.6 at once,
 * then 0.64 and 0.384, each `length` samples later.
 */
class Diffuser {
  private readonly memory: Float64Array;
  private head = 0;

  constructor(length: number) {
    this.memory = new Float64Array(length);
  }

  pass(input: number): number {
    const delayed = this.memory[this.head];
    const kept = input + delayed * 0.6;
    this.memory[this.head] = kept;
    this.head = this.head + 1 === this.memory.length ? 0 : this.head + 1;
    return delayed - kept * 0.6;
  }
}

/**
 * Calculates an echo with a network of sixteen connected delays. Their lengths change a little,
 * so that no single pitch dominates.
 */
export function reverberate(dry: Stereo, room: Room, random: Random): Stereo {
  const length = dry.left.length;
  const wet: Stereo = { left: new Float32Array(length), right: new Float32Array(length) };
  const count = DELAYS.length;
  const drift = 8;
  const lengths = DELAYS.map((delay) => Math.round(delay * room.size) + drift);
  // The delay varies by up to `drift` samples, and the extra room keeps the reading position
  // behind the writing position.
  const memories = lengths.map((delay) => new Float64Array(delay + drift + 2));
  const heads = new Int32Array(count);
  // Chosen so that the echo falls by 60 dB in `decay` seconds. With 1 second and a delay of 4410
  // samples, ten passes of 0.501 leave 0.001.
  const gains = lengths.map((delay) => 10 ** ((-3 * delay) / (room.decay * SAMPLE_RATE)));
  const phases = lengths.map(() => random.next() * 2 * Math.PI);
  const steps = lengths.map(() => (2 * Math.PI * random.between(0.2, 0.9)) / SAMPLE_RATE);
  const softness = Math.exp((-2 * Math.PI * room.damping) / SAMPLE_RATE);
  const soft = new Float64Array(count);
  const outputs = new Float64Array(count);
  const offsets = new Float64Array(count);
  // The right chain is slightly longer, so that equal channels still give different echoes.
  const diffusers = [DIFFUSERS, DIFFUSERS.map((size) => size + 17)].map((sizes) =>
    sizes.map((size) => new Diffuser(Math.max(7, Math.round(size * room.size)))),
  );
  const preDelay = samples(room.preDelay);

  for (let i = 0; i < length; i++) {
    let left = i < preDelay ? 0 : dry.left[i - preDelay];
    let right = i < preDelay ? 0 : dry.right[i - preDelay];
    for (const diffuser of diffusers[0]) left = diffuser.pass(left);
    for (const diffuser of diffusers[1]) right = diffuser.pass(right);

    let sum = 0;
    for (let delay = 0; delay < count; delay++) {
      if (i % 32 === 0)
        offsets[delay] = drift / 2 + (drift / 2) * Math.sin(phases[delay] + steps[delay] * i);
      const memory = memories[delay];
      let position = heads[delay] - lengths[delay] + offsets[delay];
      if (position < 0) position += memory.length;
      const index = Math.floor(position);
      const next = index + 1 === memory.length ? 0 : index + 1;
      const value = memory[index] + (memory[next] - memory[index]) * (position - index);
      // This lowpass is inside the loop, so high tones lose more with each pass.
      soft[delay] = value + (soft[delay] - value) * softness;
      outputs[delay] = soft[delay] * gains[delay];
      sum += outputs[delay];
    }
    // Needs the sum of all outputs, hence the second loop. The mix keeps the energy: a single
    // output of 1 returns as 0.875, and as -0.125 in the other fifteen. Only `gains` and `soft`
    // let the echo die away.
    const shared = (2 * sum) / count;
    for (let delay = 0; delay < count; delay++) {
      const input = delay % 2 === 0 ? left : right;
      memories[delay][heads[delay]] = input + outputs[delay] - shared;
      heads[delay] = heads[delay] + 1 === memories[delay].length ? 0 : heads[delay] + 1;
      const sign = delay % 4 < 2 ? 1 : -1;
      if (delay % 2 === 0) wet.left[i] += outputs[delay] * sign * 0.35;
      else wet.right[i] += outputs[delay] * sign * 0.35;
    }
  }
  return wet;
}

/** Adds the echo of a room to a short sound. The sound does not get longer. */
export function inRoom(sound: Signal, room: Room, amount: number, random: Random): Signal {
  const wet = reverberate({ left: sound, right: sound }, room, random).left;
  return sound.map((value, i) => value + wet[i] * amount);
}
