import { type GameUpdate, GameUpdateType } from "../../../protocol/match/gameUpdates";
import { fetchMatchCompletionStatus } from "../../api/services/wallet";
import type { EventBus } from "../../foundation/EventBus";
import { showMessage, showToast } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { wait } from "../../foundation/wait";
import { SendSpawnIntentEvent } from "../events/intentEvents";
import { GoToPlayerEvent } from "../events/screenEvents";
import type { GameView } from "../view/GameView";
import type { MatchPage } from "./MatchPage";

const refundPollMs = 3000;
const refundPolls = 40;

/** Shows the assigned spawn to players who didn't choose one, or an error if there is none. */
export class SpawnFollowUp {
  private isOver = false;
  private hasChosen = false;

  constructor(
    private readonly game: GameView,
    private readonly eventBus: EventBus,
    private readonly page: MatchPage,
    private readonly isTutorial: boolean,
  ) {}

  listen(signal: AbortSignal): void {
    this.eventBus.on(SendSpawnIntentEvent, this.noteChoice, signal);
  }

  private readonly noteChoice = (): void => {
    this.hasChosen = true;
  };

  /** Call this after the game view has applied an update. */
  check({ updates }: GameUpdate): void {
    // If several updates arrive at once, only the last one contains the players.
    if (this.isOver || updates[GameUpdateType.Player].length === 0) return;
    const { game } = this;
    const me = game.myPlayer();
    const isRandom = game.config().isRandomSpawn();
    const isPlaced = isRandom && me?.hasSpawned() && me.nameLocation();
    if (game.inSpawnPhase() && !isPlaced) {
      // The player may have chosen before the page was reloaded.
      if (me?.hasSpawned() && !game.isCatchingUp()) this.hasChosen = true;
      return;
    }

    this.isOver = true;
    if (!me || !(isRandom || game.config().autoSpawnUnplacedHumans())) return;
    if (!me.hasSpawned()) {
      this.reportFailure({ isRandom });
    } else if (isRandom || !this.hasChosen) {
      this.eventBus.emit(new GoToPlayerEvent(me));
      // A player who rejoins a match later knows the spawn already.
      if (isRandom || game.isCatchingUp()) return;
      showToast(translate("heads_up_message.auto_spawn_assigned"), "green");
    }
  }

  private reportFailure({ isRandom }: { isRandom: boolean }): void {
    const { game } = this;
    const { entryFee = 0 } = game.config().gameConfig();
    const isRefunded = !isRandom && entryFee > 0;
    this.page.showErrorModal({
      error: "spawn_failed",
      message: translate(
        isRefunded
          ? "error_modal.spawn_failed_refund.description"
          : "error_modal.spawn_failed.description",
      ),
      gameID: game.gameID(),
      clientID: game.myClientID(),
      heading: "error_modal.spawn_failed.title",
      isClosable: true,
    });
    if (isRefunded && !this.isTutorial) void pollSpawnRefundStatus(game.gameID());
  }
}

/** Continues after the player has left the match, to confirm the refund of the entry fee. */
async function pollSpawnRefundStatus(gameID: string): Promise<void> {
  for (let attempt = 0; attempt < refundPolls; attempt++) {
    await wait(refundPollMs);
    const status = await fetchMatchCompletionStatus(gameID);
    if (!status?.spawnRefundsAppliedAt) continue;
    showMessage(translate("win_modal.spawn_refunded"), "green", 5000);
    return;
  }
}
