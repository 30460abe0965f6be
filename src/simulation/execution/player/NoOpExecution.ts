import type { Execution } from "../../model/Execution";

/** What an intent comes to when nobody in the match has sent it. */
export class NoOpExecution implements Execution {
  init(): void {}

  tick(): void {}

  isActive(): boolean {
    return false;
  }

  activeDuringSpawnPhase(): boolean {
    return false;
  }
}
