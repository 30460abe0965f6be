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

/** The place that the menu is about, and what an item may use. */
export interface MenuElementParams extends MenuWindows {
  readonly myPlayer: PlayerView;
  /** The owner of the tile, who may be the player. */
  readonly selected: PlayerView | null;
  readonly tile: TileRef;
  readonly playerActions: PlayerActions;
  readonly game: GameView;
  readonly uiState: UiState;
  readonly eventBus: EventBus;
  readonly playerActionHandler: PlayerActionHandler;
  readonly chatIntegration: ChatIntegration;
  /** Closes the menu and all that it opened. */
  closeMenu(): void;
}

/** A line of the tooltip. */
export type TooltipItem = { readonly className: string } & (
  | { readonly text: string }
  | { readonly key: TextKey; readonly params?: TextParams }
);

/** An item of the radial menu. */
export interface MenuElement {
  /** Tells it apart from the others in its ring. */
  readonly id: string;
  readonly color?: string | ((params: MenuElementParams) => string);
  /** The address of a picture. */
  readonly icon?: string;
  /** Stands in place of the icon. */
  readonly text?: string;
  readonly fontSize?: string;
  readonly tooltipItems?: readonly TooltipItem[];
  /** Shows the icon once for either ally, and who has yet to agree. */
  readonly renderType?: "allyExtend";
  disabled(params: MenuElementParams): boolean;
  action?(params: MenuElementParams): void;
  /** The ring that the item opens. Without any items in it the action runs. */
  subMenu?(params: MenuElementParams): MenuElement[];
  /** Seconds until the item can be used again. */
  cooldown?(params: MenuElementParams): number;
  /** What is left of the item's time, from 1 to 0. */
  timerFraction?(params: MenuElementParams): number;
}

/** Never drawn: it holds the first ring. */
export type RootMenu = Required<Pick<MenuElement, "subMenu">>;

/** The round button in the middle. */
export type CenterButtonElement = Required<Pick<MenuElement, "disabled" | "action">>;

export function resolveMenuItemColor(
  { color }: MenuElement,
  params: MenuElementParams,
): string | undefined {
  return typeof color === "function" ? color(params) : color;
}
