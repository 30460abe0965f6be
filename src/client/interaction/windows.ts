import type { TileRef } from "../../protocol/match/terrain";
import type { PlayerActions } from "../../protocol/match/workerMessages";
import type { BuildMenu } from "../hud/building/BuildMenu";
import type { PlayerView } from "../session/view/PlayerView";
import type { EmojiTable } from "./chat/EmojiTable";

/** The card of the player who owns a tile. */
export interface PlayerCard {
  readonly isVisible: boolean;
  show(actions: PlayerActions, tile: TileRef): void;
  openSendGoldModal(actions: PlayerActions, tile: TileRef, target: PlayerView): void;
  hide(): void;
}

/** The windows that the radial menu opens and closes. */
export interface MenuWindows {
  readonly buildMenu: BuildMenu;
  readonly emojiTable: Pick<EmojiTable, "isVisible" | "hideTable">;
  readonly playerPanel: PlayerCard;
}
