/*
 * Shows a grid of emojis and passes the clicked one to a callback. Other code can supply that
 * callback through `showTable`; the menu event instead goes through `openAt`, which finds the
 * recipient from the map position and sends the emoji itself. Visibility is a single flag, which
 * the close button, the backdrop and the menu-closing event all clear.
 */
import { html, nothing, type PropertyValues, type TemplateResult } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import { AllPlayers, emojiTable } from "../../../protocol/vocabulary";
import type { EventBus } from "../../foundation/EventBus";
import { translate } from "../../foundation/text/translate";
import { MatchElement } from "../../hud/panel/MatchElement";
import { CloseMenusEvent, OpenEmojiMenuEvent } from "../../session/events/inputEvents";
import { SendEmojiIntentEvent } from "../../session/events/intentEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";

/** A table of all emojis. The caller of `showTable` decides what happens with the chosen one. */
@customElement("emoji-table")
export class EmojiTable extends MatchElement {
  @state() isVisible = false;
  /**
   * Does nothing until the first `showTable`. Hiding the table keeps the last callback, and the
   * next call replaces it.
   */
  private onEmojiClicked: (emoji: string) => void = () => {};
  @query(".hud-panel") private readonly panel!: HTMLElement | null;

  /**
   * A click on an emoji doesn't hide the table by itself, so the callback has to call `hideTable`
   * if it should close. Calling this while the table is open just swaps the callback.
   */
  showTable(onEmojiClicked: (emoji: string) => void): void {
    this.onEmojiClicked = onEmojiClicked;
    this.isVisible = true;
  }

  readonly hideTable = (): void => {
    this.isVisible = false;
  };

  protected override resetForMatch(): void {
    this.hideTable();
  }

  destroy(): void {
    this.hideTable();
  }

  protected override listen(eventBus: EventBus, signal: AbortSignal): void {
    eventBus.on(OpenEmojiMenuEvent, ({ x, y }) => this.openAt(x, y), signal);
    eventBus.on(CloseMenusEvent, this.hideTable, signal);
  }

  /** The emoji goes to the owner of the land, or from the player's own land to all players. */
  private openAt(x: number, y: number): void {
    // Someone without a player in the match, such as a spectator, can't send emojis, so no table
    // opens.
    if (!this.match?.game.myPlayer()) return;
    const { game, transformHandler, eventBus } = this.match;
    const cell = transformHandler.screenToWorldCoordinates(x, y);
    // The pointer can be outside the map. This must be ruled out before the coordinates become a
    // tile reference.
    if (!game.isValidCoord(cell.x, cell.y)) return;
    const owner = game.playerOrNull(game.ownerID(game.ref(cell.x, cell.y)));
    // Land or water without an owner has no recipient.
    if (!owner) return;
    // Settled when the table opens: if the land is conquered before the click, the emoji still
    // goes to the player who owned it then.
    const recipient = owner.isMe() ? AllPlayers : owner;
    this.showTable((emoji) => {
      sendEmoji({ eventBus }, recipient, emoji);
      this.hideTable();
    });
  }

  /** Without the focus in the table, Tab would move to elements behind it. */
  protected override updated(changed: PropertyValues<this>): void {
    // Hiding changes the flag, too, but then the panel is no longer rendered and the query gives
    // null. The panel can take the focus because of its `tabindex`.
    if (changed.has("isVisible")) this.panel?.focus({ preventScroll: true });
  }

  override render(): TemplateResult | typeof nothing {
    if (!this.isVisible) return nothing;
    // A click on the backdrop hides the table. Clicks inside the panel are stopped there, or they
    // would bubble up to the backdrop and close it.
    return html`
      <div
        dir="ltr"
        class="fixed inset-0 z-[10002] flex items-start justify-center bg-black/15 p-3 pt-[max(4rem,12vh)] sm:items-center sm:pt-3"
        @click=${this.hideTable}
        @wheel=${stop}
        @contextmenu=${(event: Event) => event.preventDefault()}
      >
        <div class="hud-panel relative outline-none" tabindex="-1" @click=${stop}>
          <button
            type="button"
            class="icon-button absolute right-0 -top-12 bg-raised"
            aria-label=${translate("common.close")}
            @click=${this.hideTable}
          >
            ✕
          </button>
          <div
            role="group"
            aria-label=${translate("player_panel.emotes")}
            class="grid max-h-[calc(100dvh-8rem)] grid-cols-5 gap-1 overflow-x-hidden overflow-y-auto overscroll-contain p-2"
          >
            ${emojiTable.map(
              (emoji) => html`
                <button
                  type="button"
                  class="hud-button size-12 font-emoji text-3xl leading-none"
                  @click=${() => this.onEmojiClicked(emoji)}
                >
                  ${emoji}
                </button>
              `,
            )}
          </div>
        </div>
      </div>
    `;
  }
}

/** `emoji` must be in `emojiTable`, because only its index is sent. */
export function sendEmoji(
  { eventBus }: Pick<MatchContext, "eventBus">,
  recipient: PlayerView | typeof AllPlayers,
  emoji: string,
): void {
  // The third emoji of the table is sent as 2. One that isn't in the table would give -1.
  eventBus.emit(new SendEmojiIntentEvent(recipient, emojiTable.indexOf(emoji)));
}

function stop(event: Event): void {
  event.stopPropagation();
}

declare global {
  interface HTMLElementTagNameMap {
    "emoji-table": EmojiTable;
  }
}
