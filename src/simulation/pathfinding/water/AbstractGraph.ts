import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { ConnectedComponents } from "./ConnectedComponents";

export const CLUSTER_SIZE = 32;

/** A tile where ships cross from one cluster to the next. It is in the left or upper cluster. */
export interface AbstractNode {
  readonly id: number;
  readonly x: number;
  readonly y: number;
  readonly tile: TileRef;
  readonly componentId: number;
}

/** A connection of two nodes inside one cluster. `cost` is the length of the path in steps. */
export interface AbstractEdge {
  readonly id: number;
  /** The smaller of the two node ids. */
  readonly nodeA: number;
  readonly nodeB: number;
  readonly cost: number;
  readonly clusterX: number;
  readonly clusterY: number;
}

export interface Cluster {
  readonly x: number;
  readonly y: number;
  readonly nodeIds: readonly number[];
}

/**
 * A coarse graph of the water of a map. The map is divided into square clusters of tiles. Nodes lie
 * on the borders between clusters, and edges connect the nodes of one cluster.
 */
export class AbstractGraph {
  readonly clustersX: number;
  readonly clustersY: number;
  private readonly nodes: AbstractNode[] = [];
  private readonly edges: AbstractEdge[] = [];
  private readonly edgeIdsOfNode: number[][] = [];
  private readonly clusters: { x: number; y: number; nodeIds: number[] }[] = [];
  /** Two entries for each edge, one for each direction. */
  private readonly pathCache: (readonly TileRef[] | undefined)[] = [];

  constructor(
    map: ReadonlyGameMap,
    readonly clusterSize: number,
    private readonly components: ConnectedComponents,
  ) {
    this.clustersX = Math.ceil(map.width() / clusterSize);
    this.clustersY = Math.ceil(map.height() / clusterSize);
    for (let y = 0; y < this.clustersY; y++) {
      for (let x = 0; x < this.clustersX; x++) this.clusters.push({ x, y, nodeIds: [] });
    }
  }

  get nodeCount(): number {
    return this.nodes.length;
  }

  get edgeCount(): number {
    return this.edges.length;
  }

  getNode(id: number): AbstractNode | undefined {
    return this.nodes[id];
  }

  getAllNodes(): readonly AbstractNode[] {
    return this.nodes;
  }

  getAllEdges(): readonly AbstractEdge[] {
    return this.edges;
  }

  getNodeEdges(nodeId: number): AbstractEdge[] {
    return this.edgeIdsOfNode[nodeId].map((id) => this.edges[id]);
  }

  getEdgeBetween(a: number, b: number): AbstractEdge | undefined {
    for (const id of this.edgeIdsOfNode[a]) {
      if (this.getOtherNode(this.edges[id], a) === b) return this.edges[id];
    }
    return undefined;
  }

  getOtherNode(edge: AbstractEdge, nodeId: number): number {
    return edge.nodeA === nodeId ? edge.nodeB : edge.nodeA;
  }

  /** The number of the tile's body of water when the graph was built. */
  getComponentId(tile: TileRef): number {
    return this.components.getComponentId(tile);
  }

  /** Whether the tile was water when the graph was built. */
  isWater(tile: TileRef): boolean {
    return this.components.isWater(tile);
  }

  getClusterKey(clusterX: number, clusterY: number): number {
    return clusterY * this.clustersX + clusterX;
  }

  getCluster(clusterX: number, clusterY: number): Cluster | undefined {
    return this.clusters[this.getClusterKey(clusterX, clusterY)];
  }

  /** Row by row. */
  getAllClusters(): readonly Cluster[] {
    return this.clusters;
  }

  getCachedPath(edgeId: number, fromNodeId: number): readonly TileRef[] | undefined {
    return this.pathCache[this.cacheIndex(edgeId, fromNodeId)];
  }

  setCachedPath(edgeId: number, fromNodeId: number, path: readonly TileRef[]): void {
    this.pathCache[this.cacheIndex(edgeId, fromNodeId)] = path;
  }

  clearCachedPaths(): void {
    this.pathCache.fill(undefined);
  }

  addNode(x: number, y: number, tile: TileRef): AbstractNode {
    const componentId = this.getComponentId(tile);
    const node = { id: this.nodes.length, x, y, tile, componentId };
    this.nodes.push(node);
    this.edgeIdsOfNode.push([]);
    return node;
  }

  addToCluster(nodeId: number, clusterX: number, clusterY: number): void {
    const { nodeIds } = this.clusters[this.getClusterKey(clusterX, clusterY)];
    if (!nodeIds.includes(nodeId)) nodeIds.push(nodeId);
  }

  /** Adds an edge. If the nodes already have one, keeps the shorter, or the first if equal. */
  connect(a: number, b: number, cost: number, clusterX: number, clusterY: number): void {
    const known = this.getEdgeBetween(a, b);
    if (known && known.cost <= cost) return;
    const id = known?.id ?? this.edges.length;
    const nodeA = Math.min(a, b);
    const nodeB = Math.max(a, b);
    this.edges[id] = { id, nodeA, nodeB, cost, clusterX, clusterY };
    if (known) return;
    this.edgeIdsOfNode[a].push(id);
    this.edgeIdsOfNode[b].push(id);
    this.pathCache.push(undefined, undefined);
  }

  private cacheIndex(edgeId: number, fromNodeId: number): number {
    return edgeId * 2 + (this.edges[edgeId].nodeA === fromNodeId ? 0 : 1);
  }
}
