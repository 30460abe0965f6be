/*
 * Draws the touch controls for choosing what to build and for aiming a bomb, and clears a choice
 * that can no longer be built. The tick drives most of it: it decides whether the controls show,
 * settles the places of the rails, asks for new costs and then checks the choice. The chosen type
 * lives in the match's UiState, not in this element, so events about it only ask for a new render.
 * Costs arrive asynchronously and stay null until the first answer in a match.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { BuildableUnit } from "../../../protocol/match/workerMessages";
import type { BuildableType } from "../../../protocol/vocabulary";
import { leftRail, rightRail } from "../../foundation/buildCatalogue";
import type { EventBus } from "../../foundation/EventBus";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { icon } from "../../kit/icons";
import { onDocument, onWindow } from "../../kit/pageListeners";
import {
  CloseMenusEvent,
  ConfirmGhostStructureEvent,
  ContextMenuEvent,
  GhostStructureChangedEvent,
  OpenBuildMenuEvent,
} from "../../session/events/inputEvents";
import {
  EventsPanelVisibilityChangedEvent,
  SetEventsPanelVisibilityEvent,
  SetSidebarVisibilityEvent,
  SidebarVisibilityChangedEvent,
} from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import {
  isMobileCenterAimActive,
  isTouchLayout,
  setGhostStructure,
  swapRocketDirection,
} from "../../session/UiState";
import { hudIcon } from "../panel/hudIcon";
import { MatchElement } from "../panel/MatchElement";
import { askBuildCosts } from "./askBuildCosts";
import { type BuildTableEntry, buildEntriesOf } from "./buildTable";
import { QuickPress } from "./QuickPress";
import { canQuickBuild, isQuickBuildBlocked, quickBuildDisabledReason } from "./quickBuild";
import {
  areNeighboursVisible,
  growRail,
  heightOfPanelsBelow,
  placeRail,
  type Side,
  stillFits,
} from "./railPlacement";
import { tutorialTarget } from "./tutorialTarget";

/**
 * Built once when the module loads, in the order of leftRail and rightRail. Whatever depends on
 * the match, such as a disabled button, is worked out in renderTool.
 */
const rails: Record<Side, { titleKey: TextKey; entries: readonly BuildTableEntry[] }> = {
  left: { titleKey: "mobile_quick_build.build", entries: buildEntriesOf(leftRail) },
  right: { titleKey: "mobile_quick_build.attack", entries: buildEntriesOf(rightRail) },
};

/**
 * Shared by the rails in both states and by the bomb controls. The translation lifts the box by
 * half its own height, so a `top` value marks its middle.
 */
const railLook = "fixed z-50 flex -translate-y-1/2 flex-col";
/** Phones in landscape need a larger distance, because of their rounded corners. */
const edgeOf: Record<Side, string> = {
  left: "left-[max(0.5rem,env(safe-area-inset-left))] landscape:left-[max(0.875rem,env(safe-area-inset-left))]",
  right:
    "right-[max(0.5rem,env(safe-area-inset-right))] landscape:right-[max(0.875rem,env(safe-area-inset-right))]",
};
/** The text reads upwards. Not for languages that write upright characters in a column. */
const turned = "rotate-180 [&:is(:lang(ja),:lang(ko),:lang(zh))]:rotate-0";

/**
 * The controls for building on touch screens: a rail of buttons on each side, and the buttons
 * for a bomb. On every screen, it also cancels a choice that the player can no longer build.
 */
@customElement("mobile-build-launchers")
export class MobileBuildLaunchers extends MatchElement {
  @state() private isShown = false;
  /**
   * Replaced as a whole for each change, because Lit compares the object's identity and would miss
   * a change inside it. A new match keeps the last values.
   */
  @state() private expanded: Readonly<Record<Side, boolean>> = { left: true, right: true };
  @state() private isBoardOpen = false;
  /**
   * Null means that the costs are not known yet, which differs from an empty answer. It is not
   * reactive, so refresh asks for the render itself.
   */
  private playerBuildables: readonly BuildableUnit[] | null = null;
  /** CSS. `grown` is for a rail that found more space after it was placed. */
  private readonly railPlaces = new Map<Side, { readonly settled: string; grown?: string }>();
  /** The greatest height in pixels of the panels at the bottom, since the player's last choice. */
  private heightBelowChoice = 0;

