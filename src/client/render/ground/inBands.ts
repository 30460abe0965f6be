import type { TileRef } from "../../../protocol/match/terrain";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";

const TILES_PER_STEP = 1 << 17;

/** Visits all tiles in several steps, because a whole map takes longer than a frame. */
export function* inBands(
  map: Pick<ReadonlyGameMap, "width" | "height">,
  visit: (tile: TileRef) => void,
): Generator<void> {
  const numTiles = map.width() * map.height();
  for (let start = 0; start < numTiles; start += TILES_PER_STEP) {
    const end = Math.min(start + TILES_PER_STEP, numTiles);
    for (let tile = start; tile < end; tile++) visit(tile);
    yield;
  }
}
