import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { TilePathFinder } from "../PathFinder";
import { PathFinderBuilder } from "../PathFinderBuilder";
import { AStarWater } from "../search/AStarWater";
import { ComponentCheckTransformer } from "../transformers/ComponentCheckTransformer";
import { KnownRoutesTransformer } from "../transformers/KnownRoutesTransformer";
import { MiniMapTransformer } from "../transformers/MiniMapTransformer";
import { ShoreCoercingTransformer } from "../transformers/ShoreCoercingTransformer";
import { SmoothingTransformer } from "../transformers/SmoothingTransformer";

/** Waters with fewer crossings are searched tile by tile. */
const MIN_GRAPH_NODES = 100;

/** The finder that leads the ships of a match over its waters as they are now. */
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
  return search
    .wrap((inner) => new ShoreCoercingTransformer(inner, miniMap))
    .wrap((inner) => new MiniMapTransformer(inner, game.map(), miniMap))
    .wrap((inner) => new KnownRoutesTransformer(inner, game.map()))
    .build();
}
