import type { Random } from "../../../Random";
import { SAMPLE_RATE, type Signal, type Stereo, samples } from "./signal";

export interface Room {
  /** seconds until the sound has died away */
  decay: number;
  /** 1 is a hall, 0.2 a chamber */
  size: number;
  /** Above this frequency the walls swallow the sound. */
  damping: number;
  /** seconds before the first answer */
  preDelay: number;
}

const LINES = [
  1327, 1481, 1627, 1783, 1931, 2087, 2239, 2393, 2549, 2699, 2851, 3001, 3163, 3319, 3467, 3623,
];
const DIFFUSERS = [113, 241, 379, 557];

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
 * A network of sixteen delays that feed each other. Their lengths drift a little,
 * so that no pitch rings out.
 */
export function reverberate(dry: Stereo, room: Room, random: Random): Stereo {
  const length = dry.left.length;
  const wet: Stereo = { left: new Float32Array(length), right: new Float32Array(length) };
  const count = LINES.length;
  const drift = 8;
  const lengths = LINES.map((line) => Math.round(line * room.size) + drift);
  const memories = lengths.map((line) => new Float64Array(line + drift + 2));
  const heads = new Int32Array(count);
  const gains = lengths.map((line) => 10 ** ((-3 * line) / (room.decay * SAMPLE_RATE)));
  const phases = lengths.map(() => random.next() * 2 * Math.PI);
  const steps = lengths.map(() => (2 * Math.PI * random.between(0.2, 0.9)) / SAMPLE_RATE);
  const softness = Math.exp((-2 * Math.PI * room.damping) / SAMPLE_RATE);
  const soft = new Float64Array(count);
  const outputs = new Float64Array(count);
  const offsets = new Float64Array(count);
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
    for (let line = 0; line < count; line++) {
      if (i % 32 === 0)
        offsets[line] = drift / 2 + (drift / 2) * Math.sin(phases[line] + steps[line] * i);
      const memory = memories[line];
      let position = heads[line] - lengths[line] + offsets[line];
      if (position < 0) position += memory.length;
      const index = Math.floor(position);
      const next = index + 1 === memory.length ? 0 : index + 1;
      const value = memory[index] + (memory[next] - memory[index]) * (position - index);
      soft[line] = value + (soft[line] - value) * softness;
      outputs[line] = soft[line] * gains[line];
      sum += outputs[line];
    }
    const shared = (2 * sum) / count;
    for (let line = 0; line < count; line++) {
      const input = line % 2 === 0 ? left : right;
      memories[line][heads[line]] = input + outputs[line] - shared;
      heads[line] = heads[line] + 1 === memories[line].length ? 0 : heads[line] + 1;
      const sign = line % 4 < 2 ? 1 : -1;
      if (line % 2 === 0) wet.left[i] += outputs[line] * sign * 0.35;
      else wet.right[i] += outputs[line] * sign * 0.35;
    }
  }
  return wet;
}

/** A short sound with its echo of a room, as long as the sound itself. */
export function inRoom(sound: Signal, room: Room, amount: number, random: Random): Signal {
  const wet = reverberate({ left: sound, right: sound }, room, random).left;
  return sound.map((value, i) => value + wet[i] * amount);
}
