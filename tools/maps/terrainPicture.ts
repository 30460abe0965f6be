/*
 * Converts between PNG files and arrays of tile numbers. Reading looks up each pixel's colour, so
 * any encoding that keeps the colours exact will do. Writing assembles the PNG by hand, with the
 * tile numbers as palette indexes. Both directions depend on the order of the same colour table.
 */
import { writeFile } from "node:fs/promises";
import { crc32, deflateSync } from "node:zlib";
import sharp from "sharp";
import { type SourceTile, terrainColors } from "./terrainColors";

/** The source of a map: one pixel per tile, in rows from the top. */
export interface TerrainPicture {
  width: number;
  height: number;
  /** A `SourceTile` for each pixel. */
  tiles: Uint8Array;
}

/**
 * Packs a colour into one number as the key: 70, 132, 180 becomes 4621492. Two equal colours in
 * the table would leave only the later tile.
 */
const tileOfColor = new Map<number, SourceTile>(
  terrainColors.map(([red, green, blue], tile) => [(red << 16) | (green << 8) | blue, tile]),
);

/**
 * Stops at the first pixel whose colour has no exact match; nearby colours aren't rounded to a
 * terrain.
 */
export async function readTerrainPicture(file: string): Promise<TerrainPicture> {
  const { data, info } = await sharp(file)
    .removeAlpha()
    .toColourspace("srgb")
    .raw()
    .toBuffer({ resolveWithObject: true });
  const { width, height, channels } = info;
  const tiles = new Uint8Array(width * height);
  // The step follows the number of channels that sharp reports.
  for (let tile = 0, at = 0; tile < tiles.length; tile++, at += channels) {
    const kind = tileOfColor.get((data[at] << 16) | (data[at + 1] << 8) | data[at + 2]);
    if (kind === undefined) {
      const color = [data[at], data[at + 1], data[at + 2]].join(", ");
      const place = `${tile % width}, ${Math.floor(tile / width)}`;
      throw new Error(`The colour (${color}) at ${place} is not a terrain colour`);
    }
    tiles[tile] = kind;
  }
  return { width, height, tiles };
}

/**
 * A PNG chunk: the size counts only the data, but the checksum covers the type as well.
 */
function chunk(type: string, data: Uint8Array): Buffer {
  const body = Buffer.concat([Buffer.from(type, "latin1"), data]);
  const size = Buffer.alloc(4);
  size.writeUInt32BE(data.length);
  const sum = Buffer.alloc(4);
  sum.writeUInt32BE(crc32(body));
  return Buffer.concat([size, body, sum]);
}

/** Writes the picture with the exact palette, which general encoders round or reorder. */
export async function writeTerrainPicture(file: string, picture: TerrainPicture): Promise<void> {
  const { width, height, tiles } = picture;
  if (tiles.length !== width * height) {
    throw new Error(`${tiles.length} tiles do not fill ${width} x ${height}`);
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  // Eight bits per pixel, palette colours, then the standard compression and filtering, not
  // interlaced.
  header.set([8, 3, 0, 0, 0], 8);

  // PNG puts a filter byte before each row. It stays 0, for no filter, so the tiles start one byte
  // later.
  const rows = Buffer.alloc((width + 1) * height);
  for (let y = 0; y < height; y++) {
    rows.set(tiles.subarray(y * width, (y + 1) * width), y * (width + 1) + 1);
  }
  await writeFile(
    file,
    Buffer.concat([
      Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
      chunk("IHDR", header),
      chunk("PLTE", Buffer.from(terrainColors.flat())),
      chunk("IDAT", deflateSync(rows, { level: 9, memLevel: 9 })),
      chunk("IEND", Buffer.alloc(0)),
    ]),
  );
}
