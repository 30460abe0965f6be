import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";

/** An execution that does all its work in `init`. */
export abstract class InstantExecution implements Execution {
  abstract init(game: Game, ticks: number): void;

  tick(): void {}

  isActive(): boolean {
    return false;
  }
}
