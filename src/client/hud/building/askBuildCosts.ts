import type { BuildableUnit } from "../../../protocol/match/workerMessages";
import { buildableTypes } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";

const latest = new WeakMap<GameView, { tick: number; answer: Promise<readonly BuildableUnit[]> }>();

/**
 * Asks the simulation what this page's player can build. No tile is given, so only the costs are
 * valid. Several panels need them in every tick, and share one request.
 */
export function askBuildCosts(game: GameView): Promise<readonly BuildableUnit[]> {
  const tick = game.ticks();
  const known = latest.get(game);
  if (known?.tick === tick) return known.answer;
  const answer =
    game.myPlayer()?.buildables(undefined, buildableTypes.types) ?? Promise.resolve([]);
  latest.set(game, { tick, answer });
  return answer;
}
