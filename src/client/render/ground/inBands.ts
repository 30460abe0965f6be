import type { TileRef } from "../../../protocol/match/terrain";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";

const BAND = 1 << 17;

/** Visits all tiles in several steps: a whole map takes longer than a picture may. */
export function* inBands(
  map: Pick<ReadonlyGameMap, "width" | "height">,
  visit: (tile: TileRef) => void,
): Generator<void> {
  const numTiles = map.width() * map.height();
  for (let start = 0; start < numTiles; start += BAND) {
    const end = Math.min(start + BAND, numTiles);
    for (let tile = start; tile < end; tile++) visit(tile);
    yield;
  }
}
