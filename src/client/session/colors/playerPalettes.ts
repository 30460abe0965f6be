/*
 * Builds the lists of colours from which players get theirs, once when the module is loaded. Short
 * lists are written as hex codes, and long gradients are calculated by `ramp`. The order of a list
 * matters: a random index picks the first human's colour, and of equally good colours the earlier
 * one wins. Moving or inserting entries therefore changes which player gets which colour.
 */
import { Color } from "./Color";

/** Bright colours for humans. */
export const humanPalette = colors(`
  a3e635 84cc16 10b981 34d399 2dd4bf 4ade80 6ee7b7 86efac 97ffbb baffc9 e6fad2 22c55e
  43be54 52b788 30b2b4 e6fffa dcf0fa e9d5ff ccccff dcdcff cae1ff 93c5fd 7dd3fc 63cafd
  38bdf8 60a5fa 3b82f6 4f46e5 7c3aed 9333ea b388ff a78bfa d946ef a855f7 be5cfb c084fc
  f0abfc f472b6 ec4899 dc2626 ef4444 eb4b4b f56565 f87171 fb7185 fda4af fca5a5 ffcce5
  fad7e1 fbebf5 f0f0c8 fafad2 fff0c8 ffdfba fcd34d fbbf24 eab308 ca8a04 f59e0b fb923c
  f97316 ea580c 854d0e
`);

/** Muted colours, so that nations are less noticeable than humans. */
export const nationPalette = colors(`
  d2d264 b4d278 aabe64 50c878 82c882 8cb48c a0bea0 a0b48c 64a050 648c6e 64b4a0 82b4aa
  aabeb4 648296 78a0c8 8c96b4 64d2d2 8cb4dc 82aabe 64b4e6 5082be 7878be 966ebe a078a0
  aa8cbe b482b4 be8c96 b464e6 b4a0b4 aa96aa 968296 e6b4b4 d2a0c8 e682b4 d264a0 be6482
  dc7878 c8826e e68c8c e66464 e69664 d28c50 e6b450 c8a06e be9682 beb4a0 b4aa8c c8c88c
  beaa64
`);

/** Nearly grey colours for bots. */
export const botPalette = colors(`
  96a08c a0a096 aaaa8c aaaa78 96a078 96aa82 96aa96 82aa82 8ca08c 789664 788c78 64aa82
  78a096 82a096 78aaaa 78a0be 8296aa 8296a0 8c96a0 8ca0aa 96a0a0 6478a0 78828c 8282a0
  8c828c 8c78a0 968296 968ca0 a082a0 aa96aa a078be a07882 aa788c aa8278 aa8282 b48c8c
  be82a0 be7878 be8c78 bea064 aa8c64 a08c82 aa9682 a09678 a0968c a08c96 a096a0 968c96
  b4a0a0
`);

/** For humans, after all colours of `humanPalette` are used. */
export const fallbackPalette = [
  // From dark through the full colour to a light tint: red, green, blue, magenta, cyan, yellow.
  ...ramp(16, (k) => [35 + 10 * k, 0, 0]),
  ...ramp(7, (k) => [195 + 10 * k, 0, 5 + 5 * k]),
  ...ramp(20, (k) => [255, 10 + 10 * k, 45 + 10 * k]),

  ...ramp(15, (k) => [0, 45 + 10 * k, 0]),
  ...ramp(7, (k) => [0, 195 + 10 * k, 5 + 5 * k]),
  ...ramp(20, (k) => [10 + 10 * k, 255, 45 + 10 * k]),

  ...ramp(16, (k) => [0, 0, 35 + 10 * k]),
  ...ramp(7, (k) => [5 + 5 * k, 0, 195 + 10 * k]),
  ...ramp(20, (k) => [45 + 10 * k, 10 + 10 * k, 255]),

  ...ramp(16, (k) => [35 + 10 * k, 0, 35 + 10 * k]),
  ...ramp(7, (k) => [195 + 10 * k, 5 + 5 * k, 195 + 10 * k]),
  ...ramp(18, (k) => [255, 45 + 10 * k, 255]),

  ...ramp(16, (k) => [0, 35 + 10 * k, 35 + 10 * k]),
  ...ramp(7, (k) => [5 + 5 * k, 195 + 10 * k, 195 + 10 * k]),
  ...ramp(18, (k) => [45 + 10 * k, 255, 255]),

  ...ramp(16, (k) => [35 + 10 * k, 35 + 10 * k, 0]),
  ...ramp(7, (k) => [195 + 10 * k, 195 + 10 * k, 5 + 5 * k]),
  ...ramp(18, (k) => [255, 255, 45 + 10 * k]),

  ...colors(`
    d7ffc8 e1ffaf f0faa0 f5f5af 96c8ff a0d7ff aae1ff b4ebfa bef5f0 d2fff5 dcffff e6faff
    f0f0ff fae6ff aabeff b4b4ff c8aaff
  `),
  ...ramp(13, (k) => [190 + 5 * k, 140 + 5 * k, 195 + 5 * k]),
  ...colors(`
    ffcdff ffd2ff ffd2fa ffcdf5 ffd7f5 dca0ff eb96ff f5a0f0 ffaae1 ffb9d7 ffc3eb ffc8dc
    ffd2e6 ffdceb ffdcfa ffe1ff ffe6f5 ffebeb ffd7c3 ffe1b4 ffe6be ffebc8 fff5d2 fff0dc
  `),
];

/**
 * This and `ramp` have to remain function declarations. The constants above call them while the
 * module loads, and an arrow function in a `const` would not be initialised yet.
 */
function colors(hexCodes: string): Color[] {
  // Whitespace and line breaks between the codes are skipped. Only lower-case digits match, so a
  // code like `A3E635` would be left out without an error. A text without any code makes `match`
  // return null, and loading the module fails.
  return hexCodes.match(/[\da-f]{6}/g)!.map((code) => Color.parse(code)!);
}

/**
 * `step` runs from 0 to `steps - 1`. The first ramp of red goes from 35 to 185, the next continues
 * at 195 and reaches (255, 0, 35), and the third goes on with (255, 10, 45). When changing a step
 * count, check that the last step stays within 255 and that the following ramp still fits.
 */
function ramp(steps: number, channels: (step: number) => [number, number, number]): Color[] {
  return Array.from({ length: steps }, (_, step) => new Color(...channels(step)));
}
