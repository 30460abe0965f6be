import type { SeededRandom } from "../../basics/SeededRandom";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

/** Warheads fall at most this many tiles from the aimed tile. */
const MAX_DISTANCE = 1500;
const MIN_SPREAD = 55;
const WARHEAD_COUNT = 350;
const MAX_CALLS = 1000;
const MAX_TRIES = 100;

interface Aim {
  tile: TileRef;
  /** The small id of the owner whose land is hit. */
  targetID: number;
}

/** The aimed tile and random tiles of the same owner around it, the farthest first. */
export function selectDestinations(
  map: ReadonlyGameMap,
  aim: Aim,
  random: SeededRandom,
): TileRef[] {
  const spread = new SpreadTiles(map);
  spread.add(aim.tile);
  for (let call = 0; call < MAX_CALLS && spread.tiles.length < WARHEAD_COUNT; call++) {
    const tile = tryGenerateTarget(map, aim, random, spread);
    if (tile !== null) spread.add(tile);
  }
  const distance = (tile: TileRef) => map.manhattanDist(tile, aim.tile);
  return spread.tiles.sort((a, b) => distance(b) - distance(a));
}

function tryGenerateTarget(
  map: ReadonlyGameMap,
  aim: Aim,
  random: SeededRandom,
  spread: SpreadTiles,
): TileRef | null {
  const baseX = map.x(aim.tile);
  const baseY = map.y(aim.tile);
  for (let attempt = 0; attempt < MAX_TRIES; attempt++) {
    // One random number gives both coordinates.
    const r = random.next();
    const scattered = r * 15485863;
    const s = scattered - Math.floor(scattered);
    const x = Math.round(r * MAX_DISTANCE * 2 - MAX_DISTANCE + baseX);
    const y = Math.round(s * MAX_DISTANCE * 2 - MAX_DISTANCE + baseY);
    if (!map.isValidCoord(x, y)) continue;
    const tile = map.ref(x, y);
    if (map.ownerID(tile) !== aim.targetID || !map.isLand(tile)) continue;
    if (map.euclideanDistSquared(tile, aim.tile) > MAX_DISTANCE * MAX_DISTANCE) continue;
    if (!spread.isOverlapping(x, y)) return tile;
  }
  return null;
}

/**
 * Tiles with a minimum distance from each other, in a grid whose cells are too small for two of
 * them.
 */
class SpreadTiles {
  private static readonly CELL = (MIN_SPREAD + 1) >> 1;
  readonly tiles: TileRef[] = [];
  private readonly columns: number;
  private readonly rows: number;
  /** The tile of each cell plus one, or 0 for an empty cell. */
  private readonly cells: Uint32Array;

  constructor(private readonly map: ReadonlyGameMap) {
    this.columns = Math.ceil(map.width() / SpreadTiles.CELL);
    this.rows = Math.ceil(map.height() / SpreadTiles.CELL);
    this.cells = new Uint32Array(this.columns * this.rows);
  }

  add(tile: TileRef): void {
    this.tiles.push(tile);
    const column = Math.floor(this.map.x(tile) / SpreadTiles.CELL);
    const row = Math.floor(this.map.y(tile) / SpreadTiles.CELL);
    this.cells[row * this.columns + column] = tile + 1;
  }

  isOverlapping(x: number, y: number): boolean {
    const { map, columns, rows, cells } = this;
    const column = Math.floor(x / SpreadTiles.CELL);
    const row = Math.floor(y / SpreadTiles.CELL);
    const lastColumn = Math.min(columns - 1, column + 2);
    const lastRow = Math.min(rows - 1, row + 2);
    for (let r = Math.max(0, row - 2); r <= lastRow; r++) {
      for (let c = Math.max(0, column - 2); c <= lastColumn; c++) {
        const tile = cells[r * columns + c] - 1;
        if (tile < 0) continue;
        if (Math.abs(map.x(tile) - x) + Math.abs(map.y(tile) - y) < MIN_SPREAD) return true;
      }
    }
    return false;
  }
}
