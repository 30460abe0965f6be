/*
 * Shows the lines of an `EventFeed` as a list above a bar with filters, income and a button that
 * collapses the list. Every half second, `tick` updates the feed, whose result feeds the unread
 * count and the income. Rendering filters and sorts the lines, then reports them to
 * `AnswerPlaces`, which decides whether their answers are enabled yet. A click on an answer runs
 * its action and removes the line from the feed. Changes of visibility are announced on the
 * match's event bus, and requests to change it arrive there too.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { guard } from "lit/directives/guard.js";
import { keyed } from "lit/directives/keyed.js";
import { repeat } from "lit/directives/repeat.js";
import { unsafeHTML } from "lit/directives/unsafe-html.js";
import { MessageCategory, messageCategoryOf } from "../../../protocol/match/messageCategory";
import { GameType } from "../../../protocol/vocabulary";
import { formatNumber } from "../../../simulation/basics/formatNumber";
import type { EventBus } from "../../foundation/EventBus";
import { messageColorClasses, messageTypeColorClass } from "../../foundation/text/messageColors";
import { sanitizeEmojiHtml } from "../../foundation/text/sanitizeEmojiHtml";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import {
  EventsPanelVisibilityChangedEvent,
  GoToPlayerEvent,
  GoToUnitEvent,
  SetEventsPanelVisibilityEvent,
} from "../../session/events/screenEvents";
import { preloadHudIcons } from "../panel/hudIcon";
import { MatchElement } from "../panel/MatchElement";
import { pressWithSpace, renderSideButton, stayOnMap } from "../sidebars/sideButton";
import { AnswerPlaces, isAnswer } from "./AnswerPlaces";
import type { EventButton, EventEntry } from "./EventEntry";
import { EventFeed } from "./EventFeed";

const GOLD_SHOWN_MS = 5000;
/**
 * Lines without a priority sort between those above and those below this number.
 */
const DEFAULT_PRIORITY = 100_000;

const filters: readonly { category: MessageCategory; icon: string; label: TextKey }[] = [
  { category: MessageCategory.ATTACK, icon: "SwordIconWhite", label: "chat.cat.attack" },
  { category: MessageCategory.NUKE, icon: "NukeIconWhite", label: "unit_type.atom_bomb" },
  { category: MessageCategory.TRADE, icon: "GoldCoinIcon", label: "player_panel.trading" },
  {
    category: MessageCategory.ALLIANCE,
    icon: "AllianceIconWhite",
    label: "player_panel.alliances",
  },
  { category: MessageCategory.CHAT, icon: "ChatIconWhite", label: "player_panel.chat" },
];

/** Lists recent events that concern the player, and requests with buttons to answer them. */
@customElement("events-display")
export class EventsDisplay extends MatchElement {
  private feed: EventFeed | null = null;
  /**
   * Renders again as soon as a place has settled, so that its buttons are enabled without waiting
   * for the next tick.
   */
  private readonly places = new AnswerPlaces(() => this.requestUpdate());
  @state() private isVisible = false;
  @state() private isCollapsed = false;
  /** The number of lines added since the panel was collapsed. */
  @state() private newEvents = 0;
  /** The categories that the player hides. */
  @state() private eventsFilters: ReadonlySet<MessageCategory> = new Set();
  @state() private latestGoldAmount: bigint | null = null;
  /**
   * At most one timer runs. It is cleared before a new one starts, on a new match and when the
   * element is removed.
   */
  private goldTimer: ReturnType<typeof setTimeout> | undefined;

  override disconnectedCallback(): void {
    clearTimeout(this.goldTimer);
    super.disconnectedCallback();
  }

  protected override resetForMatch(): void {
    // Each match gets a new feed with its own reader. Without a match, the feed is null.
    this.feed = this.match && new EventFeed(this.match);
    // Marks the places of the old lines as just left, so answers of the new match that appear
    // there at once are disabled for a second.
    this.places.update([]);
    // The filters and the collapsed state aren't reset: the player's choice holds for the next
    // match too.
    this.isVisible = false;
    this.newEvents = 0;
    this.latestGoldAmount = null;
    clearTimeout(this.goldTimer);
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    eventBus.on(
      SetEventsPanelVisibilityEvent,
      ({ visible }) => this.setPanelVisibility(visible),
      signal,
    );
  }

  override firstUpdated(): void {
    preloadHudIcons(filters.map(({ icon }) => icon));
  }

  override init(): void {
    // The collapsed state can come from an earlier match, so the bus of this match has to be told
    // about it.
    this.announceVisibility();
  }

