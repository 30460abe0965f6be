/*
 * Ends an alliance and makes others think worse of the player who broke it. The betrayed player's
 * relation drops most, by 100, and that of neighboring players by 40.
 */
import type { Player } from "../../model/Player";
import { PlayerToPlayerExecution } from "./PlayerToPlayerExecution";

export class BreakAllianceExecution extends PlayerToPlayerExecution {
  constructor(requestor: Player, recipientID: string) {
    super(requestor, recipientID, "BreakAllianceExecution: recipient");
  }

  protected act(betrayed: Player): void {
    const { player: breaker } = this;
    // Looked up only now, because the alliance may have ended since init.
    const alliance = breaker.allianceWith(betrayed);
    if (alliance === null) {
      console.warn("cant break alliance, not allied");
      return;
    }
    breaker.breakAlliance(alliance);
    betrayed.updateRelation(breaker, -100);
    for (const neighbor of breaker.neighbors()) {
      // Neighbors can be something other than players, and the betrayed player's team mates are
      // left out.
      if (!neighbor.isPlayer() || neighbor.isOnSameTeam(betrayed)) continue;
      neighbor.updateRelation(breaker, -40);
    }
  }
}
