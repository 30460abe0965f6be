import type { Tile } from "./Tile";

/** Encodes a pattern for the catalogue. Each cell covers 2^scale by 2^scale tiles of the map. */
export function encodePattern(tile: Tile, scale: number): string {
  const { width, height } = tile;
  if (width < 2 || width > 129 || height < 2 || height > 65 || scale < 0 || scale > 7) {
    throw new Error(`A pattern of ${width} by ${height} cells at scale ${scale} cannot be written`);
  }
  const bytes = new Uint8Array(3 + Math.ceil((width * height) / 8));
  bytes[1] = scale | (((width - 2) & 31) << 3);
  bytes[2] = ((width - 2) >> 5) | ((height - 2) << 2);
  for (let cell = 0; cell < width * height; cell++) {
    if (tile.isOn(cell % width, Math.floor(cell / width))) {
      bytes[3 + (cell >> 3)] |= 1 << (cell & 7);
    }
  }
  return Buffer.from(bytes).toString("base64url");
}
