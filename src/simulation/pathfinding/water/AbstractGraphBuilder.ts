import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import { AbstractGraph, type AbstractNode, CLUSTER_SIZE, type Cluster } from "./AbstractGraph";
import { ClusterWaters } from "./ClusterWaters";
import { ConnectedComponents } from "./ConnectedComponents";

/** How much longer than the straight way an edge may be. */
const MAX_DETOUR = 4;

/** A way between two nodes of a cluster, told by their places in its list. */
interface Way {
  from: number;
  to: number;
  distance: number;
}

/** Builds the graph of a map, and builds it anew after the water changed. */
export class AbstractGraphBuilder {
  private components: ConnectedComponents | null = null;
  private waysOfCluster: (Way[] | undefined)[] = [];

  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly clusterSize = CLUSTER_SIZE,
  ) {}

  /**
   * `sunk` are the tiles that turned to water since the last time. Only the clusters beside
   * them are searched again; the graph is the same as if all were.
   */
  build(sunk: readonly TileRef[] = []): AbstractGraph {
    return DebugSpan.wrap("AbstractGraphBuilder:build", () => {
      this.components = this.components?.after(sunk) ?? ConnectedComponents.of(this.map);
      const graph = new AbstractGraph(this.map, this.clusterSize, this.components);
      for (const tile of sunk) this.forgetWaysAround(graph, tile);
      DebugSpan.wrap("nodes", () => this.addNodes(graph));
      DebugSpan.wrap("edges", () => this.addEdges(graph));
      DebugSpan.set("nodes", () => graph.getAllNodes());
      DebugSpan.set("edges", () => graph.getAllEdges());
      DebugSpan.set("$numNodes", () => graph.nodeCount);
      DebugSpan.set("$numEdges", () => graph.edgeCount);
      DebugSpan.set("$numClusters", () => graph.clustersX * graph.clustersY);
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
    graph.getAllClusters().forEach((cluster, key) => {
      const nodes = cluster.nodeIds.map((id) => graph.getNode(id)!);
      this.waysOfCluster[key] ??= findWays(waters, cluster, nodes);
      for (const { from, to, distance } of this.waysOfCluster[key]) {
        if (distance > this.longestWay(nodes, from)) continue;
        graph.connect(nodes[from].id, nodes[to].id, distance, cluster.x, cluster.y);
      }
    });
  }

  /** It depends on all later nodes of the same water, wherever they meet. */
  private longestWay(nodes: readonly AbstractNode[], from: number): number {
    const { tile, componentId } = nodes[from];
    let farthest = 0;
    for (let i = from + 1; i < nodes.length; i++) {
      if (nodes[i].componentId !== componentId) continue;
      farthest = Math.max(farthest, this.map.manhattanDist(tile, nodes[i].tile));
    }
    return farthest * MAX_DETOUR;
  }

  /** The nodes of a cluster depend on the tiles beyond its borders too. */
  private forgetWaysAround(graph: AbstractGraph, tile: TileRef): void {
    const { map, clusterSize, waysOfCluster } = this;
    for (const near of [tile, ...map.neighbors(tile)]) {
      const clusterX = Math.floor(map.x(near) / clusterSize);
      const clusterY = Math.floor(map.y(near) / clusterSize);
      waysOfCluster[graph.getClusterKey(clusterX, clusterY)] = undefined;
    }
  }
}

/** From each node to those after it, the nearest first. */
function findWays(waters: ClusterWaters, cluster: Cluster, nodes: readonly AbstractNode[]): Way[] {
  const ways: Way[] = [];
  if (nodes.length < 2) return ways;
  waters.enter(cluster);
  nodes.forEach((node, from) => {
    let missing = nodes.filter((o, i) => i > from && o.componentId === node.componentId).length;
    if (missing === 0) return;
    waters.findNode(node.tile, (id, distance) => {
      const to = cluster.nodeIds.indexOf(id);
      if (to > from) {
        ways.push({ from, to, distance });
        missing--;
      }
      return missing === 0;
    });
  });
  return ways;
}