  getTickIntervalMs(): number {
    return 500;
  }

  tick(): void {
    if (!this.match || !this.feed) return;
    const { game } = this.match;
    const player = game.myPlayer();
    // For a dead player the feed gets null. It then drops the new events, and the panel is hidden.
    const me = player?.isAlive() ? player : null;
    const { lines, gold } = this.feed.update(me);
    this.isVisible = me !== null && !game.inSpawnPhase();
    // Lines of hidden categories count too, because the feed doesn't know the filters.
    if (this.isCollapsed) this.newEvents += lines;
    // Undefined means no new income. An amount that is already shown then stays until its timer
    // ends.
    if (gold !== undefined) this.showIncome(gold);
    // The feed isn't reactive state, so Lit doesn't notice that its lines have changed.
    this.requestUpdate();
  }

  private showIncome(amount: bigint): void {
    this.latestGoldAmount = amount;
    // Otherwise the timer of an amount shown three seconds ago would hide the new one after two.
    clearTimeout(this.goldTimer);
    this.goldTimer = setTimeout(() => {
      this.latestGoldAmount = null;
    }, GOLD_SHOWN_MS);
  }

  setPanelVisibility(visible: boolean): void {
    // The two flags are opposites, so they differ only when the panel is already in the wanted
    // state. Returning here avoids a needless announcement and keeps the unread count.
    if (this.isCollapsed !== visible) return;
    this.isCollapsed = !visible;
    this.newEvents = 0;
    this.announceVisibility();
  }

  /**
   * A collapsed panel has to become visible, so the flag can be passed as it is.
   */
  readonly toggleHidden = (): void => this.setPanelVisibility(this.isCollapsed);

  private announceVisibility(): void {
    this.match?.eventBus.emit(new EventsPanelVisibilityChangedEvent(!this.isCollapsed));
  }

  private toggleFilter(category: MessageCategory): void {
    // Lit compares state by identity, so changing the existing set wouldn't cause a new render.
    const hidden = new Set(this.eventsFilters);
    // `delete` returns false if the category wasn't hidden, in which case it is hidden now.
    if (!hidden.delete(category)) hidden.add(category);
    this.eventsFilters = hidden;
  }

  // The bar stays in its place while lines above it appear and disappear. Another panel puts its
  // microphone button into `voice-ptt-anchor`, so this element must never be replaced.
  override render(): TemplateResult {
    const { isVisible, isCollapsed } = this;
    return html`
      <div
        dir="ltr"
        class="events ${isVisible ? "hud-panel" : ""}"
        @mousedown=${stayOnMap}
        @keydown=${pressWithSpace}
        @keyup=${pressWithSpace}
      >
        ${isVisible && !isCollapsed ? this.renderLines() : nothing}
        <div class="bar">
          ${isVisible ? this.renderBar() : nothing}
          <div
            id="voice-ptt-anchor"
            data-voice-anchor=${isCollapsed ? "collapsed" : "expanded"}
          ></div>
        </div>
      </div>
    `;
  }

  private renderBar(): TemplateResult {
    // The unread count is above 0 only while the panel is collapsed, as each change of visibility
    // clears it.
    const { isCollapsed, newEvents } = this;
    return html`
      ${isCollapsed ? nothing : filters.map((filter) => this.renderFilter(filter))}
      <span class="flex-1"></span>
      ${isCollapsed ? nothing : this.renderIncome()}
      <button type="button" class="hud-button px-2.5" @click=${this.toggleHidden}>
        ${translate(isCollapsed ? "events_display.events" : "leaderboard.hide")}
        ${newEvents > 0 ? html`<span class="unread hud-figure">${newEvents}</span>` : nothing}
      </button>
    `;
  }

  /**
   * A filter is pressed while its category is shown, so the set of hidden categories is read the
   * other way round.
   */
  private renderFilter({ category, icon, label }: (typeof filters)[number]): TemplateResult {
    return renderSideButton({
      icon,
      label: translate(label),
      isPressed: !this.eventsFilters.has(category),
      onClick: () => this.toggleFilter(category),
    });
  }

  private renderIncome(): unknown {
    const amount = this.latestGoldAmount;
    if (amount === null) return nothing;
    // A new amount gets a new element, whose animation starts again.
    return keyed(amount, html`<span class="income hud-figure">+${formatNumber(amount)}</span>`);
  }

