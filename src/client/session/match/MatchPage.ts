import type { PublicGameType } from "../../../protocol/lobby/tiers";
import type { GameUpdate } from "../../../protocol/match/gameUpdates";
import type { GameMode } from "../../../protocol/vocabulary";
import type { EventBus } from "../../foundation/EventBus";
import type { TextKey } from "../../foundation/text/textKeys";
import type { TransformHandler } from "../camera/TransformHandler";
import type { UiState } from "../UiState";
import type { GameView } from "../view/GameView";

/**
 * What the page adds to every match: a picture, hands, ears, and a place for bad news. The
 * signal is aborted when the match ends.
 */
export interface MatchPage {
  createRenderer(
    canvas: HTMLCanvasElement,
    game: GameView,
    eventBus: EventBus,
    signal: AbortSignal,
  ): MatchRenderer;
  createInput(uiState: UiState, canvas: HTMLCanvasElement, eventBus: EventBus): MatchInput;
  /** One for the whole life of the page. */
  readonly soundManager: MatchSounds;
  createGameAudio(game: GameView): GameAudio;
  createVoice(eventBus: EventBus, signal: AbortSignal): MatchVoice;
  showErrorModal(report: ErrorReport): void;
  /** The match could not begin. Reloading the page tries it once more. */
  showGameStartError(failure: GameStartFailure): void;
}

export interface MatchRenderer {
  readonly uiState: UiState;
  readonly transformHandler: TransformHandler;
  initialize(): void;
  tick(): void;
  flushPendingRenderTick(): void;
  scheduleCoalescedRenderTick(): void;
  /** Bears a second call, like everything here that ends something. */
  destroy(): void;
}

export interface MatchInput {
  initialize(): void;
  destroy(): void;
}

export interface MatchSounds {
  playBackgroundMusic(): void;
  stopBackgroundMusic(): void;
  stopAllEffects(): void;
  suspendForBackground(): void;
  resumeFromBackground(): void;
  isSuspended(): boolean;
}

/** Makes one match heard. */
export interface GameAudio {
  /** Answers how to stop listening. */
  onAlert(listener: (alert: { type: string }) => void): () => void;
  processUpdate(update: GameUpdate, options: { suppressPlayback: boolean }): void;
  dispose(): void;
}

/** Lets the members of a team talk. */
export interface MatchVoice {
  attachToGame(match: {
    gameId: string;
    gameMode: GameMode;
    publicGameType?: PublicGameType;
  }): void;
  tryAutoEnableVoice(): void;
  teardown(): void;
}

/** To whom something happened. */
export interface Addressee {
  gameID: string;
  /** Null before the server has let the player in, and for whoever only watches. */
  clientID: string | null;
}

/** What a player can copy and send to those who can help. */
export interface ErrorReport extends Addressee {
  /** A text, or a translation key. */
  error: string;
  message?: string;
  heading: TextKey;
  /** Asks the player to report it. */
  showsReportHint?: boolean;
  isClosable?: boolean;
  offersReturnToLobby?: boolean;
  offersReload?: boolean;
  onClose?(): void;
}

export interface GameStartFailure extends Addressee {
  code: string;
  message: string;
  stack?: string;
  /** The player gives up. */
  onClose(): void;
}
