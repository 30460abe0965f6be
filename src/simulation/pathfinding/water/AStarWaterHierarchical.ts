import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";
import { AStarWaterBounded } from "../search/AStarWaterBounded";
import { boxAround, type TileBox } from "../search/TileBox";
import type { AbstractGraph, AbstractNode } from "./AbstractGraph";
import { AbstractGraphAStar } from "./AbstractGraphAStar";
import { ClusterNodeResolver } from "./ClusterNodeResolver";
import { ClusterWater } from "./ClusterWater";

const SHORT_PATH_REACH = 120;
const SHORT_PATH_MARGIN = 10;
/**
 * In tiles. The box of a short path can be one tile wider and higher than this: such a path is searched
 * in the graph.
 */
const SEARCH_CAPACITY = 260 * 260;

/**
 * Finds paths for ships in two steps. A search in the graph gives the nodes on the path. Then a
 * search inside each cluster gives the tiles from node to node.
 */
export class AStarWaterHierarchical implements PathFinder<TileRef> {
  private readonly clusterWater: ClusterWater;
  private readonly abstractSearch: AbstractGraphAStar;
  private readonly resolver: ClusterNodeResolver;
  /** Public because it needs much memory: other searches on the same map should share it. */
  readonly tileSearch: AStarWaterBounded;
  /** Cached by tile, because all trade ships of a port start or end at the same tile. */
  private readonly nearestNodes = new Map<TileRef, AbstractNode | null>();
  private numLandTiles: number;

