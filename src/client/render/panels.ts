import type { MatchContext } from "../session/MatchContext";
import type { Layer } from "./Layer";
import type { TimingSink } from "./LayerProfiler";

/** An element of the page that shows something of each match. */
export interface MatchPanel extends Layer {
  enterMatch(match: MatchContext): void;
}

export type Panels = ReadonlyMap<string, MatchPanel>;

/** No match begins without them. */
export const requiredPanels = {
  "emoji-table": "EmojiTable element not found in the DOM",
  "build-menu": "BuildMenu element not found in the DOM",
  "leader-board": "LeaderBoard element not found in the DOM",
  "game-left-sidebar": "GameLeftSidebar element not found in the DOM",
  "team-stats": "TeamStats element not found in the DOM",
  "control-panel": "ControlPanel element not found in the DOM",
  "events-display": "events display not found",
  "attacks-display": "attacks display not found",
  "chat-display": "chat display not found",
  "player-info-overlay": "player info overlay not found",
  "win-modal": "win modal not found",
  "replay-panel": "replay panel not found",
  "game-right-sidebar": "Game Right bar not found",
  "settings-modal": "settings modal not found",
  "unit-display": "unit display not found",
  "player-panel": "player panel not found",
  "chat-modal": "chat modal not found",
  "multi-tab-modal": "multi-tab modal not found",
  "heads-up-message": "heads-up message not found",
  "performance-overlay": "performance overlay not found",
  "alert-frame": "alert frame not found",
  "spawn-timer": "spawn timer not found",
  "immunity-timer": "immunity timer not found",
};

/** Hands the match to every panel, and answers them by their tags. */
export function enterPanels(match: MatchContext): Panels {
  const panels = new Map<string, MatchPanel>();
  for (const [tag, message] of Object.entries(requiredPanels)) {
    const panel = findPanel(tag);
    if (!panel) {
      console.error(message);
      throw new Error(message);
    }
    panels.set(tag, panel);
  }
  const launchers = findPanel("mobile-build-launchers");
  if (launchers) panels.set("mobile-build-launchers", launchers);
  const connection = findPanel("connection-status-overlay");
  if (connection) panels.set("connection-status-overlay", connection);
  else console.warn("connection status overlay not found");

  for (const panel of panels.values()) panel.enterMatch(match);
  return panels;
}

function findPanel(tag: string): MatchPanel | null {
  const element = document.querySelector(tag);
  return element && isPanel(element) ? element : null;
}

function isPanel(element: Element): element is Element & MatchPanel {
  return "enterMatch" in element;
}

/** The performance overlay. */
export function timingSinkOf(panels: Panels): TimingSink {
  const overlay = panels.get("performance-overlay");
  if (!overlay || !showsTimings(overlay)) throw new Error("nobody shows what the picture costs");
  return overlay;
}

function showsTimings(panel: MatchPanel): panel is MatchPanel & TimingSink {
  return "updateFrameMetrics" in panel;
}
