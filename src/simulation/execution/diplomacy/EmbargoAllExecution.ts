/*
 * Applies one embargo action to every eligible player within init, provided that the player may do
 * so now.
 */
import { PlayerType } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { InstantExecution } from "../InstantExecution";

/** Starts or stops embargoes against all players, except bots and team mates. */
export class EmbargoAllExecution extends InstantExecution {
  constructor(
    private readonly player: Player,
    private readonly action: "start" | "stop",
  ) {
    super();
  }

  init(game: Game): void {
    const { player, action } = this;
    if (!player.canEmbargoAll()) return;
    for (const other of game.players()) {
      if (other === player || other.type() === PlayerType.Bot || player.isOnSameTeam(other)) {
        continue;
      }
      // Checking first leaves embargoes alone that are already in the wanted state.
      const hasEmbargo = player.hasEmbargoAgainst(other);
      if (action === "start" && !hasEmbargo) player.addEmbargo(other, false);
      if (action !== "start" && hasEmbargo) player.stopEmbargo(other);
    }
    // Recorded even if no embargo changed, but not if the action was refused above.
    player.recordEmbargoAll();
  }
}
