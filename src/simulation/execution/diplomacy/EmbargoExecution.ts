import type { Player } from "../../model/Player";
import { DeedTowardsPlayer } from "./DeedTowardsPlayer";

export class EmbargoExecution extends DeedTowardsPlayer {
  constructor(
    player: Player,
    targetID: string,
    private readonly action: "start" | "stop",
  ) {
    super(player, targetID, "EmbargoExecution recipient");
  }

  protected act(target: Player): void {
    if (this.action === "start") this.player.addEmbargo(target, false);
    else this.player.stopEmbargo(target);
  }
}
