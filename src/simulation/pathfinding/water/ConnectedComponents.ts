import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";

/** The component id of land. No body of water has this id. */
const LAND_MARKER = 255;
const LAND_LABEL = 0;

/**
 * Numbers the bodies of water of a map, from 1, in the order of their first tiles.
 *
 * Each water tile has a label, and a union-find tree joins the labels of one body of water. After a
 * change, `after` returns a new version that shares these arrays. New water gets new labels, which
 * older versions treat as land.
 */
export class ConnectedComponents {
  private readonly neighbors = new Uint32Array(4);
  /** Smaller labels existed before this version. */
  private readonly firstNewLabel: number;
  /** By label. */
  private componentIds = new Uint32Array(0);

  private constructor(
    private readonly map: ReadonlyGameMap,
    /** By tile. */
    private readonly labels: Uint32Array,
    /** By label: the parent in the union-find tree. A root is its own parent. */
    private readonly parents: number[],
    /** By root label: the first tile of the body of water. */
    private readonly firstTiles: number[],
  ) {
    this.firstNewLabel = parents.length;
  }

  static of(map: ReadonlyGameMap): ConnectedComponents {
    return DebugSpan.wrap("ConnectedComponents:of", () => {
      const numTiles = map.width() * map.height();
      const components = new ConnectedComponents(
        map,
        new Uint32Array(numTiles),
        [LAND_LABEL],
        [-1],
      );
      for (let tile = 0; tile < numTiles; tile++) if (map.isWater(tile)) components.addWater(tile);
      components.assignComponentIds();
      return components;
    });
  }

  /** The next version, after exactly these tiles turned into water. Only for the newest version. */
  after(sunk: readonly TileRef[]): ConnectedComponents {
    const { map, labels, parents, firstTiles } = this;
    const next = new ConnectedComponents(map, labels, parents, firstTiles);
    for (const tile of sunk) next.addWater(tile);
    next.assignComponentIds();
    return next;
  }

  getComponentId(tile: TileRef): number {
    return this.isWater(tile) ? this.componentIds[this.labels[tile]] : LAND_MARKER;
  }

  /** Whether the tile was water in this version. */
  isWater(tile: TileRef): boolean {
    const label = this.labels[tile];
    return label !== LAND_LABEL && label < this.componentIds.length;
  }

  /** Adds a new water tile, and joins the bodies of water beside it. */
  private addWater(tile: TileRef): void {
    const { map, labels, parents, firstTiles, neighbors } = this;
    let root = LAND_LABEL;
    const n = map.neighborsInto(tile, neighbors);
    for (let i = 0; i < n; i++) {
      const label = labels[neighbors[i]];
      if (label !== LAND_LABEL) root = this.join(root, this.rootOf(label));
    }
    if (root < this.firstNewLabel) {
      parents.push(parents.length);
      firstTiles.push(tile);
      root = this.join(root, parents.length - 1);
    }
    if (tile < firstTiles[root]) firstTiles[root] = tile;
    labels[tile] = root;
  }

  /** Joins two trees and returns the root, which is the newer one. `LAND_LABEL` means no tree. */
  private join(a: number, b: number): number {
    const { parents, firstTiles } = this;
    const older = Math.min(a, b);
    const newer = Math.max(a, b);
    if (older === LAND_LABEL || older === newer) return newer;
    parents[older] = newer;
    firstTiles[newer] = Math.min(firstTiles[newer], firstTiles[older]);
    return newer;
  }

  private rootOf(label: number): number {
    const { parents } = this;
    while (parents[label] !== label) {
      parents[label] = parents[parents[label]];
      label = parents[label];
    }
    return label;
  }

  private assignComponentIds(): void {
    const { parents, firstTiles } = this;
    const ids = new Uint32Array(parents.length);
    const roots = parents.filter((parent, label) => parent === label && label !== LAND_LABEL);
    roots.sort((a, b) => firstTiles[a] - firstTiles[b]);
    roots.forEach((root, i) => {
      ids[root] = i + 1 < LAND_MARKER ? i + 1 : i + 2;
    });
    for (let label = 1; label < ids.length; label++) ids[label] = ids[this.rootOf(label)];
    ids[LAND_LABEL] = LAND_MARKER;
    this.componentIds = ids;
  }
}
