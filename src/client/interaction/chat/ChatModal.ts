/*
 * Builds a quick chat message step by step: a category, then a phrase of it, then a player if the
 * phrase names one. `open` takes the two parties and a list of players, the choices are kept as
 * reactive state, and `sendChatMessage` turns them into one event on the match's bus. Closing
 * clears the category and the phrase but leaves the chosen player and the search text, which
 * `resetForMatch` clears.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import { ref } from "lit/directives/ref.js";
import {
  type QuickChatCategory,
  type QuickChatPhrase,
  quickChatPhrases,
} from "../../../protocol/match/quickChat";
import { PlayerType } from "../../../protocol/vocabulary";
import type { EventBus } from "../../foundation/EventBus";
import { quickChatText } from "../../foundation/text/quickChatText";
import { translate } from "../../foundation/text/translate";
import { MatchElement } from "../../hud/panel/MatchElement";
import type { OModal } from "../../kit/modal/OModal";
import { CloseMenusEvent } from "../../session/events/inputEvents";
import { SendQuickChatIntentEvent } from "../../session/events/intentEvents";
import { isTouchLayout } from "../../session/UiState";
import type { PlayerView } from "../../session/view/PlayerView";
import "../../kit/modal/OModal";

/**
 * `Object.keys` is typed as plain strings, hence the cast. The order of the keys is the order of
 * the buttons.
 */
const categories = Object.keys(quickChatPhrases) as QuickChatCategory[];

/** Lets the player choose a phrase, and sends it to another player. */
@customElement("chat-modal")
export class ChatModal extends MatchElement {
  readonly categories: readonly QuickChatCategory[] = categories;

  /**
   * Has to be set before anything is sent, although the event itself carries just the recipient.
   */
  private sender: PlayerView | null = null;
  private recipient: PlayerView | null = null;
  /** The players whom a phrase can name. Updated each time the dialog opens. */
  private players: readonly PlayerView[] = [];
  /**
   * Goes together with `phrase`: a phrase belongs to one category, so choosing a category clears
   * the phrase.
   */
  @state() private category: QuickChatCategory | null = null;
  @state() private phrase: QuickChatPhrase | null = null;
  /** Kept for the next message, which is often about the same player. */
  @state() private selectedPlayer: PlayerView | null = null;
  @state() private searchText = "";
  @query("o-modal") private readonly frame!: OModal | null;

  open(sender: PlayerView, recipient: PlayerView): void {
    this.sender = sender;
    this.recipient = recipient;
    // A snapshot: a player who dies while the dialog is open stays in the list until the next
    // `open`. This list must be ready before the kept player is looked up in it.
    this.players = (this.match?.game.players() ?? []).filter(
      (player) => player.isAlive() && player.type() !== PlayerType.Bot,
    );
    // A player who has died since the last message can no longer be selected.
    this.selectedPlayer = this.players.find((player) => player === this.selectedPlayer) ?? null;
    // The parties and the list are not reactive. If the dialog is opened again with the same
    // choices, Lit sees no change and would go on showing the old list.
    this.requestUpdate();
    this.frame?.open();
  }

  openWithSelection(
    category: QuickChatCategory,
    phraseKey: string,
    sender: PlayerView,
    recipient: PlayerView,
  ): void {
    // Both choices are set before `open`, which doesn't touch them, so the dialog appears with
    // them made.
    this.category = category;
    // An unknown key gives null: the category is then open with no phrase chosen, and sending
    // stays disabled.
    this.phrase = quickChatPhrases[category].find(({ key }) => key === phraseKey) ?? null;
    this.open(sender, recipient);
  }

  /**
   * An arrow function, because it is also handed to the event bus as a listener and must keep its
   * `this`.
   */
  readonly close = (): void => {
    this.category = null;
    this.phrase = null;
    this.frame?.close();
  };

  protected override resetForMatch(): void {
    // Also clears the category and the phrase. The views below belong to the previous match and
    // must not be carried into the next one.
    this.close();
    this.sender = null;
    this.recipient = null;
    this.players = [];
    this.selectedPlayer = null;
    this.searchText = "";
  }

  destroy(): void {
    this.close();
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    eventBus.on(CloseMenusEvent, this.close, signal);
  }

  /**
   * Decides whether the button is enabled. A phrase with `requiresPlayer` and no selected player
   * gives false; the same phrase with a player, or one that needs none, gives true.
   */
  private get canSend(): boolean {
    return this.phrase !== null && (!this.phrase.requiresPlayer || this.selectedPlayer !== null);
  }

  private readonly sendChatMessage = (): void => {
    const { sender, recipient, category, phrase, selectedPlayer } = this;
    // Narrows the four nullable fields. If one is missing, nothing is sent, but the dialog still
    // closes.
    if (sender && recipient && category && phrase) {
      // The phrase travels as its category and key joined by a dot, not as translated text. The
      // player's ID is undefined if nobody is selected.
      this.match?.eventBus.emit(
        new SendQuickChatIntentEvent(recipient, `${category}.${phrase.key}`, selectedPlayer?.id()),
      );
    }
    this.close();
  };

