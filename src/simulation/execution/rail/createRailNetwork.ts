import type { Game } from "../../model/Game";
import type { RailNetwork } from "../../model/Rail";
import { RailNetworkImpl } from "./RailNetworkImpl";

/** The same network as the executions of the railway build on. */
export function createRailNetwork(game: Game): RailNetwork {
  return game.companion(RailNetworkImpl);
}
