import type { GameMap, TileRef } from "../../board/GameMap";
import { TileSet } from "../../board/TileSet";
import type { WaterNavigation } from "../../model/WaterNavigation";
import { miniTile } from "../transformers/MiniMapTransformer";
import type { AbstractGraph } from "./AbstractGraph";
import { AbstractGraphBuilder } from "./AbstractGraphBuilder";
import { AdjacentWater } from "./AdjacentWater";
import { AStarWaterHierarchical } from "./AStarWaterHierarchical";
import { joinOcean, updateDepths, updateShorelines } from "./newWater";

const REBUILD_INTERVAL_TICKS = 20;

// Values in place of a component id.
const UNKNOWN = 0;
const NO_WATER = -1;

/** Turns land into water, and keeps the water graph of the match up to date. */
export class WaterManager implements WaterNavigation {
  private readonly graphBuilder: AbstractGraphBuilder;
  private graph: AbstractGraph | null = null;
  private hierarchical: AStarWaterHierarchical | null = null;
  private version = 0;
  /** The mini map tiles that turned into water since the graph was built. */
  private sunkCells: TileRef[] = [];
  private lastRebuild = 0;
  private pending = new TileSet();
  /** Cached by mini map tile: a boat needs the components of all coast tiles of its player. */
  private readonly components: Int32Array;
  /** The result of `gatherCells`: a mini map tile, its neighbors and their neighbors. */
  private readonly cells = new Uint32Array(21);
  private readonly neighbors = new Uint32Array(4);
  private readonly adjacentWater: AdjacentWater;

  constructor(
    private readonly map: GameMap,
    private readonly miniMap: GameMap,
    private readonly disableNavMesh: boolean,
  ) {
    this.graphBuilder = new AbstractGraphBuilder(miniMap);
    this.adjacentWater = new AdjacentWater(miniMap);
    this.components = new Int32Array(miniMap.width() * miniMap.height());
    if (!disableNavMesh) this.buildGraph();
  }

  /** The tile turns into water at the end of the tick, unless a player owns it by then. */
  queueTile(tile: TileRef): void {
    this.pending.add(tile);
  }

  /** Returns the tiles whose terrain changed. */
  tick(ticks: number): readonly TileRef[] {
    const changed = this.pending.size > 0 ? this.sinkPending() : [];
    const isRebuildDue = ticks - this.lastRebuild >= REBUILD_INTERVAL_TICKS;
    if (this.sunkCells.length > 0 && isRebuildDue && !this.disableNavMesh) {
      this.lastRebuild = ticks;
      this.buildGraph();
      this.version++;
    }
    return changed;
  }

  waterGraphVersion(): number {
    return this.version;
  }

  miniWaterHPA(): AStarWaterHierarchical | null {
    return this.hierarchical;
  }

  miniWaterGraph(): AbstractGraph | null {
    return this.graph;
  }

  getWaterComponent(tile: TileRef): number | null {
    const { graph, components } = this;
    if (graph === null) return 0;
    const cell = miniTile(this.map, this.miniMap, tile);
    if (components[cell] === UNKNOWN) components[cell] = this.findComponent(graph, cell);
    return components[cell] === NO_WATER ? null : components[cell];
  }

  private findComponent(graph: AbstractGraph, cell: TileRef): number {
    const { cells } = this;
    // The first choice is the water where ships start. Otherwise, a port at the sea could get the
    // component of a pond behind it.
    const water = this.adjacentWater.find(cell);
    if (water !== null && graph.isWater(water)) return graph.getComponentId(water);
    const count = this.gatherCells(graph, cell);
    for (let i = 0; i < count; i++) {
      if (graph.isWater(cells[i])) return graph.getComponentId(cells[i]);
    }
    return NO_WATER;
  }

  hasWaterComponent(tile: TileRef, component: number): boolean {
    const { graph, cells } = this;
    if (graph === null) return true;
    const count = this.gatherCells(graph, miniTile(this.map, this.miniMap, tile));
    for (let i = 0; i < count; i++) {
      if (graph.getComponentId(cells[i]) === component) return true;
    }
    return false;
  }

  private buildGraph(): void {
    this.graph = this.graphBuilder.build(this.sunkCells);
    this.components.fill(UNKNOWN);
    this.sunkCells = [];
    this.hierarchical = new AStarWaterHierarchical(this.miniMap, this.graph, this.hierarchical);
  }

  private sinkPending(): TileRef[] {
    const { map } = this;
    const sunk = this.pending
      .toArray()
      .filter((tile) => map.isLand(tile) && !map.hasOwner(tile) && !map.isImpassable(tile));
    this.pending = new TileSet();
    sunk.forEach((tile) => {
      map.setFallout(tile, false);
      map.setWater(tile);
    });
    return sunk.length > 0 ? this.finalizeWaterChanges(sunk) : [];
  }

  private finalizeWaterChanges(sunk: Uint32Array): TileRef[] {
    const changed = new TileSet(sunk);
    joinOcean(this.map, sunk, changed);
    updateDepths(this.map, sunk, changed);
    updateShorelines(this.map, sunk, changed);
    this.sinkMiniCells(sunk);
    this.components.fill(UNKNOWN);
    const tiles = new Array<TileRef>(changed.size);
    changed.toArray().forEach((tile, i) => {
      tiles[i] = tile;
    });
    return tiles;
  }

  /** A mini map tile is water if at most one of its four map tiles is land. */
  private sinkMiniCells(sunk: Uint32Array): void {
    const { map, miniMap } = this;
    for (const tile of sunk) {
      const cellX = map.x(tile) >> 1;
      const cellY = map.y(tile) >> 1;
      if (!miniMap.isValidCoord(cellX, cellY)) continue;
      const cell = miniMap.ref(cellX, cellY);
      if (miniMap.isWater(cell)) continue;
      let onMap = 0;
      let waters = 0;
      for (let y = cellY * 2; y < Math.min(cellY * 2 + 2, map.height()); y++) {
        for (let x = cellX * 2; x < Math.min(cellX * 2 + 2, map.width()); x++) {
          onMap++;
          if (map.isWater(map.ref(x, y))) waters++;
        }
      }
      if (waters < Math.min(3, onMap)) continue;
      miniMap.setWater(cell);
      if (miniMap.isWater(cell)) this.sunkCells.push(cell);
    }
  }

  /**
   * Writes the mini map tiles that may be the water of `cell` into `cells`, the nearest first, and
   * returns their number. For a water tile, that is only the tile itself.
   */
  private gatherCells(graph: AbstractGraph, cell: TileRef): number {
    const { miniMap, cells, neighbors } = this;
    cells[0] = cell;
    if (graph.isWater(cell)) return 1;
    let count = 1;
    for (let inner = 0, end = 1; inner < end; inner++) {
      const n = miniMap.neighborsInto(cells[inner], neighbors);
      for (let i = 0; i < n; i++) cells[count++] = neighbors[i];
      if (inner === 0) end = count;
    }
    return count;
  }
}
