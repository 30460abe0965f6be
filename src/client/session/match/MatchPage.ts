import type { PublicGameType } from "../../../protocol/lobby/tiers";
import type { GameUpdate } from "../../../protocol/match/gameUpdates";
import type { GameMode } from "../../../protocol/vocabulary";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";
import type { EventBus } from "../../foundation/EventBus";
import type { TextKey } from "../../foundation/text/textKeys";
import type { TransformHandler } from "../camera/TransformHandler";
import type { Theme } from "../colors/Theme";
import type { UiState } from "../UiState";
import type { GameView } from "../view/GameView";

/**
 * The parts that the page adds to every match: the renderer, the input, the sound, the voice chat
 * and error windows. `signal` is aborted when the match ends.
 */
export interface MatchPage {
  /** Paints the land, which takes long, before the other parts of the match exist. */
  prepareRenderer(map: ReadonlyGameMap, theme: Theme, signal: AbortSignal): Promise<CreateRenderer>;
  createInput(uiState: UiState, canvas: HTMLCanvasElement, eventBus: EventBus): MatchInput;
  /** All matches of the page use the same one. */
  readonly soundManager: MatchSounds;
  createGameAudio(game: GameView): GameAudio;
  createVoice(eventBus: EventBus, signal: AbortSignal): MatchVoice;
  showErrorModal(report: ErrorReport): void;
  /** Called if the match could not start. The player can reload the page to try again. */
  showGameStartError(failure: GameStartFailure): void;
}

export type CreateRenderer = (
  canvas: HTMLCanvasElement,
  game: GameView,
  eventBus: EventBus,
  signal: AbortSignal,
) => MatchRenderer;

export interface MatchRenderer {
  readonly uiState: UiState;
  readonly transformHandler: TransformHandler;
  initialize(): void;
  tick(): void;
  flushPendingRenderTick(): void;
  scheduleCoalescedRenderTick(): void;
  /** A second call does nothing, as with all methods in this file that end something. */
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

/** Plays the sounds of one match. */
export interface GameAudio {
  /** Returns a function that removes the listener. */
  onAlert(listener: (alert: { type: string }) => void): () => void;
  processUpdate(update: GameUpdate, options: { suppressPlayback: boolean }): void;
  dispose(): void;
}

/** The voice chat of a team. */
export interface MatchVoice {
  attachToGame(match: {
    gameId: string;
    gameMode: GameMode;
    publicGameType?: PublicGameType;
  }): void;
  tryAutoEnableVoice(): void;
  teardown(): void;
}

/** The match and the player that an error belongs to. */
export interface ErrorContext {
  gameID: string;
  /** Null before the server has accepted the player, and for a player who only watches. */
  clientID: string | null;
}

/** The contents of an error window. The player can copy them to report the problem. */
export interface ErrorReport extends ErrorContext {
  /** A text, or a translation key. */
  error: string;
  message?: string;
  heading: TextKey;
  /** Whether the window asks the player to report the error. */
  showsReportHint?: boolean;
  isClosable?: boolean;
  offersReturnToLobby?: boolean;
  offersReload?: boolean;
  onClose?(): void;
}

export interface GameStartFailure extends ErrorContext {
  code: string;
  message: string;
  stack?: string;
  /** Called when the player closes the error without a new attempt. */
  onClose(): void;
}
