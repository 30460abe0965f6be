import { BuildMenu } from "../../hud/build/BuildMenu";
import { EmojiTable } from "../../hud/chat/EmojiTable";
import type { Panels } from "../../render/panels";
import type { MatchContext } from "../../session/MatchContext";
import { PlayerPanel } from "../player/PlayerPanel";
import { MainRadialMenu } from "./MainRadialMenu";

/** A page that shows nothing but the map has no windows, and gets no menu. */
export function createMainRadialMenu(match: MatchContext, panels: Panels): MainRadialMenu[] {
  const buildMenu = panels.get("build-menu");
  const emojiTable = panels.get("emoji-table");
  const playerPanel = panels.get("player-panel");
  const hasWindows =
    buildMenu instanceof BuildMenu &&
    emojiTable instanceof EmojiTable &&
    playerPanel instanceof PlayerPanel;
  return hasWindows ? [new MainRadialMenu(match, { buildMenu, emojiTable, playerPanel })] : [];
}
