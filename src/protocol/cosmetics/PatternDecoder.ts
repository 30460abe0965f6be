import { decodeBase64url } from "../base64url";

/**
 * A territory pattern is a small bitmap that repeats over a player's land. Its text is base64url: a
 * version byte, two bytes with scale, width and height, then one bit per cell, row by row.
 */
export interface DecodedPattern {
  readonly width: number;
  readonly height: number;
  /** Each cell covers 2^scale by 2^scale tiles. */
  readonly scale: number;
  /** All bytes of the text; the cells begin at `HEADER_LENGTH`. */
  readonly bytes: Uint8Array;
}

const HEADER_LENGTH = 3;

/** The length of the largest pattern that the header can describe. */
export const MAX_PATTERN_DATA_LENGTH = 1403;

export const defaultPattern = { name: "default", patternData: "AAAAAA" } as const;

export function decodePatternData(text: string): DecodedPattern {
  const bytes = decodeBase64url(text);
  if (bytes.length < HEADER_LENGTH) {
    throw new Error("Pattern data is too short to contain required metadata.");
  }
  const [version, low, high] = bytes;
  if (version !== 0) {
    throw new Error(`Unrecognized pattern version ${version}.`);
  }
  const scale = low & 7;
  const width = (((high & 3) << 5) | (low >> 3)) + 2;
  const height = (high >> 2) + 2;
  if (bytes.length - HEADER_LENGTH < (width * height + 7) >> 3) {
    throw new Error("Pattern data is too short for the specified dimensions.");
  }
  return { width, height, scale, bytes };
}

/** Tells for every tile which of the pattern's two colours it has. */
export class PatternDecoder implements DecodedPattern {
  readonly width: number;
  readonly height: number;
  readonly scale: number;
  readonly bytes: Uint8Array;

  constructor(pattern: { readonly patternData: string }) {
    const { width, height, scale, bytes } = decodePatternData(pattern.patternData);
    this.width = width;
    this.height = height;
    this.scale = scale;
    this.bytes = bytes;
  }

  /** Whether the tile has the primary colour. Coordinates must be whole and not negative. */
  isPrimary(x: number, y: number): boolean {
    const column = (x >> this.scale) % this.width;
    const row = (y >> this.scale) % this.height;
    const cell = row * this.width + column;
    const cells = this.bytes[HEADER_LENGTH + (cell >> 3)];
    if (cells === undefined) {
      throw new Error("Invalid pattern");
    }
    return (cells & (1 << (cell & 7))) === 0;
  }

  scaledWidth(): number {
    return this.width << this.scale;
  }

  scaledHeight(): number {
    return this.height << this.scale;
  }
}
