/*
 * Shows the build menu for one tile and sends the player's choice. An event from the event bus
 * opens it: the screen position becomes a tile, and the simulation is asked what is possible
 * there. The answer arrives later, is stored in `playerBuildables` and causes a new rendering;
 * each tick asks again while the menu is open. A click on a button passes the choice to
 * `buildOrUpgrade` and closes the menu. `clickedTile` alone decides whether the menu is open, and
 * tile 0 is valid, so it is compared with null.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { TileRef } from "../../../protocol/match/terrain";
import type { BuildableUnit } from "../../../protocol/match/workerMessages";
import { buildableTypes, type UnitType } from "../../../protocol/vocabulary";
import { formatNumber } from "../../../simulation/basics/formatNumber";
import type { EventBus } from "../../foundation/EventBus";
import { translate } from "../../foundation/text/translate";
import { buildOrUpgrade } from "../../session/buildOrUpgrade";
import {
  CloseMenusEvent,
  GhostStructureChangedEvent,
  MouseDownEvent,
  OpenBuildMenuEvent,
  OpenEmojiMenuEvent,
} from "../../session/events/inputEvents";
import { MatchElement } from "../panel/MatchElement";
import { buildMenuStyles } from "./buildMenuStyles";
import { type BuildTableEntry, buildTable } from "./buildTable";
import { quickBuildCost } from "./quickBuild";
import { tutorialTarget } from "./tutorialTarget";

/** Lists what the player can build or launch at one tile of the map. */
@customElement("build-menu")
export class BuildMenu extends MatchElement {
  static override styles = buildMenuStyles;

  /** The last answer of the simulation. The radial menu writes it, too. */
  @state() playerBuildables: readonly BuildableUnit[] | null = null;
  /** Null while the menu is closed. */
  @state() private clickedTile: TileRef | null = null;

  /**
   * Answers of the last match must not enable buttons in the new one.
   */
  protected override resetForMatch(): void {
    this.playerBuildables = null;
    this.hideMenu();
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    eventBus.on(OpenBuildMenuEvent, ({ x, y }) => this.openAt(x, y), signal);
    eventBus.on(CloseMenusEvent, () => this.hideMenu(), signal);
    eventBus.on(OpenEmojiMenuEvent, () => this.hideMenu(), signal);
    eventBus.on(MouseDownEvent, () => this.hideMenu(), signal);
    eventBus.on(GhostStructureChangedEvent, this.onChoice, signal);
  }

  /**
   * The event also comes with null, when no structure is chosen any more. Only a real choice
   * closes the menu.
   */
  private readonly onChoice = ({ ghostStructure }: GhostStructureChangedEvent): void => {
    if (ghostStructure !== null) this.hideMenu();
  };

  private openAt(x: number, y: number): void {
    // An open menu keeps its tile, so a second event doesn't move it.
    if (!this.match || this.isVisible) return;
    const { game, transformHandler } = this.match;
    const cell = transformHandler.screenToWorldCoordinates(x, y);
    // Without a living player there is nothing to build. The coordinates are checked before `ref`
    // turns them into a tile.
    if (game.myPlayer()?.isAlive() && game.isValidCoord(cell.x, cell.y)) {
      this.showMenu(game.ref(cell.x, cell.y));
    }
  }

  get isVisible(): boolean {
    return this.clickedTile !== null;
  }

  /**
   * Opens the menu at once. The buttons follow the last answer until the new one arrives.
   */
  showMenu(tile: TileRef): void {
    this.clickedTile = tile;
    void this.refresh();
  }

  /**
   * Leaves `playerBuildables` as it is; `resetForMatch` clears it.
   */
  hideMenu(): void {
    this.clickedTile = null;
  }

  tick(): void {
    if (this.isVisible) void this.refresh();
  }