  private renderLines(): TemplateResult {
    // `filter` returns a new array, so sorting it leaves the feed's own order alone, which the
    // feed needs to drop its oldest lines. With equal priority, older lines come first and the
    // newest is nearest to the bar.
    const events = (this.feed?.events ?? [])
      .filter(({ type }) => !this.eventsFilters.has(messageCategoryOf(type)))
      .sort((a, b) => priorityOf(b) - priorityOf(a) || a.createdAt - b.createdAt);
    // Has to come before the lines are rendered, because each button asks whether its line has
    // settled. It gets the filtered and sorted list, as only the places on the screen matter.
    this.places.update(events);
    const penaltyTicks = this.match?.game.myPlayer()?.getTraitorRemainingTicks() ?? 0;
    // The empty list keeps its width, so that the bar doesn't move when the first line appears.
    if (events.length === 0 && penaltyTicks === 0) return html`<div class="news"></div>`;
    return html`
      <div class="news">
        <ul class="rtl-lang">
          ${repeat(
            events,
            (event) => event,
            (event) => this.renderEvent(event),
          )}
          ${penaltyTicks > 0 ? renderPenalty(penaltyTicks) : nothing}
        </ul>
      </div>
    `;
  }

  private renderEvent(event: EventEntry): TemplateResult {
    const { type, description, unsafeDescription, buttons = [] } = event;
    const goTo = this.goToActionOf(event);
    const color = messageTypeColorClass(type);
    // `guard` cleans the HTML once for each event and not on every render. Plain descriptions are
    // inserted as text, which Lit escapes.
    const words = unsafeDescription
      ? guard([event], () => unsafeHTML(sanitizeEmojiHtml(description)))
      : description;
    return html`
      <li class=${isUrgent(event) ? "urgent" : ""}>
        ${
          goTo
            ? html`<button type="button" class=${color} @click=${goTo}>${words}</button>`
            : html`<p class=${color}>${words}</p>`
        }
        ${
          buttons.length > 0
            ? html`<div class="answers">${buttons.map((button) => this.renderButton(event, button))}</div>`
            : nothing
        }
      </li>
    `;
  }

  private renderButton(event: EventEntry, button: EventButton): TemplateResult {
    // The action runs first. A button that only shows something, such as a place on the map,
    // leaves the line where it is.
    const answer = () => {
      button.action();
      if (isAnswer(button)) this.removeEvent(event);
    };
    return html`
      <button
        type="button"
        class=${button.className}
        ?disabled=${isAnswer(button) && !(this.canOrder && this.places.isSettled(event))}
        @click=${answer}
      >
        ${button.text}
      </button>
    `;
  }

  /** A single-player match drops all orders in a pause. An answer would only remove its line. */
  private get canOrder(): boolean {
    // Without a match, `isPaused` gives undefined, so the getter returns true. In a paused match,
    // the type of the game decides.
    const game = this.match?.game;
    return !game?.isPaused() || game.config().gameConfig().gameType !== GameType.Singleplayer;
  }

  private removeEvent(answered: EventEntry): void {
    this.feed?.remove((event) => event === answered);
    this.requestUpdate();
  }

  /** The action that shows the line's player or unit on the map. Null if the line has neither. */
  private goToActionOf({ focusID, unitView }: EventEntry): (() => void) | null {
    if (!this.match) return null;
    const { game, eventBus } = this.match;
    // A player takes precedence over a unit. The check against undefined also accepts an id of 0.
    if (focusID !== undefined) {
      return () => {
        // Looked up at the click and not during rendering. If the player isn't found, the click
        // does nothing.
        const player = game.playerOrNull(focusID);
        if (player) eventBus.emit(new GoToPlayerEvent(player));
      };
    }
    return unitView ? () => eventBus.emit(new GoToUnitEvent(unitView)) : null;
  }
}

const priorityOf = ({ priority = DEFAULT_PRIORITY }: EventEntry) => priority;

/** Requests that the player can answer, and warnings of bombs. */
function isUrgent({ type, buttons }: EventEntry): boolean {
  // The mere presence of a list of buttons counts, whatever the buttons do.
  return buttons !== undefined || messageCategoryOf(type) === MessageCategory.NUKE;
}

function renderPenalty(ticks: number): TemplateResult {
  // Ten ticks make a second. Rounding up turns 25 ticks into 3 seconds and keeps the last tick
  // from being shown as 0.
  const time = Math.ceil(ticks / 10);
  return html`
    <li>
      <p class=${messageColorClasses.warn}>
        ${translate("events_display.betrayal_debuff_ends", { time })}
      </p>
    </li>
  `;
}

/**
 * Gives functions such as `querySelector` the right type for this tag name.
 */
declare global {
  interface HTMLElementTagNameMap {
    "events-display": EventsDisplay;
  }
}
