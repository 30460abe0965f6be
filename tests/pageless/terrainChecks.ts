/** A map file, with data that comes from its bytes alone, and not from the code that built it. */
export interface Terrain {
  width: number;
  height: number;
  bytes: Uint8Array;
  /** For each tile, the id of its connected water. 0 for land. */
  waterIds: Int32Array;
  /** For each tile, the id of its connected land. 0 for water. */
  landIds: Int32Array;
}

export function readTerrain(width: number, height: number, bytes: Uint8Array): Terrain {
  return {
    width,
    height,
    bytes,
    waterIds: findConnectedTiles(width, bytes, "water"),
    landIds: findConnectedTiles(width, bytes, "land"),
  };
}

const landBit = 128;
const shoreBit = 64;
const oceanBit = 32;

export const isLand = (byte: number) => byte >= landBit;
export const isImpassable = (byte: number) => (byte & 159) === 159;

/** Visits every pair of tiles that share an edge. */
function forEachPair({ width, bytes }: Terrain, visit: (tile: number, next: number) => void): void {
  for (let tile = 0; tile < bytes.length; tile++) {
    if ((tile + 1) % width !== 0) {
      visit(tile, tile + 1);
    }
    if (tile + width < bytes.length) {
      visit(tile, tile + width);
    }
  }
}

/** Describes a tile whose bits contradict the tiles around it, if there is one. */
export function findTerrainFault(terrain: Terrain): string | undefined {
  const { width, bytes } = terrain;
  const isShore = new Uint8Array(bytes.length);
  let mixed = -1;
  forEachPair(terrain, (tile, next) => {
    const byte = bytes[tile];
    const other = bytes[next];
    if (isLand(byte) !== isLand(other)) {
      if (!isImpassable(byte) && !isImpassable(other)) {
        isShore[tile] = 1;
        isShore[next] = 1;
      }
    } else if (!isLand(byte) && (byte & oceanBit) !== (other & oceanBit)) {
      mixed = tile;
    }
  });
  if (mixed >= 0) {
    return `lake and ocean meet at ${mixed}`;
  }

  const depth = new Uint8Array(bytes.length).fill(255);
  const queue = new Int32Array(bytes.length);
  let end = 0;
  const reach = (tile: number, steps: number) => {
    if (depth[tile] === 255 && !isLand(bytes[tile])) {
      depth[tile] = steps;
      queue[end++] = tile;
    }
  };
  for (let tile = 0; tile < bytes.length; tile++) {
    if (isShore[tile] !== (bytes[tile] & shoreBit) / shoreBit) {
      return `wrong shoreline bit at ${tile}`;
    }
    if (isShore[tile]) {
      reach(tile, 0);
    }
  }
  for (let at = 0; at < end; at++) {
    const tile = queue[at];
    const steps = Math.min(62, depth[tile] + 1);
    if (tile % width > 0) reach(tile - 1, steps);
    if ((tile + 1) % width > 0) reach(tile + 1, steps);
    if (tile >= width) reach(tile - width, steps);
    if (tile + width < bytes.length) reach(tile + width, steps);
  }
  const wrong = bytes.findIndex(
    (byte, tile) => !isLand(byte) && (byte & 31) !== Math.min(31, Math.ceil(depth[tile] / 2)),
  );
  return wrong < 0 ? undefined : `wrong distance to land at ${wrong}`;
}

/**
 * Gives each connected water or land an id. Tiles of land are also connected at their corners.
 * For speed on large maps, it joins whole stretches of a row to those in the row above.
 */
function findConnectedTiles(width: number, bytes: Uint8Array, kind: "water" | "land"): Int32Array {
  const wantedBit = kind === "land" ? landBit : 0;
  const overlap = kind === "land" ? 1 : 0;
  const numbers = new Int32Array(bytes.length);
  const parents = [0];
  const rootOf = (number: number) => {
    let root = number;
    while (parents[root] !== root) {
      root = parents[root];
    }
    parents[number] = root;
    return root;
  };
  for (let row = 0; row < bytes.length; row += width) {
    for (let start = row; start < row + width; start++) {
      if ((bytes[start] & landBit) !== wantedBit) {
        continue;
      }
      let end = start + 1;
      while (end < row + width && (bytes[end] & landBit) === wantedBit) {
        end++;
      }
      const number = parents.push(parents.length) - 1;
      numbers.fill(number, start, end);
      let last = 0;
      const stop = Math.min(row + width, end + overlap) - width;
      for (let above = Math.max(row, start - overlap) - width; row > 0 && above < stop; above++) {
        if (numbers[above] !== last) {
          last = numbers[above];
          if (last > 0) {
            parents[rootOf(last)] = rootOf(number);
          }
        }
      }
      start = end;
    }
  }
  const roots = Int32Array.from(parents, (_, number) => rootOf(number));
  return numbers.map((number) => roots[number]);
}

/**
 * Describes a place where the map at half the size would mislead a ship, if there is one: a
 * shore without water, a passage through land, or a closed strait.
 */
export function findPassageFault(full: Terrain, half: Terrain): string | undefined {
  const isWater = (cell: number) => !isLand(half.bytes[cell] ?? landBit);
  for (let tile = 0; tile < full.bytes.length; tile++) {
    if (full.bytes[tile] & shoreBit) {
      const x = (tile % full.width) >> 1;
      const cell = (Math.floor(tile / full.width) >> 1) * half.width + x;
      const hasWater =
        isWater(cell) ||
        isWater(cell - half.width) ||
        isWater(cell + half.width) ||
        (x > 0 && isWater(cell - 1)) ||
        (x < half.width - 1 && isWater(cell + 1));
      if (!hasWater) {
        return `the shore at ${tile} has no water`;
      }
    }
  }

  const cornerOf = (cell: number) =>
    2 * (Math.floor(cell / half.width) * full.width + (cell % half.width));
  const areWater = (tile: number, next: number) =>
    !isLand(full.bytes[tile]) && !isLand(full.bytes[next]);
  let leak = -1;
  forEachPair(half, (cell, next) => {
    if (isWater(cell) && isWater(next)) {
      const [across, along] = next === cell + 1 ? [1, full.width] : [full.width, 1];
      const edge = cornerOf(cell) + across;
      if (!areWater(edge, edge + across) && !areWater(edge + along, edge + along + across)) {
        leak = cell;
      }
    }
  });
  if (leak >= 0) {
    return `cell ${leak} leads through land`;
  }

  // A closed strait cuts a water in two. If ships can still sail around, it joins two lands
  // instead. Lands of less than 24 tiles are only rocks, and may be joined.
  const landSizes = new Int32Array(full.bytes.length + 1);
  for (const land of full.landIds) {
    landSizes[land]++;
  }
  const halfWaterOf = new Int32Array(full.bytes.length + 1);
  const landOf = new Int32Array(half.bytes.length + 1);
  for (let cell = 0; cell < half.bytes.length; cell++) {
    const corner = cornerOf(cell);
    const halfWater = half.waterIds[cell];
    const halfLand = half.landIds[cell];
    for (const tile of [corner, corner + 1, corner + full.width, corner + full.width + 1]) {
      const water = full.waterIds[tile];
      const land = full.landIds[tile];
      if (halfWater && water) {
        halfWaterOf[water] ||= halfWater;
        if (halfWaterOf[water] !== halfWater) {
          return `a water is cut in two at ${tile}`;
        }
      } else if (halfLand && land && landSizes[land] >= 24) {
        landOf[halfLand] ||= land;
        if (landOf[halfLand] !== land) {
          return `a strait is closed at ${tile}`;
        }
      }
    }
  }
  return undefined;
}
