import type { EventBus } from "../foundation/EventBus";
import type { UserSettings } from "../foundation/settings/UserSettings";
import type { TransformHandler } from "./camera/TransformHandler";
import type { UiState } from "./UiState";
import type { GameView } from "./view/GameView";

/** The objects that every screen of a match receives. */
export interface MatchContext {
  readonly game: GameView;
  readonly eventBus: EventBus;
  /** Aborted when the match ends. Screens add all their listeners with this signal. */
  readonly signal: AbortSignal;
  readonly uiState: UiState;
  readonly transformHandler: TransformHandler;
  readonly userSettings: UserSettings;
}