  private chooseCategory(category: QuickChatCategory): void {
    this.category = category;
    // Otherwise the phrase of the old category would be combined with the new category's name in
    // the preview and in the message.
    this.phrase = null;
  }

  override render(): TemplateResult {
    const { category, phrase, selectedPlayer } = this;
    // The players are listed if the phrase needs one, and also while one is still selected from an
    // earlier message.
    return html`
      <o-modal .title=${translate("chat.title")} maxWidth="56rem">
        <div class="chat-composer">
          <section aria-label=${translate("chat.category")} class="categories">
            <h3>${translate("chat.category")}</h3>
            ${categories.map((id) =>
              renderChoice(translate(`chat.cat.${id}`), id === category, () =>
                this.chooseCategory(id),
              ),
            )}
          </section>
          ${category ? this.renderPhrases(category) : nothing}
          ${phrase?.requiresPlayer || selectedPlayer ? this.renderPlayers() : nothing}
          <footer>
            <p dir="auto">${this.preview}</p>
            <button
              type="button"
              class="o-button"
              ?disabled=${!this.canSend}
              @click=${this.sendChatMessage}
            >
              ${translate("chat.send")}
            </button>
          </footer>
        </div>
      </o-modal>
    `;
  }

  /**
   * Until a player is chosen, the text shows its "[P1]" placeholder unchanged. `replace` with a
   * string fills in the first occurrence.
   */
  private get preview(): string {
    const { category, phrase, selectedPlayer } = this;
    if (!category || !phrase) return translate("chat.build");
    const text = quickChatText(category, phrase.key);
    // A function, because "$" in a name would have a special meaning in a replacement text.
    return selectedPlayer ? text.replace("[P1]", () => selectedPlayer.name()) : text;
  }

  private renderPhrases(category: QuickChatCategory): TemplateResult {
    // The chosen phrase is found by identity. This also works after `openWithSelection`, which
    // takes its object from the same table.
    return html`
      <section aria-label=${translate("chat.phrase")}>
        <h3>${translate("chat.phrase")}</h3>
        ${quickChatPhrases[category].map((phrase) =>
          renderChoice(quickChatText(category, phrase.key), phrase === this.phrase, () => {
            this.phrase = phrase;
          }),
        )}
      </section>
    `;
  }

  /** Players who match the search come first. The others are still listed. */
  private renderPlayers(): TemplateResult {
    // An empty search is contained in each name, so nobody counts as a mismatch and the list is
    // simply alphabetical.
    const wanted = this.searchText.toLowerCase();
    // 0 for a match and 1 for a mismatch, so that subtracting two results sorts matches first.
    // Searching for "an" gives Dana 0 and Bob 1, which puts Dana before Bob despite the alphabet.
    const isMismatch = (player: PlayerView) =>
      Number(!player.name().toLowerCase().includes(wanted));
    // Sorted as a copy, because `sort` would reorder the shared list in place. Names decide
    // between players of equal rank.
    const players = [...this.players].sort(
      (a, b) => isMismatch(a) - isMismatch(b) || a.name().localeCompare(b.name()),
    );
    // `takeFocus` is passed as the same function each time, so Lit calls it when the field appears
    // and not on each redraw, which would pull the focus back while the player uses other buttons.
    // A click on a name counts only once a phrase is chosen.
    return html`
      <section aria-label=${translate("chat.player")}>
        <h3>${translate("chat.player")}</h3>
        <input
          type="search"
          dir="auto"
          class="setting-field"
          placeholder=${translate("chat.search")}
          ?autofocus=${!isTouchLayout()}
          ${ref(takeFocus)}
          .value=${this.searchText}
          @input=${({ target }: Event) => {
            this.searchText = (target as HTMLInputElement).value;
          }}
        />
        ${players.map((player) =>
          renderChoice(
            player.name(),
            player === this.selectedPlayer,
            () => {
              if (this.phrase) this.selectedPlayer = player;
            },
            player.territoryColor().toRgbString(),
          ),
        )}
      </section>
    `;
  }
}

/** Not for touch screens, where the keyboard would cover the names. */
function takeFocus(field?: Element): void {
  // Lit also calls this with undefined when the field is removed. On touch layouts the `autofocus`
  // attribute is absent, which ends it here, too.
  if (!(field instanceof HTMLElement) || !field.autofocus) return;
  // The field is not on the page yet.
  queueMicrotask(() => field.focus());
}

/**
 * Draws one toggle button for a category, phrase or player. The chosen state is given both as a
 * class and as `aria-pressed`, and without a color the style attribute is left out.
 */
function renderChoice(
  text: string,
  isChosen: boolean,
  choose: () => void,
  color?: string,
): TemplateResult {
  return html`
    <button
      type="button"
      class="hud-button ${isChosen ? "chosen" : ""}"
      style=${color ? `border: 2px solid ${color}` : nothing}
      aria-pressed=${isChosen}
      @click=${choose}
    >
      <span dir="auto">${text}</span>
    </button>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "chat-modal": ChatModal;
  }
}
