import type { Random } from "../../../Random";
import { Filter } from "../synth/filters";
import { SAMPLE_RATE, type Signal } from "../synth/signal";

/** The sound of a singer, or of an instrument that can hold a tone, such as a flute or a violin. */
export interface Timbre {
  /** The strength of an overtone. `pressure` is how hard the musician plays, from 0 to 1. */
  overtone: (number: number, frequency: number, pressure: number) => number;
  /** The maximum number of overtones. It must be even. */
  overtones: number;
  /** The noise of the air or the bow. */
  breath: number;
  /** Additional noise at the start of a tone. */
  chiff: number;
  /** In seconds, like `release`. */
  attack: number;
  release: number;
  /** How long the pitch takes to change between two connected tones, in seconds. */
  glide: number;
  /** How much lower a tone starts after a pause, in semitones. */
  scoop: number;
  /** `rate` is in Hz and `depth` in semitones. Vibrato begins `after` seconds of a tone. */
  vibrato: { rate: number; depth: number; after: number };
}

export interface Tone {
  /** In seconds, like `duration`. */
  start: number;
  duration: number;
  /** In semitones. A4 is 69. */
  pitch: number;
  /** From 0 to 1. */
  strength: number;
}

export function frequencyOf(pitch: number): number {
  return 440 * 2 ** ((pitch - 69) / 12);
}

const BLOCK = 64;
const BLOCK_SECONDS = BLOCK / SAMPLE_RATE;
const SILENT = 1e-4;

/** The share of a change that happens in one block, if 95% of it shall take `seconds`. */
function shareOfWay(seconds: number): number {
  return 1 - Math.exp((-3 * BLOCK_SECONDS) / seconds);
}

/** Simulates a musician: calculates the pitch and the pressure at each moment. */
class Performer {
  pitch = 0;
  pressure = 0;
  sinceStart = 0;
  private steadyPitch = 0;
  private steadyPressure = 0;
  private pitchDrift = 0;
  private pressureDrift = 0;
  private vibratoPhase: number;
  private vibratoRate: number;
  private index = -1;

  constructor(
    private readonly tones: Tone[],
    private readonly timbre: Timbre,
    private readonly random: Random,
  ) {
    this.vibratoPhase = random.next();
    this.vibratoRate = timbre.vibrato.rate * random.between(0.94, 1.06);
  }

  moveTo(time: number): void {
    const { tones, timbre, random } = this;
    while (this.index + 1 < tones.length && tones[this.index + 1].start <= time) {
      this.index++;
      if (this.steadyPressure < 0.02) this.steadyPitch = tones[this.index].pitch - timbre.scoop;
      this.pitch = this.steadyPitch;
    }
    const tone = tones[this.index];
    if (!tone) return;
    this.sinceStart = time - tone.start;
    const held = this.sinceStart < tone.duration;
    const target = held ? tone.strength * this.swell(tone) : 0;
    this.steadyPressure +=
      (target - this.steadyPressure) * shareOfWay(held ? timbre.attack : timbre.release);
    this.steadyPitch += (tone.pitch - this.steadyPitch) * shareOfWay(timbre.glide);

    this.pitchDrift += (random.spread() - this.pitchDrift) * 0.004;
    this.pressureDrift += (random.spread() - this.pressureDrift) * 0.02;
    this.vibratoPhase += this.vibratoRate * BLOCK_SECONDS * (1 + this.pitchDrift * 2);
    const { after, depth } = timbre.vibrato;
    const growth = Math.min(1, Math.max(0, (this.sinceStart - after) / 0.6));
    const vibrato = Math.sin(2 * Math.PI * this.vibratoPhase) * growth;
    this.pitch = this.steadyPitch + vibrato * depth + this.pitchDrift * 0.5;
    this.pressure = this.steadyPressure * (1 + vibrato * depth * 0.35 + this.pressureDrift * 0.25);
  }

  /** A long tone gets louder and softer again. Each tone starts a little softer. */
  private swell(tone: Tone): number {
    const progress = this.sinceStart / tone.duration;
    const arch = tone.duration > 0.8 ? 0.8 + 0.2 * Math.sin(Math.PI * progress ** 0.8) : 0.95;
    return arch * (1 - 0.35 * Math.exp(-this.sinceStart / 0.035));
  }
}

/** Plays or sings all tones of one musician. */
export function performVoice(
  tones: Tone[],
  length: number,
  timbre: Timbre,
  random: Random,
): Signal {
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
    const audibleOvertones = Math.min(timbre.overtones, 2 * Math.floor(7500 / frequency));
    for (let n = 0; n < timbre.overtones; n++) {
      const goal =
        n < audibleOvertones ? pressure * timbre.overtone(n + 1, frequency * (n + 1), pressure) : 0;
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
      // Each overtone is calculated from the two before it, separately for odd and even ones.
      let odd = Math.sin(phase);
      let oddBefore = -odd;
      const twoCos = 2 * Math.cos(phase);
      let even = twoCos * odd;
      let evenBefore = 0;
      const twice = twoCos * twoCos - 2;
      let value = 0;
      for (let n = 0; n < audibleOvertones; n += 2) {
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
