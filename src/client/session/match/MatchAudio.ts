import type { GameUpdate } from "../../../protocol/match/gameUpdates";
import { findElement } from "../../foundation/page/findElement";
import type { GameView } from "../view/GameView";
import type { GameAudio, MatchPage } from "./MatchPage";

/** The music and the sounds of one match. Errors of the sound don't stop the match. */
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

  /** Silent updates are processed, too, because the sounds of later ones depend on them. */
  processUpdate(update: GameUpdate, { isSilent }: { isSilent: boolean }): void {
    const suppressPlayback = isSilent || this.page.soundManager.isSuspended();
    try {
      this.gameAudio?.processUpdate(update, { suppressPlayback });
    } catch (error) {
      console.error("[GameAudio] processUpdate failed:", error);
    }
  }

  suspend(): void {
    ignoreErrors(() => this.page.soundManager.suspendForBackground());
  }

  resume(): void {
    ignoreErrors(() => this.page.soundManager.resumeFromBackground());
  }

  stop(): void {
    this.alertUnsubscribe?.();
    this.gameAudio?.dispose();
    this.alertUnsubscribe = this.gameAudio = null;
    ignoreErrors(() => this.page.soundManager.stopAllEffects());
    ignoreErrors(() => this.page.soundManager.stopBackgroundMusic());
  }
}

function ignoreErrors(run: () => void): void {
  try {
    run();
  } catch {
    // The match continues without sound.
  }
}
