/*
 * Performs each piece in `tracks` and encodes its two channels as one MP3 in the given folder,
 * which is created if necessary.
 */
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import { encode } from "../encode";
import { duskward } from "./duskward";
import { dw4 } from "./dw4";
import { perform } from "./Piece";
import { war } from "./war";

/**
 * The keys become the file names: `war` gives `war.mp3`.
 */
const tracks = { dw4, duskward, war };
const VARIABLE_RATE = "5.5";

export function writeMusic(folder: string): void {
  mkdirSync(folder, { recursive: true });
  for (const [name, piece] of Object.entries(tracks)) {
    const { left, right } = perform(piece);
    encode(join(folder, `${name}.mp3`), [left, right], ["-q:a", VARIABLE_RATE]);
  }
}
