import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import { AbstractGraph, type AbstractNode, CLUSTER_SIZE, type Cluster } from "./AbstractGraph";
import { ClusterWater } from "./ClusterWater";
import { ConnectedComponents } from "./ConnectedComponents";

/** Edges longer than this multiple of the straight distance are left out. */
const MAX_DETOUR = 4;

/** A path between two nodes of a cluster. `from` and `to` are indices in its `nodeIds`. */
interface NodeDistance {
  from: number;
  to: number;
  distance: number;
}

/** Builds the water graph of a map, and builds it again after changes of the water. */
export class AbstractGraphBuilder {
  private components: ConnectedComponents | null = null;
  /** By cluster. Undefined if the cluster must be searched again. */
  private distancesOfCluster: (NodeDistance[] | undefined)[] = [];

  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly clusterSize = CLUSTER_SIZE,
  ) {}

  /**
   * `sunk` are the tiles that turned into water since the last call. Only their clusters and those
   * beside them are searched again. The other clusters can't have changed.
   */
  build(sunk: readonly TileRef[] = []): AbstractGraph {
    return DebugSpan.wrap("AbstractGraphBuilder:build", () => {
      this.components = this.components?.after(sunk) ?? ConnectedComponents.of(this.map);
      const graph = new AbstractGraph(this.map, this.clusterSize, this.components);
      for (const tile of sunk) this.clearDistancesAround(graph, tile);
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
          for (const middle of this.openMiddles(minY * width + x, width, length, 1)) {
            const node = addNode(x, minY + middle);
            graph.addToCluster(node, clusterX, clusterY);
            graph.addToCluster(node, clusterX + 1, clusterY);
          }
        }
        if (clusterY < graph.clustersY - 1) {
          const y = minY + clusterSize - 1;
          const length = Math.min(clusterSize, width - minX);
          for (const middle of this.openMiddles(y * width + minX, 1, length, width)) {
            const node = addNode(minX + middle, y);
            graph.addToCluster(node, clusterX, clusterY);
            graph.addToCluster(node, clusterX, clusterY + 1);
          }
        }
      }
    }
  }

  /**
   * The middle of each section of a border that has water on both sides, in steps from the tile
   * `first`. `along` is the stride along the border, `across` the stride to its other side.
   */
  private openMiddles(first: TileRef, along: number, length: number, across: number): number[] {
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
    const water = new ClusterWater(this.map, graph);
    graph.getAllClusters().forEach((cluster, key) => {
      const nodes = cluster.nodeIds.map((id) => graph.getNode(id)!);
      this.distancesOfCluster[key] ??= measureDistances(water, cluster, nodes);
      for (const { from, to, distance } of this.distancesOfCluster[key]) {
        if (distance > this.maxDistance(nodes, from)) continue;
        graph.connect(nodes[from].id, nodes[to].id, distance, cluster.x, cluster.y);
      }
    });
  }

  /** The limit for edges from a node. Depends on the farthest later node of the same water. */
  private maxDistance(nodes: readonly AbstractNode[], from: number): number {
    const { tile, componentId } = nodes[from];
    let farthest = 0;
    for (let i = from + 1; i < nodes.length; i++) {
      if (nodes[i].componentId !== componentId) continue;
      farthest = Math.max(farthest, this.map.manhattanDist(tile, nodes[i].tile));
    }
    return farthest * MAX_DETOUR;
  }

  /** Includes neighbor clusters, because a node needs water on both sides of a border. */
  private clearDistancesAround(graph: AbstractGraph, tile: TileRef): void {
    const { map, clusterSize, distancesOfCluster } = this;
    for (const near of [tile, ...map.neighbors(tile)]) {
      const clusterX = Math.floor(map.x(near) / clusterSize);
      const clusterY = Math.floor(map.y(near) / clusterSize);
      distancesOfCluster[graph.getClusterKey(clusterX, clusterY)] = undefined;
    }
  }
}

/** The distances from each node to all later ones that it reaches, the nearest first. */
function measureDistances(
  water: ClusterWater,
  cluster: Cluster,
  nodes: readonly AbstractNode[],
): NodeDistance[] {
  const distances: NodeDistance[] = [];
  if (nodes.length < 2) return distances;
  water.load(cluster);
  nodes.forEach((node, from) => {
    let missing = nodes.filter(
      (other, i) => i > from && other.componentId === node.componentId,
    ).length;
    if (missing === 0) return;
    water.findNode(node.tile, (id, distance) => {
      const to = cluster.nodeIds.indexOf(id);
      if (to > from) {
        distances.push({ from, to, distance });
        missing--;
      }
      return missing === 0;
    });
  });
  return distances;
}
