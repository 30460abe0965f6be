/*
 * Assembles a chain of path finders in which each wrapper handles one concern and passes the query
 * inward to a search on the mini map. The graph and its search are read once, at the call, so a
 * chain keeps using them after the water graph was rebuilt. Callers need a new chain to see the
 * new graph.
 */
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { TilePathFinder } from "../PathFinder";
import { PathFinderBuilder } from "../PathFinderBuilder";
import { AStarWater } from "../search/AStarWater";
import { CachingTransformer } from "../transformers/CachingTransformer";
import { ComponentCheckTransformer } from "../transformers/ComponentCheckTransformer";
import { MiniMapTransformer } from "../transformers/MiniMapTransformer";
import { ShoreCoercingTransformer } from "../transformers/ShoreCoercingTransformer";
import { SmoothingTransformer } from "../transformers/SmoothingTransformer";

/** Maps with fewer nodes are searched tile by tile, without the graph. */
const MIN_GRAPH_NODES = 100;

/** Creates the path finder of all ships, for the current water of the match. */
export function buildWaterPathChain(
  game: Pick<Game, "map" | "miniMap" | "miniWaterHPA" | "miniWaterGraph">,
): TilePathFinder {
  const miniMap = game.miniMap();
  const hierarchical = game.miniWaterHPA();
  const graph = game.miniWaterGraph();

  const search =
    hierarchical && graph && graph.nodeCount >= MIN_GRAPH_NODES
      ? PathFinderBuilder.create<TileRef>(hierarchical)
          .wrap((inner) => new ComponentCheckTransformer(inner, (t) => graph.getComponentId(t)))
          .wrap((inner) => new SmoothingTransformer(inner, miniMap, hierarchical.tileSearch))
      : PathFinderBuilder.create<TileRef>(new AStarWater(miniMap));
  // The last wrapper is the outermost and gets the query first. Caching works on map tiles, so it
  // has to enclose the conversion to the mini map, while the shore step inside works on mini map
  // tiles.
  return search
    .wrap((inner) => new ShoreCoercingTransformer(inner, miniMap))
    .wrap((inner) => new MiniMapTransformer(inner, game.map(), miniMap))
    .wrap((inner) => new CachingTransformer(inner, game.map()))
    .build();
}
