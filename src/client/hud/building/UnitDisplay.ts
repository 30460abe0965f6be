/*
 * Draws the bar of build buttons with key labels, counts and a tooltip that shows the cost, unless
 * a small touch screen shows the rails. Each tick asks for new costs and renders again, because
 * the counts and the state of the match are not reactive. The chosen type lives in the match's
 * UiState, while this element keeps only the hovered type, the last known costs and the key
 * labels. Hovering also tells the map which structures to highlight.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import type { BuildableUnit } from "../../../protocol/match/workerMessages";
import { type BuildableType, UnitType } from "../../../protocol/vocabulary";
import { formatNumber } from "../../../simulation/basics/formatNumber";
import { buildCatalogue, typesOf } from "../../foundation/buildCatalogue";
import type { EventBus } from "../../foundation/EventBus";
import { platformInfo } from "../../foundation/platform/platformInfo";
import { translate } from "../../foundation/text/translate";
import { preloadImages } from "../../kit/preloadImages";
import { GhostStructureChangedEvent } from "../../session/events/inputEvents";
import { StructureHighlightEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import { isAimedBomb, isTouchLayout, setGhostStructure } from "../../session/UiState";
import type { PlayerView } from "../../session/view/PlayerView";
import { hudIcon } from "../panel/hudIcon";
import { MatchElement } from "../panel/MatchElement";
import { askBuildCosts } from "./askBuildCosts";
import { loadKeyLabels } from "./buildKeyLabels";
import { type BuildTableEntry, buildEntriesOf } from "./buildTable";
import { canQuickBuild, quickBuildCost } from "./quickBuild";
import { tutorialTarget } from "./tutorialTarget";

/**
 * Built once when the module loads. Types that a match disables are filtered out in render, since
 * that depends on the match's config.
 */
const allEntries = buildEntriesOf(typesOf(buildCatalogue));

/** Small touch screens have rails instead, with the same targets for the tutorial. */
const isBarShown = () => platformInfo.isDesktopWidth || !isTouchLayout();

/** The bar in which the player chooses what to build. */
@customElement("unit-display")
export class UnitDisplay extends MatchElement {
  /**
   * Holds a snapshot of the stored keys, so init loads it again to pick up keys that were changed
   * since.
   */
  private keyLabel = loadKeyLabels();
  /**
   * Null until the first answer in a match. Not reactive: a new answer shows with the next render,
   * which comes with the next tick at the latest.
   */
  private playerBuildables: readonly BuildableUnit[] | null = null;
  @state() private hoveredUnit: UnitType | null = null;

  /**
   * Lit calls this once, after the first render, even if that render drew nothing. The pictures
   * can thus load before the bar appears.
   */
  override firstUpdated(): void {
    // The rails show the same icons.
    preloadImages(allEntries.map(({ icon }) => icon));
  }

  override init(): void {
    this.keyLabel = loadKeyLabels();
  }

  protected override resetForMatch(): void {
    this.playerBuildables = null;
    // Set directly and not through hover, so a reset emits no highlight event.
    this.hoveredUnit = null;
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    // A paused match has no ticks, but the player can still choose what to build.
    eventBus.on(GhostStructureChangedEvent, () => this.requestUpdate(), signal);
  }

  tick(): void {
    if (!this.match) return;
    const me = this.match.game.myPlayer();
    // Not awaited, so the render requested below may still use the previous costs. While the bar
    // is hidden, it sends no request.
    if (me && isBarShown()) void this.refresh(this.match);
    // A button that disappears under the mouse gets no `mouseleave` event.
    if (this.hoveredUnit !== null && !me?.isAlive()) this.hover(this.match, null);
    this.requestUpdate();
  }

  private async refresh(match: MatchContext): Promise<void> {
    const buildables = await askBuildCosts(match.game);
    // An answer that arrives after a change of match is dropped, because it holds the costs of the
    // old one.
    if (this.match === match) this.playerBuildables = buildables;
  }

  private choose({ uiState, eventBus, game }: MatchContext, type: BuildableType): void {
    // Putting a type back comes before the check of the costs, so the player can also cancel one
    // that has become too expensive.
    if (uiState.ghostStructure === type) setGhostStructure(uiState, eventBus, null);
    else if (canQuickBuild(game, type, this.playerBuildables)) {
      setGhostStructure(uiState, eventBus, type);
    }
  }

  /** Highlights the structures on the map that matter for a type. */
  private hover({ eventBus }: MatchContext, type: UnitType | null): void {
    this.hoveredUnit = type;
    // Null passes through the `&&` and is sent in place of a list when the mouse leaves a button.
    eventBus.emit(new StructureHighlightEvent(type && structuresThatMatterFor(type)));
  }

