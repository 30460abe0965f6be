import { DebugSpan } from "../../basics/DebugSpan";
import type { TileRef } from "../../board/GameMap";
import type { ReadonlyGameMap } from "../../board/ReadonlyGameMap";
import { AbstractGraph, type AbstractNode, CLUSTER_SIZE, type Cluster } from "./AbstractGraph";
import { ClusterWaters } from "./ClusterWaters";
import { ConnectedComponents } from "./ConnectedComponents";

/** How much longer than the straight way an edge may be. */
const MAX_DETOUR = 4;

export class AbstractGraphBuilder {
  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly clusterSize = CLUSTER_SIZE,
  ) {}

  build(): AbstractGraph {
    return DebugSpan.wrap("AbstractGraphBuilder:build", () => {
      const components = new ConnectedComponents(this.map);
      components.initialize();
      const graph = new AbstractGraph(this.map, this.clusterSize, components);
      DebugSpan.wrap("nodes", () => this.addNodes(graph));
      DebugSpan.wrap("edges", () => this.addEdges(graph));
      return graph;
    });
  }

  private addNodes(graph: AbstractGraph): void {
    const { clusterSize } = this;
    const width = this.map.width();
    const height = this.map.height();
    const nodeAt = new Map<TileRef, AbstractNode>();
    const addNode = (x: number, y: number): number => {
      const tile = y * width + x;
      let node = nodeAt.get(tile);
      if (!node) {
        node = graph.addNode(x, y, tile);
        nodeAt.set(tile, node);
      }
      return node.id;
    };

    for (let clusterY = 0; clusterY < graph.clustersY; clusterY++) {
      for (let clusterX = 0; clusterX < graph.clustersX; clusterX++) {
        const minX = clusterX * clusterSize;
        const minY = clusterY * clusterSize;
        if (clusterX < graph.clustersX - 1) {
          const x = minX + clusterSize - 1;
          const length = Math.min(clusterSize, height - minY);
          for (const middle of this.crossings(minY * width + x, width, length, 1)) {
            const node = addNode(x, minY + middle);
            graph.addToCluster(node, clusterX, clusterY);
            graph.addToCluster(node, clusterX + 1, clusterY);
          }
        }
        if (clusterY < graph.clustersY - 1) {
          const y = minY + clusterSize - 1;
          const length = Math.min(clusterSize, width - minX);
          for (const middle of this.crossings(y * width + minX, 1, length, width)) {
            const node = addNode(minX + middle, y);
            graph.addToCluster(node, clusterX, clusterY);
            graph.addToCluster(node, clusterX, clusterY + 1);
          }
        }
      }
    }
  }

  /**
   * The middles of the stretches along a border where there is water on both sides,
   * counted in steps from its first tile.
   */
  private crossings(first: TileRef, along: number, length: number, across: number): number[] {
    const { map } = this;
    const middles: number[] = [];
    let start = -1;
    for (let i = 0; i <= length; i++) {
      const tile = first + i * along;
      const isOpen = i < length && map.isWater(tile) && map.isWater(tile + across);
      if (isOpen && start === -1) start = i;
      if (!isOpen && start !== -1) {
        middles.push(start + ((i - start) >> 1));
        start = -1;
      }
    }
    return middles;
  }

  private addEdges(graph: AbstractGraph): void {
    const waters = new ClusterWaters(this.map, graph);
    for (const cluster of graph.getAllClusters()) {
      if (cluster.nodeIds.length > 1) this.addEdgesWithin(graph, cluster, waters);
    }
  }

  private addEdgesWithin(graph: AbstractGraph, cluster: Cluster, waters: ClusterWaters): void {
    const { map } = this;
    const nodes = cluster.nodeIds.map((id) => graph.getNode(id)!);
    waters.enter(cluster);
    nodes.forEach((node, i) => {
      const targets = new Set<number>();
      let farthest = 0;
      for (const other of nodes.slice(i + 1)) {
        if (other.componentId !== node.componentId) continue;
        targets.add(other.id);
        farthest = Math.max(farthest, map.manhattanDist(node.tile, other.tile));
      }
      if (targets.size === 0) return;
      waters.findNode(node.tile, (id, distance) => {
        if (distance > farthest * MAX_DETOUR) return true;
        if (targets.delete(id)) graph.connect(node.id, id, distance, cluster.x, cluster.y);
        return targets.size === 0;
      });
    });
  }
}
