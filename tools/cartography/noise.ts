function hash(x: number, y: number, seed: number): number {
  let mixed = Math.imul(x, 0x27d4eb2d) ^ Math.imul(y, 0x165667b1) ^ Math.imul(seed, 0x9e3779b1);
  mixed = Math.imul(mixed ^ (mixed >>> 15), 0x85ebca6b);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35);
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 2 ** 32;
}

function slope(x: number, y: number, seed: number, dx: number, dy: number): number {
  const angle = hash(x, y, seed) * 2 * Math.PI;
  return Math.cos(angle) * dx + Math.sin(angle) * dy;
}

/** Smooth noise between about -1 and 1. Its hills are about one unit apart. */
export function noise(x: number, y: number, seed: number): number {
  const column = Math.floor(x);
  const row = Math.floor(y);
  const dx = x - column;
  const dy = y - row;
  const fadeX = dx * dx * dx * (dx * (dx * 6 - 15) + 10);
  const fadeY = dy * dy * dy * (dy * (dy * 6 - 15) + 10);
  const top =
    slope(column, row, seed, dx, dy) * (1 - fadeX) +
    slope(column + 1, row, seed, dx - 1, dy) * fadeX;
  const bottom =
    slope(column, row + 1, seed, dx, dy - 1) * (1 - fadeX) +
    slope(column + 1, row + 1, seed, dx - 1, dy - 1) * fadeX;
  return 1.5 * (top * (1 - fadeY) + bottom * fadeY);
}

/** Noise for mountains, between 0 and 1: sharp crests with smaller crests on their sides. */
export function ridges(x: number, y: number, octaves: number, seed: number): number {
  let sum = 0;
  let total = 0;
  let strength = 1;
  let scale = 1;
  for (let octave = 0; octave < octaves; octave++) {
    const crest = 1 - Math.abs(noise(x * scale, y * scale, seed + octave));
    sum += strength * crest * crest;
    total += strength;
    strength *= 0.5 * Math.max(0.2, crest);
    scale *= 2.1;
  }
  return sum / total;
}

/** Noise for hilly land, between about -1 and 1: the sum of smooth noise in several sizes. */
export function hills(x: number, y: number, octaves: number, seed: number): number {
  let sum = 0;
  let strength = 0.6;
  let scale = 1;
  for (let octave = 0; octave < octaves; octave++) {
    sum += strength * noise(x * scale, y * scale, seed + octave);
    strength *= 0.5;
    scale *= 2.1;
  }
  return sum;
}
