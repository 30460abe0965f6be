import { DebugSpan } from "../../basics/DebugSpan";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import type { PathFinder } from "../PathFinder";
import { AStarWaterBounded } from "../search/AStarWaterBounded";
import { boxAround, type TileBox } from "../search/TileBox";
import type { AbstractGraph, AbstractNode } from "./AbstractGraph";
import { AbstractGraphAStar } from "./AbstractGraphAStar";
import { ClusterNodeResolver } from "./ClusterNodeResolver";
import { ClusterWaters } from "./ClusterWaters";

const SHORT_PATH_REACH = 120;
const SHORT_PATH_MARGIN = 10;
/** Room for the largest box, which is that of a short path. */
const SEARCH_CAPACITY = 260 * 260;

/**
 * Finds ship routes in two levels: the graph gives the crossings between clusters,
 * and searches inside single clusters fill in the tiles.
 */
export class AStarWaterHierarchical implements PathFinder<TileRef> {
  private readonly waters: ClusterWaters;
  private readonly abstractSearch: AbstractGraphAStar;
  private readonly resolver: ClusterNodeResolver;
  /** Its memory is large: whoever else searches these waters should use it too. */
  readonly tileSearch: AStarWaterBounded;
  /** By tile. The trade ships of a port all begin at the same one, or end there. */
  private readonly nearestNodes = new Map<TileRef, AbstractNode | null>();
  private numLandTiles: number;

  /** The finder `before` the water changed lends its search. */
  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly graph: AbstractGraph,
    before: AStarWaterHierarchical | null = null,
  ) {
    this.waters = new ClusterWaters(map, graph);
    this.abstractSearch = new AbstractGraphAStar(graph);
    this.resolver = new ClusterNodeResolver(map, graph);
    this.tileSearch = before?.tileSearch ?? new AStarWaterBounded(map, SEARCH_CAPACITY);
    this.numLandTiles = map.numLandTiles();
  }

  findPath(from: TileRef | readonly TileRef[], to: TileRef): TileRef[] | null {
    return DebugSpan.wrap("AStar.WaterHierarchical:findPath", () => {
      DebugSpan.set("$from", () => from);
      DebugSpan.set("$to", () => to);
      this.forgetOutdatedLegs();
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
    const crossings = this.abstractSearch.findPath([...sourceOfNode.keys()], goal.id);
    return crossings && this.findPathSingle(sourceOfNode.get(crossings[0])!, to);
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
    const crossings = DebugSpan.wrap("abstractPath", () =>
      this.abstractSearch.findPath(first.id, last.id),
    );
    return crossings && DebugSpan.wrap("initialPath", () => this.fillIn(from, crossings, to));
  }

  /** The tiles of a route that leads from crossing to crossing. */
  private fillIn(from: TileRef, crossings: readonly number[], to: TileRef): TileRef[] | null {
    const { graph } = this;
    DebugSpan.set("crossings", () => crossings);
    const first = graph.getNode(crossings[0])!;
    const last = graph.getNode(crossings[crossings.length - 1])!;
    const path = this.searchCluster(from, first.tile, this.clusterOf(from));
    if (!path) return null;
    for (let i = 1; i < crossings.length; i++) {
      if (!append(path, this.legBetween(crossings[i - 1], crossings[i]))) return null;
    }
    return append(path, this.searchCluster(last.tile, to, this.clusterOf(to))) ? path : null;
  }

  /** The tiles from one crossing to the next. Every later route on this edge shares them. */
  private legBetween(from: number, to: number): readonly TileRef[] | null {
    const { graph } = this;
    const edge = graph.getEdgeBetween(from, to)!;
    const cached = graph.getCachedPath(edge.id, from);
    if (cached) {
      DebugSpan.set("$cachedLegs", (count) => Number(count ?? 0) + 1);
      return cached;
    }
    const leg = this.searchCluster(graph.getNode(from)!.tile, graph.getNode(to)!.tile, {
      x: edge.clusterX,
      y: edge.clusterY,
    });
    if (leg) graph.setCachedPath(edge.id, from, leg);
    return leg;
  }

  /**
   * A leg from before some land sank may differ from one found now. Which legs are cached
   * depends on what this player's page has asked, so no route may show it.
   */
  private forgetOutdatedLegs(): void {
    const numLandTiles = this.map.numLandTiles();
    if (numLandTiles === this.numLandTiles) return;
    this.numLandTiles = numLandTiles;
    this.graph.forgetCachedPaths();
  }

  /** The first crossing that a ship from there would reach inside its cluster. */
  private nearestNode(tile: TileRef): AbstractNode | null {
    let node = this.nearestNodes.get(tile);
    if (node === undefined) {
      node = this.findNearestNode(tile);
      this.nearestNodes.set(tile, node);
    }
    return node;
  }

  private findNearestNode(tile: TileRef): AbstractNode | null {
    const { graph, waters } = this;
    const { x, y } = this.clusterOf(tile);
    const cluster = graph.getCluster(x, y)!;
    if (cluster.nodeIds.length === 0) return null;
    waters.enter(cluster);
    const nearest = waters.findNode(tile, () => true);
    return nearest === null ? null : graph.getNode(nearest)!;
  }

  private searchCluster(from: TileRef, to: TileRef, cluster: ClusterRef): TileRef[] | null {
    const path = this.tileSearch.searchBounded(from, to, this.clusterBox(cluster, 0));
    return path && withRealEnds(path, from, to);
  }

  /** Searches the cluster of a tile and all those around it. */
  private searchWindow(from: TileRef, to: TileRef, centre: TileRef): TileRef[] | null {
    const box = this.clusterBox(this.clusterOf(centre), 1);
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

/** A crossing may lie just outside its box: the search then ends on the tile beside it. */
function withRealEnds(path: TileRef[], from: TileRef, to: TileRef): TileRef[] {
  if (path[0] !== from) path.unshift(from);
  if (path[path.length - 1] !== to) path.push(to);
  return path;
}

/** Goes on from the path's last tile, with which the leg begins. */
function append(path: TileRef[], leg: readonly TileRef[] | null): boolean {
  if (!leg) return false;
  for (let i = 1; i < leg.length; i++) path.push(leg[i]);
  return true;
}
