import type { EventBus } from "../foundation/EventBus";
import type { UserSettings } from "../foundation/settings/UserSettings";
import type { TransformHandler } from "./camera/TransformHandler";
import type { UiState } from "./UiState";
import type { GameView } from "./view/GameView";

/** What every screen of a match is given. */
export interface MatchContext {
  readonly game: GameView;
  readonly eventBus: EventBus;
  /** Aborted when the match ends. Whoever listens to something until then hands it over. */
  readonly signal: AbortSignal;
  readonly uiState: UiState;
  readonly transformHandler: TransformHandler;
  readonly userSettings: UserSettings;
}
