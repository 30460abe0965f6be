/*
 * Starts or stops one player's embargo against another, on the execution's first tick.
 */
import type { Player } from "../../model/Player";
import { PlayerToPlayerExecution } from "./PlayerToPlayerExecution";

export class EmbargoExecution extends PlayerToPlayerExecution {
  constructor(
    player: Player,
    targetID: string,
    private readonly action: "start" | "stop",
  ) {
    super(player, targetID, "EmbargoExecution recipient");
  }

  protected act(target: Player): void {
    // Any action other than "start" ends the embargo.
    if (this.action === "start") this.player.addEmbargo(target, false);
    else this.player.stopEmbargo(target);
  }
}