  private keyLabelOf(type: BuildableType): string {
    return this.keyLabel(buildCatalogue[type].action);
  }

  override render(): TemplateResult | typeof nothing {
    const { match } = this;
    const me = match?.game.myPlayer();
    // The bar needs a living player and stays away during the spawn phase.
    if (!match || !me?.isAlive() || match.game.inSpawnPhase()) return nothing;
    const entries = allEntries.filter(
      ({ unitType }) => !match.game.config().isUnitDisabled(unitType),
    );
    if (entries.length === 0 || !isBarShown()) return nothing;
    // Gives -1 if no type is hovered or the hovered one is disabled in this match, and then there
    // is no tooltip. Otherwise the position is the middle of the button, as all have equal widths:
    // index 2 of 8 gives 2.5 / 8, or 31.25%.
    const hovered = entries.findIndex(({ unitType }) => unitType === this.hoveredUnit);
    return html`
      <div
        dir="ltr"
        class="flex justify-center gap-0.5 border-t border-white/10 p-1"
        @contextmenu=${(event: Event) => event.preventDefault()}
      >
        ${entries.map((entry) => this.renderItem(match, me, entry))}
        ${hovered < 0 ? nothing : this.renderTooltip(entries[hovered], (hovered + 0.5) / entries.length)}
      </div>
    `;
  }

  /**
   * Uses `aria-disabled` and not `disabled`, so a button that can't be used still gets mouse
   * events and shows its cost; choose rejects the click. Types without a count get a blank, which
   * keeps the height of the line.
   */
  private renderItem(match: MatchContext, me: PlayerView, entry: BuildTableEntry): TemplateResult {
    const type = entry.unitType;
    const isChosen = match.uiState.ghostStructure === type;
    const canBuild = canQuickBuild(match.game, type, this.playerBuildables);
    return html`
      <button
        type="button"
        class="hud-button relative h-12 min-w-0 flex-1 flex-col gap-0 text-xs ${isChosen ? "chosen" : ""}"
        data-tutorial-target=${tutorialTarget(type)}
        aria-label=${translate(entry.key)}
        aria-pressed=${isChosen}
        aria-disabled=${!canBuild}
        @mouseenter=${() => this.hover(match, type)}
        @mouseleave=${() => this.hover(match, null)}
        @click=${() => this.choose(match, type)}
      >
        <small class="absolute top-1 left-1 text-[10px] leading-none text-white/70">
          ${this.keyLabelOf(type)}
        </small>
        <img class="size-6" src=${entry.icon} alt="" />
        <span class="hud-figure">
          ${entry.countable ? formatNumber(me.totalUnitLevels(type)) : html`&nbsp;`}
        </span>
      </button>
    `;
  }

  /** Above the whole panel, because players compare the cost with the gold in it. */
  private renderTooltip(entry: BuildTableEntry, position: number): TemplateResult {
    // The tooltip is 13rem wide and centred on its position, so the clamp keeps the centre 6.5rem
    // from both ends. In a bar of 1000 pixels with a rem of 16, a position of 0.05 moves from 50
    // to 104 pixels.
    const cost = quickBuildCost(entry.unitType, this.playerBuildables);
    return html`
      <div
        role="tooltip"
        class="hud-panel rtl-lang pointer-events-none absolute bottom-full z-10 mb-2 w-52
          -translate-x-1/2 px-3 py-2 text-center text-sm"
        style="left: clamp(6.5rem, ${position * 100}%, 100% - 6.5rem)"
      >
        <div class="font-bold">${translate(entry.key)} [${this.keyLabelOf(entry.unitType)}]</div>
        <div class="text-white/75">${translate(entry.description)}</div>
        <div class="hud-figure mt-1 inline-flex items-center gap-1 text-gold">
          ${hudIcon("GoldCoinIcon")} ${formatNumber(cost)}
        </div>
      </div>
    `;
  }
}

/**
 * An aimed bomb highlights silos and SAM launchers, a warship highlights ports, and any other type
 * highlights its own kind.
 */
function structuresThatMatterFor(type: UnitType): UnitType[] {
  if (isAimedBomb(type)) return [UnitType.MissileSilo, UnitType.SAMLauncher];
  return [type === UnitType.Warship ? UnitType.Port : type];
}

declare global {
  interface HTMLElementTagNameMap {
    "unit-display": UnitDisplay;
  }
}
