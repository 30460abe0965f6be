import type { Player } from "../../model/Player";
import { PlayerToPlayerExecution } from "./PlayerToPlayerExecution";

/** Marks a player as a target. The marking player's allies see it. */
export class TargetPlayerExecution extends PlayerToPlayerExecution {
  constructor(requestor: Player, targetID: string) {
    super(requestor, targetID, "TargetPlayerExecution: target");
  }

  protected act(target: Player): void {
    if (!this.player.canTarget(target)) return;
    this.player.target(target);
    target.updateRelation(this.player, -40);
  }
}
