import type { Player } from "../../model/Player";
import { DeedTowardsPlayer } from "./DeedTowardsPlayer";

/** Marks a player as a target for all allies to see. */
export class TargetPlayerExecution extends DeedTowardsPlayer {
  constructor(requestor: Player, targetID: string) {
    super(requestor, targetID, "TargetPlayerExecution: target");
  }

  protected act(target: Player): void {
    if (!this.player.canTarget(target)) return;
    this.player.target(target);
    target.updateRelation(this.player, -40);
  }
}
