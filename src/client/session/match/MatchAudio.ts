import type { GameUpdate } from "../../../protocol/match/gameUpdates";
import { findElement } from "../../foundation/page/findElement";
import type { GameView } from "../view/GameView";
import type { GameAudio, MatchPage } from "./MatchPage";

/** All that is heard of one match. Without sound it goes on. */
export class MatchAudio {
  private gameAudio: GameAudio | null = null;
  private alertUnsubscribe: (() => void) | null = null;

  constructor(
    private readonly page: Pick<MatchPage, "soundManager" | "createGameAudio">,
    private readonly game: GameView,
  ) {}

  start(): void {
    this.page.soundManager.playBackgroundMusic();
    this.gameAudio = this.page.createGameAudio(this.game);
    this.alertUnsubscribe = this.gameAudio.onAlert(({ type }) =>
      findElement("alert-frame")?.showAlert(type),
    );
  }

  /** Silent updates are heeded as well, so that later ones are understood. */
  processUpdate(update: GameUpdate, { isSilent }: { isSilent: boolean }): void {
    const suppressPlayback = isSilent || this.page.soundManager.isSuspended();
    try {
      this.gameAudio?.processUpdate(update, { suppressPlayback });
    } catch (error) {
      console.error("[GameAudio] processUpdate failed:", error);
    }
  }

  suspend(): void {
    quietly(() => this.page.soundManager.suspendForBackground());
  }

  resume(): void {
    quietly(() => this.page.soundManager.resumeFromBackground());
  }

  stop(): void {
    this.alertUnsubscribe?.();
    this.gameAudio?.dispose();
    this.alertUnsubscribe = this.gameAudio = null;
    quietly(() => this.page.soundManager.stopAllEffects());
    quietly(() => this.page.soundManager.stopBackgroundMusic());
  }
}

function quietly(run: () => void): void {
  try {
    run();
  } catch {
    // The sound is gone anyhow.
  }
}