  /** `previous` is the finder before the last change of the water. Its `tileSearch` is reused. */
  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly graph: AbstractGraph,
    previous: AStarWaterHierarchical | null = null,
  ) {
    this.clusterWater = new ClusterWater(map, graph);
    this.abstractSearch = new AbstractGraphAStar(graph);
    this.resolver = new ClusterNodeResolver(map, graph);
    this.tileSearch = previous?.tileSearch ?? new AStarWaterBounded(map, SEARCH_CAPACITY);
    this.numLandTiles = map.numLandTiles();
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    return DebugSpan.wrap("AStar.WaterHierarchical:findPath", () => {
      DebugSpan.set("$from", () => from);
      DebugSpan.set("$to", () => to);
      this.clearOutdatedPaths();
      return typeof from === "number"
        ? this.findPathSingle(from, to)
        : this.findPathMultiSource(from, to);
    });
  }

  private findPathMultiSource(sources: readonly TileRef[], to: TileRef): TileRef[] | null {
    const shortPath = this.tryShortPathMultiSource(sources, to);
    if (shortPath) return shortPath;

    const goal = this.resolver.resolveTarget(to);
    if (!goal) return null;
    const sourceOfNode = this.resolver.resolveSourcesToNodes(sources);
    const nodeIds = this.abstractSearch.findPath([...sourceOfNode.keys()], goal.id);
    return nodeIds && this.findPathSingle(sourceOfNode.get(nodeIds[0])!, to);
  }

  private tryShortPathMultiSource(sources: readonly TileRef[], to: TileRef): TileRef[] | null {
    const { map } = this;
    const near = sources.filter((source) => map.manhattanDist(source, to) <= SHORT_PATH_REACH);
    if (near.length === 0) return null;
    const box = boxAround(map, [...near, to], SHORT_PATH_MARGIN);
    return this.tileSearch.searchBounded(near, to, box);
  }

  private findPathSingle(from: TileRef, to: TileRef): TileRef[] | null {
    const { map, graph } = this;
    if (map.manhattanDist(from, to) <= graph.clusterSize) {
      const direct = DebugSpan.wrap("earlyExit", () => this.searchWindow(from, to, from));
      if (direct) return direct;
    }

    const [first, last] = DebugSpan.wrap("nodeLookup", () => [
      this.nearestNode(from),
      this.nearestNode(to),
    ]);
    if (!first || !last) return null;
    if (first === last) {
      return DebugSpan.wrap("sameNodeLocalPath", () => this.searchWindow(from, to, first.tile));
    }
    const nodeIds = DebugSpan.wrap("abstractPath", () =>
      this.abstractSearch.findPath(first.id, last.id),
    );
    return nodeIds && DebugSpan.wrap("initialPath", () => this.connectNodes(from, nodeIds, to));
  }

  /** The path that leads through all the nodes. */
  private connectNodes(from: TileRef, nodeIds: readonly number[], to: TileRef): TileRef[] | null {
    const { graph } = this;
    DebugSpan.set("crossings", () => nodeIds);
    const first = graph.getNode(nodeIds[0])!;
    const last = graph.getNode(nodeIds[nodeIds.length - 1])!;
    const path = this.searchCluster(from, first.tile, this.clusterOf(from));
    if (!path) return null;
    for (let i = 1; i < nodeIds.length; i++) {
      if (!append(path, this.pathBetweenNodes(nodeIds[i - 1], nodeIds[i]))) return null;
    }
    return append(path, this.searchCluster(last.tile, to, this.clusterOf(to))) ? path : null;
  }

  /** The path along one edge of the graph. All later paths over this edge use it too. */
  private pathBetweenNodes(from: number, to: number): readonly TileRef[] | null {
    const { graph } = this;
    const edge = graph.getEdgeBetween(from, to)!;
    const cached = graph.getCachedPath(edge.id, from);
    if (cached) {
      DebugSpan.set("$cachedLegs", (count) => Number(count ?? 0) + 1);
      return cached;
    }
    const path = this.searchCluster(graph.getNode(from)!.tile, graph.getNode(to)!.tile, {
      x: edge.clusterX,
      y: edge.clusterY,
    });
    if (path) graph.setCachedPath(edge.id, from, path);
    return path;
  }

  /**
   * After land turned into water, a cached path may differ from a new one. Which paths are cached
   * depends on the queries of each player's page, so an outdated one could make the matches differ.
   */
  private clearOutdatedPaths(): void {
    const numLandTiles = this.map.numLandTiles();
    if (numLandTiles === this.numLandTiles) return;
    this.numLandTiles = numLandTiles;
    this.graph.clearCachedPaths();
  }

  /** The node nearest to the tile by water, inside the tile's cluster. */
  private nearestNode(tile: TileRef): AbstractNode | null {
    let node = this.nearestNodes.get(tile);
    if (node === undefined) {
      node = this.findNearestNode(tile);
      this.nearestNodes.set(tile, node);
    }
    return node;
  }

  private findNearestNode(tile: TileRef): AbstractNode | null {
    const { graph, clusterWater } = this;
    const { x, y } = this.clusterOf(tile);
    const cluster = graph.getCluster(x, y)!;
    if (cluster.nodeIds.length === 0) return null;
    clusterWater.load(cluster);
    const nearest = clusterWater.findNode(tile, () => true);
    return nearest === null ? null : graph.getNode(nearest)!;
  }

  private searchCluster(from: TileRef, to: TileRef, cluster: ClusterRef): TileRef[] | null {
    const path = this.tileSearch.searchBounded(from, to, this.clusterBox(cluster, 0));
    return path && withRealEnds(path, from, to);
  }

  /** Searches in the cluster of `center` and the eight clusters around it. */
  private searchWindow(from: TileRef, to: TileRef, center: TileRef): TileRef[] | null {
    const box = this.clusterBox(this.clusterOf(center), 1);
    const path = this.tileSearch.searchBounded(from, to, box);
    return path && withRealEnds(path, from, to);
  }

  private clusterOf(tile: TileRef): ClusterRef {
    const { map, graph } = this;
    return {
      x: Math.floor(map.x(tile) / graph.clusterSize),
      y: Math.floor(map.y(tile) / graph.clusterSize),
    };
  }

  private clusterBox({ x, y }: ClusterRef, clustersAround: number): TileBox {
    const { map } = this;
    const { clusterSize } = this.graph;
    return {
      minX: Math.max(0, (x - clustersAround) * clusterSize),
      maxX: Math.min(map.width(), (x + clustersAround + 1) * clusterSize) - 1,
      minY: Math.max(0, (y - clustersAround) * clusterSize),
      maxY: Math.min(map.height(), (y + clustersAround + 1) * clusterSize) - 1,
    };
  }
}

interface ClusterRef {
  x: number;
  y: number;
}

/** A node can be just outside the searched box. The search then ends beside it. */
function withRealEnds(path: TileRef[], from: TileRef, to: TileRef): TileRef[] {
  if (path[0] !== from) path.unshift(from);
  if (path[path.length - 1] !== to) path.push(to);
  return path;
}

/** Adds a path that begins with the last tile of `path`. Returns false if it is null. */
function append(path: TileRef[], next: readonly TileRef[] | null): boolean {
  if (!next) return false;
  for (let i = 1; i < next.length; i++) path.push(next[i]);
  return true;
}
