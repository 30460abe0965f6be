import type { BuildableUnit } from "../../../protocol/match/workerMessages";
import { buildableTypes } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";

const latest = new WeakMap<GameView, { tick: number; answer: Promise<readonly BuildableUnit[]> }>();

/**
 * What the player at this screen can build, with no place in mind: only the costs mean something.
 * Several panels want to know it at every tick, and the simulation is asked once.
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
