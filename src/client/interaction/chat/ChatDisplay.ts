/*
 * Takes new match records on each tick, keeps the chat events addressed to this player or to
 * nobody in particular, and appends their translated text to a bounded list that `render` draws.
 * The reader comes from `resetForMatch`, so a tick before that adds nothing.
 */
import { html, nothing, type TemplateResult } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { unsafeHTML } from "lit/directives/unsafe-html.js";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { MessageType } from "../../../protocol/vocabulary";
import { sanitizeEmojiHtml } from "../../foundation/text/sanitizeEmojiHtml";
import { translate, translateOrKeep } from "../../foundation/text/translate";
import { MatchElement } from "../../hud/panel/MatchElement";
import type { News } from "../../session/view/RecordLog";

/**
 * Older lines are dropped: with 98 lines kept and 5 new ones, the first 3 of the 103 go.
 */
const MAX_LINES = 100;

/**
 * Lists the chat messages of the match. Hidden unless `active` is set, because the events
 * display shows these messages, too.
 */
@customElement("chat-display")
export class ChatDisplay extends MatchElement {
  @property({ type: Boolean }) active = false;
  @state() private chatEvents: readonly string[] = [];
  @state() private isHidden = false;
  private readNews: (() => News) | null = null;

  protected override resetForMatch(): void {
    this.chatEvents = [];
    // Without a match this is null, and `tick` then works on an empty list.
    this.readNews = this.match?.game.records.createReader() ?? null;
  }

  tick(): void {
    // Undefined while the player doesn't exist, so a message with another player's small ID still
    // doesn't match.
    const mine = this.match?.game.myPlayer()?.smallID();
    const messages = (this.readNews?.().ticks ?? [])
      .flatMap(({ updates }) => updates[GameUpdateType.DisplayEvent])
      .filter(({ messageType }) => messageType === MessageType.CHAT)
      .filter(({ playerID }) => playerID === null || playerID === mine)
      .map(({ message, params }) => translateOrKeep(message, params));
    // Lit redraws on a new array, so a tick without chat leaves the old one in place.
    if (messages.length > 0) {
      this.chatEvents = [...this.chatEvents, ...messages].slice(-MAX_LINES);
    }
  }

  readonly toggleHidden = (): void => {
    this.isHidden = !this.isHidden;
  };

  override render(): TemplateResult | typeof nothing {
    if (!this.active) return nothing;
    // `flex-col-reverse` puts the first child at the bottom, so the button appears above the
    // lines. `unsafeHTML` inserts markup as it is, so each line must pass `sanitizeEmojiHtml`
    // first.
    return html`
      <div dir="ltr" class="hud-panel flex max-h-[30vh] flex-col-reverse overflow-y-auto text-sm">
        ${
          this.isHidden
            ? nothing
            : html`<ul class="px-3 py-1.5">
              ${this.chatEvents.map((line) => html`<li dir="auto">${unsafeHTML(sanitizeEmojiHtml(line))}</li>`)}
            </ul>`
        }
        <button type="button" class="hud-button sticky top-0 px-3" @click=${this.toggleHidden}>
          ${translate(this.isHidden ? "player_panel.chat" : "leaderboard.hide")}
        </button>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "chat-display": ChatDisplay;
  }
}
