import type { Point } from "./shapes";

/** The rings of a file in `data/`. Each ring is a list of alternating longitudes and latitudes. */
export function ringsOf(file: readonly (readonly number[])[]): Point[][] {
  return file.map((flat) =>
    Array.from({ length: flat.length / 2 }, (_, i): Point => [flat[2 * i], flat[2 * i + 1]]),
  );
}