  private readonly launch = new QuickPress(() => {
    this.match?.eventBus.emit(new ConfirmGhostStructureEvent());
  });
  /**
   * Has its own QuickPress, and so its own debounce time: swapping the arc 100 ms after a launch
   * works, while a second launch after 100 ms is ignored.
   */
  private readonly swapArc = new QuickPress(() => {
    if (this.match) swapRocketDirection(this.match.uiState, this.match.eventBus);
  });

  /**
   * Runs a tick at once, so that the rails don't keep a place measured for the old window until
   * the next regular tick.
   */
  @onWindow("resize", "orientationchange")
  @onDocument("visibilitychange")
  fitWindow(): void {
    // Must come before the tick, because settleRails keeps a stored place for as long as it still
    // fits.
    this.railPlaces.clear();
    this.tick();
    // The map of places is not reactive, so Lit would not notice that it was cleared.
    this.requestUpdate();
  }

  /**
   * Without this, costs and places from the last match would be used until the first tick and
   * answer of the new one.
   */
  protected override resetForMatch(): void {
    this.isShown = false;
    this.isBoardOpen = false;
    this.playerBuildables = null;
    this.railPlaces.clear();
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    // Render reads uiState, which is no reactive property of this element, so events that go with
    // a change there have to ask for a render.
    eventBus.on(OpenBuildMenuEvent, () => this.requestUpdate(), signal);
    eventBus.on(ContextMenuEvent, () => this.requestUpdate(), signal);
    eventBus.on(GhostStructureChangedEvent, this.onChoice, signal);
    eventBus.on(CloseMenusEvent, this.close, signal);
    eventBus.on(SidebarVisibilityChangedEvent, this.makeRoomForBoard, signal);
    eventBus.on(EventsPanelVisibilityChangedEvent, this.makeRoomForEvents, signal);
  }

  private readonly onChoice = (): void => {
    // Assigned, not compared with the old value, so a new choice may bring the chip down again.
    // Between choices the tick only raises it: 120, then 200, then 120 pixels of panels leave it
    // at 200.
    this.heightBelowChoice = heightOfPanelsBelow();
    this.requestUpdate();
  };

  /**
   * An arrow function, because it is handed to the event bus without its object.
   */
  private readonly close = (): void => {
    this.setExpanded("left", false);
    this.setExpanded("right", false);
  };

  /**
   * The flag is kept as well, because on a narrow window an open board hides both rails, not just
   * the left one. Closing the board doesn't expand the rail again.
   */
  private readonly makeRoomForBoard = ({ visible }: SidebarVisibilityChangedEvent): void => {
    this.isBoardOpen = visible;
    if (visible) this.setExpanded("left", false);
  };

  private readonly makeRoomForEvents = ({ visible }: EventsPanelVisibilityChangedEvent): void => {
    if (visible) this.setExpanded("right", false);
  };

  private setExpanded(side: Side, isExpanded: boolean): void {
    // Keeps the place of a rail whose state doesn't change, so that it doesn't jump.
    if (this.expanded[side] === isExpanded) return;
    this.expanded = { ...this.expanded, [side]: isExpanded };
    // A rail has another size once it is expanded or collapsed, so its old place no longer
    // applies.
    this.railPlaces.delete(side);
  }

  /** Closes the panel on the same side before the rail is expanded. */
  private toggleRail(side: Side): void {
    // This is the state after the press. Collapsing a rail sends no request to the panels.
    const isExpanded = !this.expanded[side];
    if (isExpanded) {
      this.match?.eventBus.emit(
        side === "left"
          ? new SetSidebarVisibilityEvent(false)
          : new SetEventsPanelVisibilityEvent(false),
      );
    }
    this.setExpanded(side, isExpanded);
  }

  getTickIntervalMs(): number {
    return 150;
  }

  /**
   * The order matters: places are settled only once isShown is up to date. The last two steps also
   * run while the controls are hidden, since a choice is cancelled on every screen.
   */
  tick(): void {
    if (!this.match) return;
    const me = this.match.game.myPlayer();
    // The comparison with true turns a missing player, which gives undefined, into false.
    this.isShown = isTouchLayout() && me?.isAlive() === true;
    if (this.isShown) {
      this.settleRails();
      this.heightBelowChoice = Math.max(this.heightBelowChoice, heightOfPanelsBelow());
    }
    // Not awaited, so the check below works with the costs of an earlier answer.
    if (me) void this.refresh(this.match);
    this.dropImpossibleChoice(this.match);
  }

