import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

/** The component of land tiles; no body of water bears this number. */
const LAND_MARKER = 255;
const LAND = 0;

/**
 * Numbers the bodies of water of a map, from 1, in order of their first tiles.
 *
 * What is known of a map at several times stands on the same arrays: water that is new gets
 * pools of its own, which those who know only the older numbers take for land.
 */
export class ConnectedComponents {
  private readonly beside = new Uint32Array(4);
  /** The pools before it are older than these numbers. */
  private readonly firstNewPool: number;
  private numbers = new Uint32Array(0);

  private constructor(
    private readonly map: ReadonlyGameMap,
    /** The pool that each tile belongs to. */
    private readonly pools: Uint32Array,
    /** Pools that turned out to be one body form a tree, whose root is its own parent. */
    private readonly parents: number[],
    /** Of each root. */
    private readonly firstTiles: number[],
  ) {
    this.firstNewPool = parents.length;
  }

  static of(map: ReadonlyGameMap): ConnectedComponents {
    return DebugSpan.wrap("ConnectedComponents:of", () => {
      const numTiles = map.width() * map.height();
      const components = new ConnectedComponents(map, new Uint32Array(numTiles), [LAND], [-1]);
      for (let tile = 0; tile < numTiles; tile++) if (map.isWater(tile)) components.flood(tile);
      components.assignNumbers();
      return components;
    });
  }

  /** As they are now that these tiles, and no others, turned to water. Ask the newest only. */
  after(sunk: readonly TileRef[]): ConnectedComponents {
    const { map, pools, parents, firstTiles } = this;
    const next = new ConnectedComponents(map, pools, parents, firstTiles);
    for (const tile of sunk) next.flood(tile);
    next.assignNumbers();
    return next;
  }

  getComponentId(tile: TileRef): number {
    return this.isWater(tile) ? this.numbers[this.pools[tile]] : LAND_MARKER;
  }

  /** Whether the tile was water when the numbers were given. */
  isWater(tile: TileRef): boolean {
    const pool = this.pools[tile];
    return pool !== LAND && pool < this.numbers.length;
  }

  /** Adds a tile to the water beside it, and joins all that meets there. */
  private flood(tile: TileRef): void {
    const { map, pools, parents, firstTiles, beside } = this;
    let root = LAND;
    const n = map.neighborsInto(tile, beside);
    for (let i = 0; i < n; i++) {
      const pool = pools[beside[i]];
      if (pool !== LAND) root = this.join(root, this.rootOf(pool));
    }
    if (root < this.firstNewPool) {
      parents.push(parents.length);
      firstTiles.push(tile);
      root = this.join(root, parents.length - 1);
    }
    if (tile < firstTiles[root]) firstTiles[root] = tile;
    pools[tile] = root;
  }

  /** Of two roots, one of which may be missing, the newer stays one. */
  private join(a: number, b: number): number {
    const { parents, firstTiles } = this;
    const older = Math.min(a, b);
    const newer = Math.max(a, b);
    if (older === LAND || older === newer) return newer;
    parents[older] = newer;
    firstTiles[newer] = Math.min(firstTiles[newer], firstTiles[older]);
    return newer;
  }

  private rootOf(pool: number): number {
    const { parents } = this;
    while (parents[pool] !== pool) {
      parents[pool] = parents[parents[pool]];
      pool = parents[pool];
    }
    return pool;
  }

  private assignNumbers(): void {
    const { parents, firstTiles } = this;
    const numbers = new Uint32Array(parents.length);
    const roots = parents.filter((parent, pool) => parent === pool && pool !== LAND);
    roots.sort((a, b) => firstTiles[a] - firstTiles[b]);
    roots.forEach((root, i) => {
      numbers[root] = i + 1 < LAND_MARKER ? i + 1 : i + 2;
    });
    for (let pool = 1; pool < numbers.length; pool++) numbers[pool] = numbers[this.rootOf(pool)];
    numbers[LAND] = LAND_MARKER;
    this.numbers = numbers;
  }
}
