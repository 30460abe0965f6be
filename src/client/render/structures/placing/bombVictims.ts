import type { TileRef } from "../../../../protocol/match/terrain";
import type { UnitType } from "../../../../protocol/vocabulary";
import { nukeAffectedPlayers } from "../../../../simulation/execution/nuke/nukeAffectedPlayers";
import type { GameView } from "../../../session/view/GameView";

/** The small ids of all players who are hit hard enough to end an alliance with the attacker. */
export function bombVictims(game: GameView, type: UnitType, targetTile: TileRef): Set<number> {
  return nukeAffectedPlayers({
    game,
    targetTile,
    magnitude: game.config().nukeMagnitudes(type),
    threshold: game.config().nukeAllianceBreakThreshold(),
  });
}
