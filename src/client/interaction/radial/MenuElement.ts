import type { TileRef } from "../../../protocol/match/terrain";
import type { PlayerActions } from "../../../protocol/match/workerMessages";
import type { EventBus } from "../../foundation/EventBus";
import type { TextKey } from "../../foundation/text/textKeys";
import type { TextParams } from "../../foundation/text/translate";
import type { UiState } from "../../session/UiState";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import type { MenuWindows } from "../windows";
import type { ChatIntegration } from "./ChatIntegration";
import type { PlayerActionHandler } from "./PlayerActionHandler";

/** What a menu item knows about the clicked tile, and what its action can use. */
export interface MenuElementParams extends MenuWindows {
  readonly myPlayer: PlayerView;
  /** The owner of the tile, who may be `myPlayer`. Null for land without an owner and for water. */
  readonly selected: PlayerView | null;
  readonly tile: TileRef;
  readonly playerActions: PlayerActions;
  readonly game: GameView;
  readonly uiState: UiState;
  readonly eventBus: EventBus;
  readonly playerActionHandler: PlayerActionHandler;
  readonly chatIntegration: ChatIntegration;
  /** Closes the radial menu and all windows that it opened. */
  closeMenu(): void;
}

/** A line of the tooltip. */
export type TooltipItem = { readonly className: string } & (
  | { readonly text: string }
  | { readonly key: TextKey; readonly params?: TextParams }
);

/** An item of the radial menu. */
export interface MenuElement {
  /** Unique in its ring. */
  readonly id: string;
  readonly color?: string | ((params: MenuElementParams) => string);
  /** The URL of an image. */
  readonly icon?: string;
  /** Shown instead of the icon. */
  readonly text?: string;
  readonly fontSize?: string;
  readonly tooltipItems?: readonly TooltipItem[];
  /** "allyExtend" shows one icon for each ally. The icon blinks until that ally has agreed. */
  readonly renderType?: "allyExtend";
  disabled(params: MenuElementParams): boolean;
  action?(params: MenuElementParams): void;
  /** The items of the ring that this item opens. If there are none, `action` runs instead. */
  subMenu?(params: MenuElementParams): MenuElement[];
  /** Seconds until the item can be used again. */
  cooldown?(params: MenuElementParams): number;
  /** The fraction of the item's time that is left, from 1 down to 0. */
  timerFraction?(params: MenuElementParams): number;
}

/** The root of the menu. It isn't drawn, and its `subMenu` is the first ring. */
export type RootMenu = Required<Pick<MenuElement, "subMenu">>;

/** The round button in the middle of the menu. */
export type CenterButtonElement = Required<Pick<MenuElement, "disabled" | "action">>;

export function resolveMenuItemColor(
  { color }: MenuElement,
  params: MenuElementParams,
): string | undefined {
  return typeof color === "function" ? color(params) : color;
}
