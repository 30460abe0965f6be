import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { AbstractGraph, AbstractNode } from "./AbstractGraph";

/** Finds the node nearest to a tile by distance only, without a search, so it is fast. */
export class ClusterNodeResolver {
  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly graph: AbstractGraph,
  ) {}

  resolveTarget(tile: TileRef): AbstractNode | null {
    return this.getClusterNode(tile);
  }

  /** Finds the nearest node of each tile. For each node found, returns the nearest of its tiles. */
  resolveSourcesToNodes(tiles: readonly TileRef[]): Map<number, TileRef> {
    const { map } = this;
    const tileOfNode = new Map<number, TileRef>();
    for (const tile of tiles) {
      const node = this.getClusterNode(tile);
      if (!node) continue;
      const known = tileOfNode.get(node.id);
      if (
        known === undefined ||
        map.manhattanDist(tile, node.tile) < map.manhattanDist(known, node.tile)
      ) {
        tileOfNode.set(node.id, tile);
      }
    }
    return tileOfNode;
  }

  getClusterNode(tile: TileRef): AbstractNode | null {
    const { map, graph } = this;
    const clusterX = Math.floor(map.x(tile) / graph.clusterSize);
    const clusterY = Math.floor(map.y(tile) / graph.clusterSize);
    const component = graph.getComponentId(tile);
    const isKnownWater = graph.isWater(tile);
    let nearest: AbstractNode | null = null;
    let shortest = Number.POSITIVE_INFINITY;
    for (const id of graph.getCluster(clusterX, clusterY)?.nodeIds ?? []) {
      const node = graph.getNode(id)!;
      // A node in other water is useless, even if it is the nearest.
      if (isKnownWater && node.componentId !== component) continue;
      const distance = map.manhattanDist(tile, node.tile);
      if (distance < shortest) {
        nearest = node;
        shortest = distance;
      }
    }
    return nearest;
  }
}
