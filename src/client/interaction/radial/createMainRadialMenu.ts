import { findElement } from "../../foundation/page/findElement";
import type { MatchContext } from "../../session/MatchContext";
import { MainRadialMenu } from "./MainRadialMenu";

/** The menu opens other windows of the page. */
export function createMainRadialMenu(match: MatchContext): MainRadialMenu {
  const buildMenu = findElement("build-menu");
  const emojiTable = findElement("emoji-table");
  const playerPanel = findElement("player-panel");
  if (!buildMenu || !emojiTable || !playerPanel) {
    throw new Error("the radial menu misses its windows");
  }
  return new MainRadialMenu(match, { buildMenu, emojiTable, playerPanel });
}
