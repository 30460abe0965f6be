import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { AbstractGraph, Cluster } from "./AbstractGraph";

const NO_NODE = -1;

// Values in place of a distance.
const UNREACHED = -1;
const BLOCKED = -2;

/**
 * The water of one cluster, copied to a small grid for fast searches. Nodes on the upper and left
 * border lie in the neighbor clusters, so the grid has an extra row and column for them. The edge
 * of the grid is blocked, so that a search can't leave it.
 */
export class ClusterWater {
  private readonly stride: number;
  private readonly nodeIds: Int32Array;
  /** The start values of `distances`: `UNREACHED` for water, otherwise `BLOCKED`. */
  private readonly cells: Int32Array;
  private readonly distances: Int32Array;
  private readonly queue: Int32Array;
  private readonly neighborOffsets: readonly number[];
  private minX = 0;
  private minY = 0;

  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly graph: AbstractGraph,
  ) {
    this.stride = graph.clusterSize + 2;
    const numCells = this.stride * (graph.clusterSize + 3);
    this.nodeIds = new Int32Array(numCells);
    this.cells = new Int32Array(numCells);
    this.distances = new Int32Array(numCells);
    this.queue = new Int32Array(numCells);
    this.neighborOffsets = [-this.stride, this.stride, -1, 1];
  }

  /** Must be called before `findNode`. */
  load(cluster: Cluster): void {
    const { map, graph, nodeIds, cells } = this;
    const width = map.width();
    this.minX = cluster.x * graph.clusterSize;
    this.minY = cluster.y * graph.clusterSize;
    const endX = Math.min(width, this.minX + graph.clusterSize);
    const endY = Math.min(map.height(), this.minY + graph.clusterSize);

    nodeIds.fill(NO_NODE);
    cells.fill(BLOCKED);
    for (let y = this.minY; y < endY; y++) {
      let cell = this.cellAt(this.minX, y);
      for (let tile = y * width + this.minX; tile < y * width + endX; tile++, cell++) {
        if (graph.isWater(tile)) cells[cell] = UNREACHED;
      }
    }
    for (const id of cluster.nodeIds) {
      const { x, y } = graph.getNode(id)!;
      const cell = this.cellAt(x, y);
      nodeIds[cell] = id;
      cells[cell] = UNREACHED;
    }
  }

  /**
   * Calls `accepts` for the nodes that a ship can reach inside the cluster, the nearest first, and
   * returns the first node that it accepts.
   */
  findNode(from: TileRef, accepts: (nodeId: number, distance: number) => boolean): number | null {
    const { nodeIds, distances, queue, neighborOffsets } = this;
    distances.set(this.cells);
    const start = this.cellAt(this.map.x(from), this.map.y(from));
    distances[start] = 0;
    queue[0] = start;
    let queued = 1;
    for (let next = 0; next < queued; next++) {
      const cell = queue[next];
      const distance = distances[cell];
      const node = nodeIds[cell];
      if (node !== NO_NODE && accepts(node, distance)) return node;
      for (let i = 0; i < 4; i++) {
        const neighbor = cell + neighborOffsets[i];
        if (distances[neighbor] !== UNREACHED) continue;
        distances[neighbor] = distance + 1;
        queue[queued++] = neighbor;
      }
    }
    return null;
  }

  private cellAt(x: number, y: number): number {
    return (y - this.minY + 2) * this.stride + x - this.minX + 1;
  }
}
