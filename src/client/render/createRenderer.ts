import type { EventBus } from "../foundation/EventBus";
import { UserSettings } from "../foundation/settings/UserSettings";
import type { MatchContext } from "../session/MatchContext";
import { createUiState } from "../session/UiState";
import type { GameView } from "../session/view/GameView";
import { TransformHandler } from "./camera/TransformHandler";
import { GameRenderer } from "./GameRenderer";
import { createLayers } from "./layers";
import { enterPanels, timingSinkOf } from "./panels";

/** Sets up the picture of a match and hands the match to all panels of the page. */
export function createRenderer(
  canvas: HTMLCanvasElement,
  game: GameView,
  eventBus: EventBus,
): GameRenderer {
  const transformHandler = new TransformHandler(game, eventBus, canvas);
  try {
    const match: MatchContext = {
      game,
      eventBus,
      transformHandler,
      uiState: createUiState(),
      userSettings: new UserSettings(),
    };
    const panels = enterPanels(match);
    return new GameRenderer(match, canvas, createLayers(match, panels), timingSinkOf(panels));
  } catch (error) {
    // The event bus outlives the attempt.
    transformHandler.destroy();
    throw error;
  }
}