  /** A rail only moves when it no longer fits. Otherwise players would hit the wrong button. */
  private settleRails(): void {
    // Leaves all places as they are until the neighbours can be measured against. Changes made
    // below reach the screen with the render that refresh asks for.
    if (!areNeighboursVisible()) return;
    for (const side of ["left", "right"] as const) {
      // Finds the bomb controls too, as they carry the same attribute. There is no element while
      // render leaves the rail out.
      const rail = this.querySelector<HTMLElement>(`[data-rail=${side}]`);
      if (!rail) continue;
      const place = this.railPlaces.get(side);
      if (place && stillFits(rail, side)) {
        // Content taller than the box means that some buttons can only be reached by scrolling,
        // for example 400 pixels of buttons in a box of 300.
        if (rail.scrollHeight > rail.clientHeight) place.grown = growRail(rail, side);
      } else if (place?.grown) {
        // Gives up only the growth at first. placeOf then falls back to the settled place, and a
        // later tick replaces that one if it doesn't fit either.
        place.grown = undefined;
      } else {
        this.railPlaces.set(side, { settled: placeRail(side, this.expanded[side]) });
      }
    }
  }

  private async refresh(match: MatchContext): Promise<void> {
    const buildables = await askBuildCosts(match.game);
    // The match may have changed during the wait, and the costs of the old one must not overwrite
    // the reset value.
    if (this.match !== match) return;
    this.playerBuildables = buildables;
    this.requestUpdate();
  }

  private dropImpossibleChoice({ game, uiState }: MatchContext): void {
    const type = uiState.ghostStructure;
    if (type === null) return;
    // Unknown costs don't count as too expensive. Otherwise a choice made before the first answer
    // could be dropped at once.
    const isTooExpensive = () =>
      this.playerBuildables !== null && !canQuickBuild(game, type, this.playerBuildables);
    if (isQuickBuildBlocked(game, type) || isTooExpensive()) this.cancelSelection();
  }

  private readonly cancelSelection = (): void => {
    if (this.match) setGhostStructure(this.match.uiState, this.match.eventBus, null);
  };

  /**
   * Choosing the same type again puts it back: with a port chosen, a tap on the port gives null,
   * and a tap on another type switches to that type.
   */
  private selectTool({ game, uiState, eventBus }: MatchContext, type: BuildableType): void {
    if (!canQuickBuild(game, type, this.playerBuildables)) return;
    setGhostStructure(uiState, eventBus, uiState.ghostStructure === type ? null : type);
  }

  override render(): TemplateResult | typeof nothing {
    const { match } = this;
    if (!match || !this.isShown) return nothing;
    // The wrapper lets touches through to the map and only its direct children catch them. The
    // fixed direction keeps the layout the same in languages written from right to left.
    return html`
      <div dir="ltr" class="pointer-events-none *:pointer-events-auto">
        ${
          isMobileCenterAimActive(match.uiState)
            ? this.renderBombControls(match)
            : [
                this.renderRail(match, "left"),
                this.renderRail(match, "right"),
                this.renderSelectionChip(match.uiState.ghostStructure),
              ]
        }
      </div>
    `;
  }

  /**
   * Prefers the grown place, then the settled one. A place computed here for lack of both is not
   * stored; settleRails does that in a tick.
   */
  private placeOf(side: Side): string {
    const place = this.railPlaces.get(side);
    return place?.grown ?? place?.settled ?? placeRail(side, this.expanded[side]);
  }

  private renderRail(match: MatchContext, side: Side): TemplateResult | typeof nothing {
    // With an open board, a window 390 pixels wide shows no rails, while one of 480 pixels keeps
    // them.
    if (this.isBoardOpen && boardsReachBothSides()) return nothing;
    const { titleKey, entries } = rails[side];
    const rail = `hud-panel ${railLook} ${edgeOf[side]}`;
    if (this.expanded[side]) {
      return html`
        <div
          class="${rail} snap-y snap-mandatory gap-1 overflow-y-auto overscroll-contain p-0.5"
          style=${this.placeOf(side)}
          data-rail=${side}
        >
          ${entries.map((entry) => this.renderTool(match, entry))}
        </div>
      `;
    }
    // The collapsed rail is a single button that shows the title and expands the rail.
    const title = translate(titleKey);
    return html`
      <button
        type="button"
        class="${rail} min-h-24 w-[30px] items-center justify-center text-sm font-bold"
        style=${this.placeOf(side)}
        data-rail=${side}
        title=${title}
        aria-label=${title}
        @click=${() => this.toggleRail(side)}
      >
        <!-- In a span, because Safari before 17.4 has no vertical text in a button itself. -->
        <span class="[writing-mode:vertical-rl] ${side === "left" ? turned : ""}">${title}</span>
      </button>
    `;
  }

