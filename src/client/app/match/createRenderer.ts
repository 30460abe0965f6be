/*
 * Gathers what one match shares, from the game and event bus to the camera and settings, into a
 * single context. The panels, the layers and the renderer all receive this same object, so they
 * work on one interface state.
 */
import type { EventBus } from "../../foundation/EventBus";
import { findElement } from "../../foundation/page/findElement";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { GameRenderer } from "../../render/GameRenderer";
import type { TerrainPicture } from "../../render/ground/TerrainPicture";
import { enterPanels } from "../../render/panels";
import { TransformHandler } from "../../session/camera/TransformHandler";
import type { MatchContext } from "../../session/MatchContext";
import { createUiState } from "../../session/UiState";
import type { GameView } from "../../session/view/GameView";
import { createLayers } from "./layers";

/** Creates the renderer of a match, and gives the match to all panels of the page. */
export function createRenderer(
  terrain: TerrainPicture,
  canvas: HTMLCanvasElement,
  game: GameView,
  eventBus: EventBus,
  signal: AbortSignal,
): GameRenderer {
  const match: MatchContext = {
    game,
    eventBus,
    signal,
    transformHandler: new TransformHandler(game, eventBus, canvas, signal),
    uiState: createUiState(),
    userSettings: new UserSettings(),
  };
  // `enterPanels` runs before `createLayers`, as its result is an argument. The panels therefore
  // have the match before any layer is created.
  const layers = createLayers(match, enterPanels(match), terrain);
  // `enterPanels` has already checked that this panel exists.
  const timingSink = findElement("performance-overlay")!;
  return new GameRenderer(match, canvas, layers, timingSink);
}
