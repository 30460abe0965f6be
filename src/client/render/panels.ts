import { findElement, type TagOf } from "../foundation/page/findElement";
import type { MatchContext } from "../session/MatchContext";
import type { Layer } from "./Layer";

/** An element of the page that shows a part of the current match. */
export interface MatchPanel extends Layer {
  enterMatch(match: MatchContext): void;
}

/** The tags of all panels that every match has. The tutorial's panel exists only during it. */
export type PanelTag = Exclude<TagOf<MatchPanel>, "tutorial-overlay">;

export type Panels = ReadonlyMap<string, MatchPanel>;

/** The message in the log when a panel is missing. An empty text logs nothing. */
const missingPanelMessages: Readonly<Record<PanelTag, string>> = {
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
  "mobile-build-launchers": "",
  "connection-status-overlay": "connection status overlay not found",
};

/** A match begins without these panels if they are missing, but not without any other. */
const optionalPanels: readonly PanelTag[] = ["mobile-build-launchers", "connection-status-overlay"];

/** Passes the match to every panel. Returns the panels by their tags. */
export function enterPanels(match: MatchContext): Panels {
  const panels = new Map<string, MatchPanel>();
  for (const tag of Object.keys(missingPanelMessages) as PanelTag[]) {
    const panel = findElement(tag);
    if (panel) {
      panels.set(tag, panel);
    } else if (optionalPanels.includes(tag)) {
      if (missingPanelMessages[tag]) console.warn(missingPanelMessages[tag]);
    } else {
      console.error(missingPanelMessages[tag]);
      throw new Error(missingPanelMessages[tag]);
    }
  }
  for (const panel of panels.values()) panel.enterMatch(match);
  return panels;
}
