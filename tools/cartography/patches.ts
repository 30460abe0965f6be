/** Calls `visit` for each connected patch of suitable tiles, with the indexes of its tiles. */
export function forEachPatch(
  tiles: Uint8Array,
  width: number,
  isSuitable: (value: number) => boolean,
  visit: (patch: Int32Array) => void,
): void {
  // Suitability is noted before the first visit, so `visit` may change `tiles` without disturbing
  // the search.
  const seen = Uint8Array.from(tiles, (value) => (isSuitable(value) ? 0 : 1));
  const queue = new Int32Array(tiles.length);
  for (let start = 0; start < tiles.length; start++) {
    if (seen[start]) {
      continue;
    }
    let end = 0;
    const add = (tile: number) => {
      if (!seen[tile]) {
        seen[tile] = 1;
        queue[end++] = tile;
      }
    };
    add(start);
    for (let at = 0; at < end; at++) {
      const tile = queue[at];
      // The column checks keep a patch from continuing across the left or right edge into another
      // row.
      const x = tile % width;
      if (tile >= width) {
        add(tile - width);
      }
      if (tile + width < tiles.length) {
        add(tile + width);
      }
      if (x > 0) {
        add(tile - 1);
      }
      if (x < width - 1) {
        add(tile + 1);
      }
    }
    // The queue is reused for the next patch, so the visitor gets a copy.
    visit(queue.slice(0, end));
  }
}