  private renderTool(match: MatchContext, { unitType, icon: picture, key }: BuildTableEntry) {
    // Null means that the type can be built. Otherwise the reason replaces the name in the label,
    // and the button is disabled.
    const reason = quickBuildDisabledReason(match.game, unitType, this.playerBuildables);
    const label = translate(reason ?? key);
    const isChosen = match.uiState.ghostStructure === unitType;
    return html`
      <button
        type="button"
        class="hud-button size-11 ${isChosen ? "chosen scale-105" : ""}"
        data-tutorial-target=${tutorialTarget(unitType)}
        title=${label}
        aria-label=${label}
        aria-pressed=${isChosen}
        ?disabled=${reason !== null}
        @click=${() => this.selectTool(match, unitType)}
      >
        <img class="size-7" src=${picture} alt="" />
      </button>
    `;
  }

  private renderSelectionChip(type: BuildableType | null): TemplateResult | typeof nothing {
    if (type === null) return nothing;
    // One type in gives exactly one entry out, so the first element exists. The chip sits 8 pixels
    // above the panels, but not below 4.5rem plus the safe area: a height of 120 gives 128 pixels,
    // while a height of 0 leaves the minimum in charge.
    const [{ key }] = buildEntriesOf([type]);
    // When a request appears behind it, it moves up late. Otherwise a thumb on its way to "Cancel"
    // would accept the request.
    return html`
      <div
        class="hud-panel fixed left-1/2 z-50 flex -translate-x-1/2 items-center gap-2 py-0.5 pr-0.5
          pl-3 text-sm font-bold whitespace-nowrap transition-[bottom] delay-1000"
        style="bottom: max(${this.heightBelowChoice + 8}px, 4.5rem + env(safe-area-inset-bottom))"
      >
        <span dir="auto">${translate(key)}</span>
        <button type="button" class="hud-button px-3" @click=${this.cancelSelection}>
          ${translate("common.cancel")}
        </button>
      </div>
    `;
  }

  private renderBombControls({ uiState }: MatchContext): TemplateResult {
    const panel = `${railLook} gap-3`;
    const button =
      "hud-panel flex size-18 flex-col items-center justify-center gap-1 text-xs font-bold";
    // Launch and arc act when the pointer goes down, and their click handler is there for the
    // keyboard. Cancel waits for an ordinary click. The arc icon is flipped while the rocket
    // direction is not up.
    return html`
      <div class="${panel} ${edgeOf.left}" style=${this.placeOf("left")} data-rail="left">
        <button
          type="button"
          class="${button} border-red-300/50 bg-[#a8242b]"
          @touchstart=${this.launch.preventClick}
          @pointerdown=${this.launch.handle}
          @click=${this.launch.handle}
        >
          ${hudIcon("ExplosionIconWhite", "size-7")} ${translate("mobile_bomb_ui.launch")}
        </button>
      </div>
      <div class="${panel} ${edgeOf.right}" style=${this.placeOf("right")} data-rail="right">
        <button
          type="button"
          class=${button}
          @touchstart=${this.swapArc.preventClick}
          @pointerdown=${this.swapArc.handle}
          @click=${this.swapArc.handle}
        >
          ${icon("arc", uiState.rocketDirectionUp ? "size-7" : "size-7 -scale-y-100")}
          ${translate("mobile_bomb_ui.arc")}
        </button>
        <button type="button" class=${button} @click=${this.cancelSelection}>
          ${hudIcon("XIcon", "size-6")} ${translate("mobile_bomb_ui.cancel")}
        </button>
      </div>
    `;
  }
}

/** On a phone in portrait, the boards of the left sidebar leave no room for rails. */
const boardsReachBothSides = () => innerWidth < 480;

declare global {
  interface HTMLElementTagNameMap {
    "mobile-build-launchers": MobileBuildLaunchers;
  }
}
