import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";

/** Does all that it has to do when it begins. */
export abstract class InstantExecution implements Execution {
  abstract init(game: Game, ticks: number): void;

  tick(): void {}

  isActive(): boolean {
    return false;
  }
}
