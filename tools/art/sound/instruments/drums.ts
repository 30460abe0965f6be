import type { Random } from "../../../Random";
import { Filter } from "../synth/filters";
import { SAMPLE_RATE, type Signal, samples } from "../synth/signal";

export interface Drum {
  /** The lowest tone of the skin, in Hz. */
  pitch: number;
  /** How long the lowest tone sounds, in seconds. */
  ring: number;
  /** How much higher a hard stroke starts, as a share of the pitch. */
  bend: number;
  /** The loudness of the hand or stick on the skin. */
  slap: number;
  slapPitch: number;
  /** The loudness of the metal rings inside the frame. */
  rings: number;
}

/** A large frame drum with metal rings. */
export const daf: Drum = {
  pitch: 78,
  ring: 0.65,
  bend: 0.12,
  slap: 0.35,
  slapPitch: 1900,
  rings: 0.22,
};

/** A goblet drum, played with the fingers. */
export const tombak: Drum = {
  pitch: 104,
  ring: 0.4,
  bend: 0.1,
  slap: 0.5,
  slapPitch: 2600,
  rings: 0,
};

/** A large drum, played with a heavy stick. */
export const dohol: Drum = {
  pitch: 54,
  ring: 0.8,
  bend: 0.25,
  slap: 0.4,
  slapPitch: 900,
  rings: 0,
};

/** The overtones of a round skin, as multiples of its lowest tone. */
const SKIN = [1, 1.594, 2.136, 2.296, 2.653, 2.918, 3.156, 3.501];

/** A stroke on the middle or the edge of the skin. With "shake", only the metal rings sound. */
export type Stroke = "middle" | "edge" | "shake";

export function strike(stroke: Stroke, strength: number, drum: Drum, random: Random): Signal {
  const ring = stroke === "edge" ? drum.ring * 0.45 : drum.ring;
  const sound = new Float32Array(samples(ring + 0.25));
  if (stroke !== "shake") {
    addSkin(sound, stroke, strength, drum, ring, random);
    addSlap(sound, stroke, strength, drum, random);
  }
  if (drum.rings > 0) addRings(sound, stroke, strength, drum, random);
  const fade = samples(0.03);
  for (let i = 0; i < fade; i++) sound[sound.length - 1 - i] *= i / fade;
  return sound;
}

function addSkin(
  sound: Signal,
  stroke: Stroke,
  strength: number,
  drum: Drum,
  ring: number,
  random: Random,
): void {
  const tuning = 1 + random.spread() * 0.006;
  SKIN.forEach((ratio, index) => {
    const tilt = stroke === "middle" ? 0.42 + 0.2 * strength : 1.02;
    const lowest = stroke === "edge" && index === 0 ? 0.3 : 1;
    const level = strength * lowest * tilt ** index * random.between(0.8, 1.2);
    const decay = ring / (1 + index * 0.55);
    let phase = 0;
    for (let i = 0; i < sound.length; i++) {
      const time = i / SAMPLE_RATE;
      const fall = Math.exp((-6.908 * time) / decay);
      if (fall < 1e-3) break;
      const bend = 1 + drum.bend * strength * Math.exp(-time / 0.025);
      phase += (2 * Math.PI * drum.pitch * ratio * tuning * bend) / SAMPLE_RATE;
      sound[i] += Math.sin(phase) * fall * level * Math.min(1, time / 0.0012) * 0.6;
    }
  });
}

function addSlap(
  sound: Signal,
  stroke: Stroke,
  strength: number,
  drum: Drum,
  random: Random,
): void {
  const edge = stroke === "edge";
  const filter = new Filter(drum.slapPitch * (edge ? 1.5 : 0.6), 0.9);
  const length = samples(edge ? 0.07 : 0.045);
  for (let i = 0; i < length; i++) {
    filter.feed(random.spread());
    sound[i] +=
      filter.band * drum.slap * strength ** 1.4 * (edge ? 1.8 : 1) * (1 - i / length) ** 4;
  }
}

/** Adds many small knocks of the metal rings against the frame. */
function addRings(
  sound: Signal,
  stroke: Stroke,
  strength: number,
  drum: Drum,
  random: Random,
): void {
  const high = new Filter(7800, 1.4);
  const low = new Filter(4700, 2);
  const length = Math.min(sound.length, samples(0.28));
  const knocks = stroke === "shake" ? 150 : 90;
  let energy = 0;
  for (let i = 0; i < length; i++) {
    const time = i / SAMPLE_RATE;
    const chance = (knocks / SAMPLE_RATE) * Math.exp(-time / 0.07) * 4;
    if (random.next() < chance) energy += random.next();
    energy *= 0.9975;
    const value = random.spread() * energy;
    high.feed(value);
    low.feed(value);
    const rise = Math.min(1, time / 0.004);
    sound[i] += (high.band + low.band * 0.6) * drum.rings * strength * rise * (1 - i / length);
  }
}
