import type { Random } from "../../../Random";
import { Filter } from "../synth/filters";
import { SAMPLE_RATE, type Signal } from "../synth/signal";

/** A tone that somebody holds with breath or bow. */
export interface Timbre {
  /** Strength of an overtone; `pressure` is how hard the player plays, 0 to 1. */
  overtone: (number: number, frequency: number, pressure: number) => number;
  /** How many are heard at most: an even number. */
  overtones: number;
  /** Noise of the air or the bow, and its extra at the start of a tone. */
  breath: number;
  chiff: number;
  /** seconds */
  attack: number;
  release: number;
  /** seconds from one tied tone to the next */
  glide: number;
  /** semitones below the tone at which a fresh one starts */
  scoop: number;
  /** Hz, semitones, and the seconds that a tone waits for it */
  vibrato: { rate: number; depth: number; after: number };
}

export interface Tone {
  /** seconds */
  start: number;
  duration: number;
  /** semitones, A4 is 69 */
  pitch: number;
  /** 0 to 1 */
  strength: number;
}

export function frequencyOf(pitch: number): number {
  return 440 * 2 ** ((pitch - 69) / 12);
}

const BLOCK = 64;
const BLOCK_SECONDS = BLOCK / SAMPLE_RATE;
const SILENT = 1e-4;

/** How much of the way a value goes in one block when it needs `seconds` for most of it. */
function pace(seconds: number): number {
  return 1 - Math.exp((-3 * BLOCK_SECONDS) / seconds);
}

/** The player's hands and lungs: where pitch and pressure are at each moment. */
class Performer {
  pitch = 0;
  pressure = 0;
  sinceStart = 0;
  private fingers = 0;
  private effort = 0;
  private wander = 0;
  private unrest = 0;
  private swing: number;
  private swingRate: number;
  private index = -1;

  constructor(
    private readonly tones: Tone[],
    private readonly timbre: Timbre,
    private readonly random: Random,
  ) {
    this.swing = random.next();
    this.swingRate = timbre.vibrato.rate * random.between(0.94, 1.06);
  }

  moveTo(time: number): void {
    const { tones, timbre, random } = this;
    while (this.index + 1 < tones.length && tones[this.index + 1].start <= time) {
      this.index++;
      if (this.effort < 0.02) this.fingers = tones[this.index].pitch - timbre.scoop;
      this.pitch = this.fingers;
    }
    const tone = tones[this.index];
    if (!tone) return;
    this.sinceStart = time - tone.start;
    const held = this.sinceStart < tone.duration;
    const target = held ? tone.strength * this.swell(tone) : 0;
    this.effort += (target - this.effort) * pace(held ? timbre.attack : timbre.release);
    this.fingers += (tone.pitch - this.fingers) * pace(timbre.glide);

    this.wander += (random.spread() - this.wander) * 0.004;
    this.unrest += (random.spread() - this.unrest) * 0.02;
    this.swing += this.swingRate * BLOCK_SECONDS * (1 + this.wander * 2);
    const { after, depth } = timbre.vibrato;
    const growth = Math.min(1, Math.max(0, (this.sinceStart - after) / 0.6));
    const vibrato = Math.sin(2 * Math.PI * this.swing) * growth;
    this.pitch = this.fingers + vibrato * depth + this.wander * 0.5;
    this.pressure = this.effort * (1 + vibrato * depth * 0.35 + this.unrest * 0.25);
  }

  /** A long tone grows and ebbs; a new one on the same breath starts with a small dip. */
  private swell(tone: Tone): number {
    const progress = this.sinceStart / tone.duration;
    const arch = tone.duration > 0.8 ? 0.8 + 0.2 * Math.sin(Math.PI * progress ** 0.8) : 0.95;
    return arch * (1 - 0.35 * Math.exp(-this.sinceStart / 0.035));
  }
}

/** One voice from the first to the last of its tones. */
export function singLine(tones: Tone[], length: number, timbre: Timbre, random: Random): Signal {
  const sound = new Float32Array(length);
  const performer = new Performer(tones, timbre, random);
  const levels = new Float64Array(timbre.overtones);
  const steps = new Float64Array(timbre.overtones);
  const air = new Filter(1000, 3);
  const hiss = new Filter(3600, 0.7);
  let airLevel = 0;
  let phase = random.next() * 2 * Math.PI;
  let step = 0;

  for (let begin = 0; begin < length; begin += BLOCK) {
    performer.moveTo(begin / SAMPLE_RATE);
    const { pressure } = performer;
    if (pressure < SILENT && airLevel < SILENT) {
      levels.fill(0);
      continue;
    }
    const frequency = frequencyOf(performer.pitch);
    const nextStep = (2 * Math.PI * frequency) / SAMPLE_RATE;
    if (step === 0) step = nextStep;
    const stepChange = (nextStep - step) / BLOCK;
    const heard = Math.min(timbre.overtones, 2 * Math.floor(7500 / frequency));
    for (let n = 0; n < timbre.overtones; n++) {
      const goal = n < heard ? pressure * timbre.overtone(n + 1, frequency * (n + 1), pressure) : 0;
      steps[n] = (goal - levels[n]) / BLOCK;
    }
    air.tune(Math.min(frequency * 2, 5000), 3);
    const chiff = timbre.chiff * Math.exp(-performer.sinceStart / 0.03);
    const airStep = (pressure * (timbre.breath + chiff) - airLevel) / BLOCK;

    const end = Math.min(length, begin + BLOCK);
    for (let i = begin; i < end; i++) {
      step += stepChange;
      phase += step;
      airLevel += airStep;
      // Each overtone follows from the one two below it, so odd and even ones run side by side.
      let odd = Math.sin(phase);
      let oddBefore = -odd;
      const twoCos = 2 * Math.cos(phase);
      let even = twoCos * odd;
      let evenBefore = 0;
      const twice = twoCos * twoCos - 2;
      let value = 0;
      for (let n = 0; n < heard; n += 2) {
        levels[n] += steps[n];
        levels[n + 1] += steps[n + 1];
        value += levels[n] * odd + levels[n + 1] * even;
        const nextOdd = twice * odd - oddBefore;
        const nextEven = twice * even - evenBefore;
        oddBefore = odd;
        evenBefore = even;
        odd = nextOdd;
        even = nextEven;
      }
      const white = random.spread();
      air.feed(white);
      hiss.feed(white);
      sound[i] = value + (air.band + hiss.band * 0.22) * airLevel;
    }
    if (phase > 2 * Math.PI) phase %= 2 * Math.PI;
  }
  return sound;
}
