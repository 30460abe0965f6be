import { GameType } from "../../../protocol/vocabulary";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** Only who opened the lobby may pause a match with others in it. */
export class PauseExecution implements Execution {
  constructor(
    private readonly player: Player,
    private readonly paused: boolean,
  ) {}

  init(game: Game): void {
    const alone = game.config().gameConfig().gameType === GameType.Singleplayer;
    if (alone || this.player.isLobbyCreator()) game.setPaused(this.paused);
  }

  tick(): void {}

  isActive(): boolean {
    return false;
  }

  activeDuringSpawnPhase(): boolean {
    return true;
  }
}
