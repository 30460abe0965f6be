import { exp } from "./exactMath";

export function clamp(value: number, min: number, max: number): number {
  return Math.min(Math.max(value, min), max);
}

/** An S-shaped curve from 0 to 1 that crosses one half at `middle`. */
export function sigmoid(x: number, steepness: number, middle: number): number {
  return 1 / (1 + exp(-steepness * (x - middle)));
}

/** Rounds down. Infinity becomes `Number.MAX_SAFE_INTEGER`, -Infinity its negative. */
export function toBigIntSafe(value: number): bigint {
  if (value === Number.POSITIVE_INFINITY) return BigInt(Number.MAX_SAFE_INTEGER);
  if (value === Number.NEGATIVE_INFINITY) return BigInt(-Number.MAX_SAFE_INTEGER);
  return BigInt(Math.floor(value));
}

export function bigMin(a: bigint, b: bigint): bigint {
  return a < b ? a : b;
}
