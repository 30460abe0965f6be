/*
 * Opens the radial menu at the pointer, keeps it up to date while it is visible, and closes it
 * together with its windows. A context menu event stores the clicked tile and asks asynchronously
 * what the player can do there. The answer is bundled with the match, the windows and the handlers
 * into one parameter object, from which the menu items decide what they show and do. A tick
 * repeats the question for the same tile. `init` has to run before clicks can open anything.
 */
import type { TileRef } from "../../../protocol/match/terrain";
import type { PlayerActions } from "../../../protocol/match/workerMessages";
import { buildEntries } from "../../hud/building/buildTable";
import { preloadImages } from "../../kit/preloadImages";
import type { Layer } from "../../render/Layer";
import { ContextMenuEvent } from "../../session/events/inputEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";
import type { MenuWindows } from "../windows";
import { ChatIntegration } from "./ChatIntegration";
import { centerButtonElement } from "./centerButton";
import type { MenuElementParams } from "./MenuElement";
import { PlayerActionHandler } from "./PlayerActionHandler";
import { canHelpSelected, rootIcons, rootMenuElement } from "./rootRing";
import { BACK_ICON, RadialMenu } from "./widget/RadialMenu";
import type { Point } from "./widget/ringGeometry";

const ATTACK_ICON = "/images/SwordIconWhite.svg";
const HELP_ICON = "/images/DonateTroopIconWhite.svg";
const HELP_COLOR = "#34D399";
/**
 * Gathered once so that `init` can request the images before the first ring is drawn.
 */
const icons = [...rootIcons, ...buildEntries.map(({ icon }) => icon), HELP_ICON, BACK_ICON];

/** The radial menu with all actions for a tile and its owner. Each match creates its own menu. */
export class MainRadialMenu implements Layer {
  private readonly radialMenu: RadialMenu;
  private readonly playerActionHandler: PlayerActionHandler;
  private readonly chatIntegration: ChatIntegration;
  /**
   * Also tells whether an answer still matters: `loadActions` compares it with the tile it asked
   * about.
   */
  private clickedTile: TileRef | null = null;

  constructor(
    private readonly match: MatchContext,
    private readonly windows: MenuWindows,
  ) {
    const { game, eventBus, uiState } = match;
    this.radialMenu = new RadialMenu(eventBus, rootMenuElement, centerButtonElement);
    this.playerActionHandler = new PlayerActionHandler(eventBus, uiState);
    this.chatIntegration = new ChatIntegration(game, eventBus);
  }

  init(): void {
    const { eventBus, signal } = this.match;
    this.radialMenu.init(signal);
    preloadImages(icons);
    eventBus.on(ContextMenuEvent, this.openAt, signal);
  }

  /**
   * Clearing the tile also makes a load that is still waiting give up, so it can't reopen the menu
   * after this call.
   */
  destroy(): void {
    this.clickedTile = null;
    this.radialMenu.destroy();
  }

  getTickIntervalMs(): number {
    return 500;
  }

  /**
   * Troops, gold and cooldowns change while the menu is open, so its actions are loaded again. A
   * hidden menu causes no requests.
   */
  tick(): void {
    if (this.radialMenu.isMenuVisible()) void this.loadActions();
  }

  /**
   * An arrow function, because the event bus receives it as a bare value and it still needs
   * `this`. Points outside the map leave the previous tile and menu as they are.
   */
  private readonly openAt = (point: ContextMenuEvent): void => {
    const { game, transformHandler } = this.match;
    const cell = transformHandler.screenToWorldCoordinates(point.x, point.y);
    if (!game.isValidCoord(cell.x, cell.y)) return;
    this.clickedTile = game.ref(cell.x, cell.y);
    void this.loadActions(point);
  };

  /** Loads what the player can do. With a point, opens the menu there; otherwise updates it. */
  private async loadActions(point?: Point): Promise<void> {
    // A local copy, since the field can change during the `await` below.
    const tile = this.clickedTile;
    const myPlayer = this.match.game.myPlayer();
    if (!myPlayer || tile === null) return;
    const actions = await myPlayer.actions(tile);
    // Meanwhile, the player may have clicked another tile or closed the menu.
    if (this.clickedTile !== tile || !(point || this.radialMenu.isMenuVisible())) return;
    this.updatePlayerActions(myPlayer, actions, tile, point);
  }

  private updatePlayerActions(
    myPlayer: PlayerView,
    playerActions: PlayerActions,
    tile: TileRef,
    point?: Point,
  ): void {
    const { match, windows, radialMenu } = this;
    // The menu items ask `buildMenu` what can be built on this tile.
    windows.buildMenu.playerBuildables = playerActions.buildableUnits;
    // `buildMenu` has its new buildables by now, which matters because the build items read them
    // as soon as their ring is created.
    const params: MenuElementParams = {
      ...match,
      ...windows,
      myPlayer,
      selected: match.game.playerOrNull(match.game.ownerID(tile)),
      tile,
      playerActions,
      playerActionHandler: this.playerActionHandler,
      chatIntegration: this.chatIntegration,
      closeMenu: this.closeMenu,
    };
    // The button is set on each update, as the same tile can change owner or its owner can
    // disconnect while the menu is open.
    if (canHelpSelected(params)) {
      const iconSize = 0.75 * radialMenu.getDefaultCenterIconSize();
      radialMenu.setCenterButtonAppearance(HELP_ICON, HELP_COLOR, iconSize);
    } else {
      radialMenu.setCenterButtonAppearance(ATTACK_ICON);
    }
    radialMenu.setParams(params);
    if (point) radialMenu.showRadialMenu(point.x, point.y);
    else radialMenu.refresh();
  }

  /**
   * Passed to the menu items as a plain function, so it has to be bound to this instance. A window
   * is hidden only if it is showing.
   */
  readonly closeMenu = (): void => {
    const { buildMenu, emojiTable, playerPanel } = this.windows;
    this.radialMenu.hideRadialMenu();
    if (buildMenu.isVisible) buildMenu.hideMenu();
    if (emojiTable.isVisible) emojiTable.hideTable();
    if (playerPanel.isVisible) playerPanel.hide();
  };
}
