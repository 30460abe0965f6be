/** What a map file must keep to, worked out anew from its bytes and not the way they were built. */
export interface Terrain {
  width: number;
  height: number;
  bytes: Uint8Array;
  /** The number of each tile's water, and of its land; 0 where it is the other. */
  waters: Int32Array;
  lands: Int32Array;
}

export function survey(width: number, height: number, bytes: Uint8Array): Terrain {
  return {
    width,
    height,
    bytes,
    waters: numberPatches(width, bytes, "water"),
    lands: numberPatches(width, bytes, "land"),
  };
}

const landBit = 128;
const shoreBit = 64;
const oceanBit = 32;

export const isLand = (byte: number) => byte >= landBit;
export const isImpassable = (byte: number) => (byte & 159) === 159;

/** Visits every two tiles that lie side by side or one above the other. */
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

/** The first tile whose bits do not fit its surroundings, and what is wrong with it. */
export function findTerrainFault(terrain: Terrain): string | undefined {
  const { width, bytes } = terrain;
  const isShore = new Uint8Array(bytes.length);
  let mixed = -1;
  forEachPair(terrain, (tile, next) => {
    const byte = bytes[tile]!;
    const other = bytes[next]!;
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
    if (depth[tile] === 255 && !isLand(bytes[tile]!)) {
      depth[tile] = steps;
      queue[end++] = tile;
    }
  };
  for (let tile = 0; tile < bytes.length; tile++) {
    if (isShore[tile] !== (bytes[tile]! & shoreBit) / shoreBit) {
      return `wrong shoreline bit at ${tile}`;
    }
    if (isShore[tile]) {
      reach(tile, 0);
    }
  }
  for (let at = 0; at < end; at++) {
    const tile = queue[at]!;
    const steps = Math.min(62, depth[tile]! + 1);
    if (tile % width > 0) reach(tile - 1, steps);
    if ((tile + 1) % width > 0) reach(tile + 1, steps);
    if (tile >= width) reach(tile - width, steps);
    if (tile + width < bytes.length) reach(tile + width, steps);
  }
  const wrong = bytes.findIndex(
    (byte, tile) => !isLand(byte) && (byte & 31) !== Math.min(31, Math.ceil(depth[tile]! / 2)),
  );
  return wrong < 0 ? undefined : `wrong distance to land at ${wrong}`;
}

/**
 * Numbers the connected waters, or the lands, which also hold together at corners. It
 * joins whole stretches of a row to those above them, which is quick on large maps.
 */
function numberPatches(width: number, bytes: Uint8Array, kind: "water" | "land"): Int32Array {
  const sign = kind === "land" ? landBit : 0;
  const overlap = kind === "land" ? 1 : 0;
  const numbers = new Int32Array(bytes.length);
  const parents = [0];
  const rootOf = (number: number) => {
    let root = number;
    while (parents[root] !== root) {
      root = parents[root]!;
    }
    parents[number] = root;
    return root;
  };
  for (let row = 0; row < bytes.length; row += width) {
    for (let start = row; start < row + width; start++) {
      if ((bytes[start]! & landBit) !== sign) {
        continue;
      }
      let end = start + 1;
      while (end < row + width && (bytes[end]! & landBit) === sign) {
        end++;
      }
      const number = parents.push(parents.length) - 1;
      numbers.fill(number, start, end);
      let last = 0;
      const stop = Math.min(row + width, end + overlap) - width;
      for (let above = Math.max(row, start - overlap) - width; row > 0 && above < stop; above++) {
        if (numbers[above] !== last) {
          last = numbers[above]!;
          if (last > 0) {
            parents[rootOf(last)] = rootOf(number);
          }
        }
      }
      start = end;
    }
  }
  return numbers.map((number) => rootOf(number));
}

/**
 * The first place where a map at half the size would mislead a ship: a shore without
 * water, a strait closed, or a way through land.
 */
export function findPassageFault(full: Terrain, half: Terrain): string | undefined {
  const cells = new Int32Array(full.bytes.length);
  for (let y = 0, tile = 0; y < full.height; y++) {
    for (let x = 0; x < full.width; x++, tile++) {
      cells[tile] = (y >> 1) * half.width + (x >> 1);
    }
  }
  const isWater = (cell: number) => cell in half.bytes && !isLand(half.bytes[cell]!);
  for (let tile = 0; tile < full.bytes.length; tile++) {
    if (full.bytes[tile]! & shoreBit) {
      const cell = cells[tile]!;
      const x = cell % half.width;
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

  const isCrossed = new Uint8Array(2 * half.bytes.length);
  const crossing = (cell: number, next: number) => 2 * cell + (next === cell + 1 ? 1 : 0);
  forEachPair(full, (tile, next) => {
    const cell = cells[tile]!;
    if (cell !== cells[next]! && !isLand(full.bytes[tile]!) && !isLand(full.bytes[next]!)) {
      isCrossed[crossing(cell, cells[next]!)] = 1;
    }
  });
  let leak = -1;
  forEachPair(half, (cell, next) => {
    if (isWater(cell) && isWater(next) && !isCrossed[crossing(cell, next)]) {
      leak = cell;
    }
  });
  if (leak >= 0) {
    return `cell ${leak} leads through land`;
  }

  // A strait closed by mistake joins two lands, even where ships find another way round.
  for (const kind of ["waters", "lands"] as const) {
    const patches = full[kind];
    const halfPatches = half[kind];
    const patchOf = new Int32Array(halfPatches.length + 1);
    const halfPatchOf = new Int32Array(patches.length + 1);
    for (let tile = 0; tile < patches.length; tile++) {
      const patch = patches[tile]!;
      const halfPatch = patch && halfPatches[cells[tile]!]!;
      if (halfPatch) {
        patchOf[halfPatch] ||= patch;
        halfPatchOf[patch] ||= halfPatch;
        if (patchOf[halfPatch] !== patch) {
          return `two ${kind} become one at ${tile}`;
        }
        if (halfPatchOf[patch] !== halfPatch) {
          return `one of the ${kind} falls apart at ${tile}`;
        }
      }
    }
  }
  return undefined;
}
