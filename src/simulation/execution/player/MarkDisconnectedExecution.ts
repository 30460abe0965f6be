import type { Execution } from "../../model/Execution";
import type { Player } from "../../model/Player";

export class MarkDisconnectedExecution implements Execution {
  constructor(
    private readonly player: Player,
    private readonly isDisconnected: boolean,
  ) {}

  init(): void {
    this.player.markDisconnected(this.isDisconnected);
  }

  tick(): void {}

  isActive(): boolean {
    return false;
  }

  activeDuringSpawnPhase(): boolean {
    return false;
  }
}
