import { BuildMenu } from "../../hud/build/BuildMenu";
import { EmojiTable } from "../../hud/chat/EmojiTable";
import type { Panels } from "../../render/panels";
import type { MatchContext } from "../../session/MatchContext";
import { PlayerPanel } from "../player/PlayerPanel";
import { MainRadialMenu } from "./MainRadialMenu";

/** The menu opens other windows of the page. */
export function createMainRadialMenu(match: MatchContext, panels: Panels): MainRadialMenu {
  const buildMenu = panels.get("build-menu");
  const emojiTable = panels.get("emoji-table");
  const playerPanel = panels.get("player-panel");
  const hasWindows =
    buildMenu instanceof BuildMenu &&
    emojiTable instanceof EmojiTable &&
    playerPanel instanceof PlayerPanel;
  if (!hasWindows) throw new Error("the radial menu misses its windows");
  return new MainRadialMenu(match, { buildMenu, emojiTable, playerPanel });
}
