/*
 * Connects the tutorial to a match: the overlay goes into the document, wrapped as a layer, and a
 * second layer draws the highlight from the same controller. When the learner picks a spawn tile,
 * the opponent is placed to suit it.
 */
import type { Layer } from "../render/Layer";
import { PlaceOpponentEvent, SendSpawnIntentEvent } from "../session/events/intentEvents";
import type { MatchContext } from "../session/MatchContext";
import { isTutorialMode } from "../session/match/tutorialMode";
import { TutorialOverlay } from "./coach/TutorialOverlay";
import { TutorialHighlightLayer } from "./TutorialHighlightLayer";
import { findOpponentSpawnTile } from "./tutorialTiles";

/** The layers with the instructions and the highlight on the map, for tutorial matches only. */
export function createTutorialLayers(match: MatchContext): Layer[] {
  if (!isTutorialMode()) return [];
  const overlay = new TutorialOverlay();
  overlay.enterMatch(match);
  document.body.append(overlay);

  const { game, eventBus, signal } = match;
  const placeOpponent = ({ tile }: SendSpawnIntentEvent) => {
    // Without a suitable tile, no event is sent.
    const place = findOpponentSpawnTile(game, tile);
    if (place !== null) eventBus.emit(new PlaceOpponentEvent(place));
  };
  const coach: Layer = {
    init() {
      eventBus.on(SendSpawnIntentEvent, placeOpponent, signal);
      overlay.init();
    },
    tick: () => overlay.tick(),
    destroy() {
      overlay.destroy();
      // The overlay was added to the body by hand, so it must be removed by hand too.
      overlay.remove();
    },
  };
  return [coach, new TutorialHighlightLayer(match, overlay.controller)];
}
