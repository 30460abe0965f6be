import type { Layer } from "../render/Layer";
import type { MatchPanel } from "../render/panels";
import type { MatchContext } from "../session/MatchContext";
import { isTutorialMode } from "../session/match/tutorialMode";
import { type TutorialGuide, TutorialHighlightLayer } from "./TutorialHighlightLayer";

/** The panel that leads the learner through a match. */
export interface TutorialCoach extends HTMLElement, MatchPanel {
  readonly controller: TutorialGuide;
}

/** A match of the tutorial has a coach, and a ring on the map where the coach points. */
export function createTutorialLayers(match: MatchContext): Layer[] {
  if (!isTutorialMode()) return [];
  const overlay = document.createElement("tutorial-overlay");
  if (!isCoach(overlay)) return [];
  overlay.enterMatch(match);
  document.body.append(overlay);
  const coach: Layer = {
    init: () => overlay.init?.(),
    tick: () => overlay.tick?.(),
    destroy() {
      overlay.destroy?.();
      overlay.remove();
    },
  };
  return [coach, new TutorialHighlightLayer(match, overlay.controller)];
}

function isCoach(element: HTMLElement): element is TutorialCoach {
  return "enterMatch" in element && "controller" in element;
}
