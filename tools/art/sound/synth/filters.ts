/*
 * Filters whole sounds, one sample at a time. The exported functions differ only in the output of
 * `Filter` that they pick, since `feed` calculates all three at once. Samples must be fed in
 * order, because each result depends on the state left by the one before.
 */
import { at, type Curve, SAMPLE_RATE, type Signal } from "./signal";

/** A state-variable filter, which stays stable while its cutoff frequency changes. */
export class Filter {
  private first = 0;
  private second = 0;
  private g = 0;
  private k = 0;
  private scale = 0;
  low = 0;
  band = 0;
  high = 0;

  constructor(cutoff: number, resonance = Math.SQRT1_2) {
    this.tune(cutoff, resonance);
  }

  tune(cutoff: number, resonance = Math.SQRT1_2): void {
    // The limit is 19845 Hz. Towards half the sample rate the tangent grows without bound.
    this.g = Math.tan((Math.PI * Math.min(cutoff, SAMPLE_RATE * 0.45)) / SAMPLE_RATE);
    this.k = 1 / resonance;
    this.scale = 1 / (1 + this.g * (this.g + this.k));
  }

  feed(input: number): void {
    const rest = input - this.second;
    const band = this.scale * (this.first + this.g * rest);
    const low = this.second + this.g * band;
    this.first = 2 * band - this.first;
    this.second = 2 * low - this.second;
    this.low = low;
    // Without the factor `k`, a higher resonance would also make the centre of the band louder.
    this.band = band * this.k;
    this.high = input - this.band - low;
  }
}

type Output = "low" | "band" | "high";
const RETUNE_EVERY = 16;

function filtered(sound: Signal, output: Output, cutoff: Curve, resonance?: number): Signal {
  const filter = new Filter(at(cutoff, 0), resonance);
  return sound.map((value, i) => {
    // A moving cutoff is read every 16 samples, which saves most of the tangents. `tune` leaves
    // `first` and `second` alone, so the sound continues without a break.
    if (typeof cutoff === "function" && i % RETUNE_EVERY === 0) {
      filter.tune(cutoff(i / SAMPLE_RATE), resonance);
    }
    filter.feed(value);
    return filter[output];
  });
}

export function lowpass(sound: Signal, cutoff: Curve, resonance?: number): Signal {
  return filtered(sound, "low", cutoff, resonance);
}

export function highpass(sound: Signal, cutoff: Curve, resonance?: number): Signal {
  return filtered(sound, "high", cutoff, resonance);
}

export function bandpass(sound: Signal, centre: Curve, resonance?: number): Signal {
  return filtered(sound, "band", centre, resonance);
}
