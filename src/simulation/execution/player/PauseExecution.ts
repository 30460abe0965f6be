import { GameType } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { InstantExecution } from "../InstantExecution";

/** In a match with other people, only the creator of the lobby may pause. */
export class PauseExecution extends InstantExecution {
  constructor(
    private readonly player: Player,
    private readonly paused: boolean,
  ) {
    super();
  }

  init(game: Game): void {
    const alone = game.config().gameConfig().gameType === GameType.Singleplayer;
    if (alone || this.player.isLobbyCreator()) game.setPaused(this.paused);
  }

  activeDuringSpawnPhase(): boolean {
    return true;
  }
}
