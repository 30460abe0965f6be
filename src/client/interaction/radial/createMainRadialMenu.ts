/*
 * Connects the radial menu to three elements that must already be in the page, and throws before a
 * menu is created if one of them is absent.
 */
import { findElement } from "../../foundation/page/findElement";
import type { MatchContext } from "../../session/MatchContext";
import { MainRadialMenu } from "./MainRadialMenu";

/** Finds the windows in the page that the radial menu opens. */
export function createMainRadialMenu(match: MatchContext): MainRadialMenu {
  const buildMenu = findElement("build-menu");
  const emojiTable = findElement("emoji-table");
  const playerPanel = findElement("player-panel");
  if (!buildMenu || !emojiTable || !playerPanel) {
    throw new Error("the radial menu misses its windows");
  }
  return new MainRadialMenu(match, { buildMenu, emojiTable, playerPanel });
}