  private async refresh(): Promise<void> {
    // Remembers the match before waiting, because another one may have begun when the answer
    // comes.
    const { match, clickedTile } = this;
    const me = match?.game.myPlayer();
    if (!me || clickedTile === null) return;
    const buildables = await me.buildables(clickedTile, buildableTypes.types);
    // An answer for an earlier match is dropped.
    if (this.match === match) this.playerBuildables = buildables;
  }

  // Also used by the radial menu.

  canBuildOrUpgrade({ unitType }: BuildTableEntry): boolean {
    if (!this.match?.game.myPlayer()) return false;
    // Both are false or a number, and 0 is a valid number. With `canUpgrade` 0 and `canBuild`
    // false the result is true, which a test for truthiness would miss. A type that the answer
    // lacks counts as impossible.
    const { canBuild = false, canUpgrade = false } = this.buildableOf(unitType) ?? {};
    return canBuild !== false || canUpgrade !== false;
  }

  cost({ unitType }: BuildTableEntry): bigint {
    return quickBuildCost(unitType, this.playerBuildables);
  }

  count({ unitType }: BuildTableEntry): string {
    // A player who has none gets "0". The question mark only appears without a match or a player.
    return this.match?.game.myPlayer()?.totalUnitLevels(unitType).toString() ?? "?";
  }

  /**
   * Closes the menu even if nothing could be sent. The tile is a parameter, so this also works for
   * a caller that never opened the menu.
   */
  sendBuildOrUpgrade(buildable: BuildableUnit, tile: TileRef): void {
    if (this.match) buildOrUpgrade(this.match, buildable, tile);
    this.hideMenu();
  }

  /**
   * Undefined before the first answer, and for types that the answer leaves out.
   */
  private buildableOf(type: UnitType): BuildableUnit | undefined {
    return this.playerBuildables?.find((buildable) => buildable.type === type);
  }

  override render(): TemplateResult | typeof nothing {
    const { match, clickedTile } = this;
    if (!match || clickedTile === null) return nothing;
    // The rules of the match can disable unit types, which then get no button at all.
    const rules = match.game.config();
    return html`
      <div class="menu" dir="ltr" @contextmenu=${(event: Event) => event.preventDefault()}>
        ${buildTable.map(
          (row) => html`
            <div class="row">
              ${row
                .filter(({ unitType }) => !rules.isUnitDisabled(unitType))
                .map((entry) => this.renderButton(entry, clickedTile))}
            </div>
          `,
        )}
      </div>
    `;
  }

  private renderButton(entry: BuildTableEntry, tile: TileRef): TemplateResult | typeof nothing {
    const buildable = this.buildableOf(entry.unitType);
    // Until the first answer arrives, the rows are therefore empty.
    if (!buildable) return nothing;
    // What is listed but not possible now stays visible as a disabled button with a hint.
    const isActionable = this.canBuildOrUpgrade(entry);
    // The click handler keeps the buildable and the tile of this rendering, so what is sent
    // matches the button that was shown.
    return html`
      <button
        type="button"
        data-tutorial-target=${tutorialTarget(entry.unitType)}
        ?disabled=${!isActionable}
        title=${isActionable ? nothing : translate("build_menu.not_enough_money")}
        @click=${() => this.sendBuildOrUpgrade(buildable, tile)}
      >
        <img src=${entry.icon} alt=${translate(entry.key)} width="40" height="40" />
        <strong dir="auto">${translate(entry.key)}</strong>
        <small dir="auto">${translate(entry.description)}</small>
        <span class="cost">
          ${formatNumber(this.cost(entry))}
          <img src="/images/GoldCoinIcon.svg" alt="" width="14" height="14" />
        </span>
        ${entry.countable ? html`<span class="count">${this.count(entry)}</span>` : nothing}
      </button>
    `;
  }
}

/**
 * Lets `document.querySelector("build-menu")` return a `BuildMenu` without a cast.
 */
declare global {
  interface HTMLElementTagNameMap {
    "build-menu": BuildMenu;
  }
}
