/*
 * Gives each held instrument or voice its sound as a `Timbre`, which `performVoice` turns into a
 * signal. `performVoice` multiplies the result of `overtone` by the pressure, so the formulas here
 * mainly set the balance between overtones. Several of them include the resonances of a body or
 * throat, which stay at fixed frequencies while the pitch moves.
 */
import type { Timbre } from "./voice";

/** The resonances of a throat or an instrument: [Hz, width, strength]. */
function resonance(...peaks: [number, number, number][]): (frequency: number) => number {
  return (frequency) => {
    let sum = 0;
    for (const [centre, width, strength] of peaks) {
      const distance = (frequency - centre) / width;
      // A peak gives its full strength at its centre and half of it one width away: [400, 110, 1]
      // adds 1 at 400 Hz and 0.5 at 290 or 510 Hz.
      sum += strength / (1 + distance * distance);
    }
    return sum;
  };
}

const duskyVowel = resonance([400, 110, 1], [760, 140, 0.55], [2500, 350, 0.07], [3100, 400, 0.05]);
const openVowel = resonance([640, 130, 1], [1080, 160, 0.6], [2600, 350, 0.12], [3200, 400, 0.08]);
const reedBody = resonance([430, 330, 1], [1150, 420, 0.5], [2300, 700, 0.12]);
const fiddleBody = resonance([290, 150, 0.8], [520, 200, 0.9], [1250, 450, 0.75], [2700, 900, 0.4]);
const bassBody = resonance([110, 90, 0.9], [240, 180, 1], [600, 350, 0.5], [1500, 800, 0.2]);

/** A flute of reed. When played softly, it has more noise than tone. */
export const ney: Timbre = {
  // The first overtone ignores the pressure. The others fade when played softly: the second has
  // 0.22 at pressure 1, but 0.10 at 0.25.
  overtone: (number, _, pressure) =>
    number === 1 ? 0.42 : (0.34 * pressure ** (0.55 * (number - 1))) / (number - 0.7) ** 1.7,
  overtones: 10,
  breath: 0.13,
  chiff: 0.3,
  attack: 0.09,
  release: 0.13,
  glide: 0.045,
  scoop: 0.5,
  vibrato: { rate: 5.1, depth: 0.2, after: 0.35 },
};

/** A soft woodwind instrument, similar to an oboe. */
export const duduk: Timbre = {
  overtone: (number, frequency, pressure) =>
    (0.62 * reedBody(frequency) * (number % 2 === 1 ? 1 : 0.62) * pressure ** (0.16 * number)) /
    number ** 0.55,
  overtones: 20,
  breath: 0.018,
  chiff: 0.05,
  attack: 0.12,
  release: 0.14,
  glide: 0.075,
  scoop: 0.7,
  vibrato: { rate: 4.7, depth: 0.26, after: 0.4 },
};

/** A small fiddle, held upright on the knee. */
export const kamancheh: Timbre = {
  // Soft playing dulls the tone: at pressure 0.5 the first overtone keeps 96% of its share and the
  // tenth 66%.
  overtone: (number, frequency, pressure) =>
    (0.75 * fiddleBody(frequency) * pressure ** (0.06 * number)) / number ** 0.8,
  overtones: 30,
  breath: 0.02,
  chiff: 0.1,
  attack: 0.1,
  release: 0.12,
  glide: 0.06,
  scoop: 0.25,
  vibrato: { rate: 5.6, depth: 0.2, after: 0.2 },
};

export const lowStrings: Timbre = {
  overtone: (number, frequency, pressure) =>
    (0.6 * bassBody(frequency) * pressure ** (0.08 * number)) / number ** 0.75,
  overtones: 28,
  breath: 0.012,
  chiff: 0.05,
  attack: 0.22,
  release: 0.3,
  glide: 0.07,
  scoop: 0,
  vibrato: { rate: 4.9, depth: 0.09, after: 0.3 },
};

/** The same instruments, played with short, hard strokes. */
export const marchingStrings: Timbre = {
  ...lowStrings,
  chiff: 0.14,
  attack: 0.03,
  release: 0.09,
  glide: 0.012,
  vibrato: { rate: 5, depth: 0.05, after: 0.3 },
};

export const hummingChoir: Timbre = {
  // The pressure is left out, so a louder choir keeps the same tone colour.
  overtone: (number, frequency) => (1.1 * duskyVowel(frequency)) / number ** 0.5,
  overtones: 40,
  breath: 0.012,
  chiff: 0,
  attack: 0.75,
  release: 0.8,
  glide: 0.16,
  scoop: 0.1,
  vibrato: { rate: 4.6, depth: 0.14, after: 0.5 },
};

/**
 * The spread must come first, so that the three values after it replace those of `hummingChoir`.
 */
export const openChoir: Timbre = {
  ...hummingChoir,
  overtone: (number, frequency) => (1.2 * openVowel(frequency)) / number ** 0.5,
  attack: 0.3,
  release: 0.45,
};

/** A long brass trumpet. Its overtones get stronger with the pressure. */
export const horn: Timbre = {
  // Each overtone is weakened by a further factor that depends on the pressure: about 0.82 at
  // pressure 1, but 0.54 near 0.
  overtone: (number, frequency, pressure) =>
    0.4 *
    Math.exp(-(number - 1) * (0.62 - 0.42 * pressure)) *
    (1 + 0.5 / (1 + ((frequency - 700) / 400) ** 2)),
  overtones: 26,
  breath: 0.01,
  chiff: 0.08,
  attack: 0.07,
  release: 0.12,
  glide: 0.03,
  scoop: 0.6,
  vibrato: { rate: 4.8, depth: 0.07, after: 0.5 },
};
