import { html, LitElement, type TemplateResult } from "lit";
import { property, query } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";

/** Somebody changes without becoming somebody else. */
const always = { attribute: false, hasChanged: () => true };

/**
 * Something to decide about a player, on top of the player's card. The card makes one for
 * each decision, and takes it away on "close".
 */
export abstract class CardDialog extends LitElement {
  @property({ attribute: false }) match!: MatchContext;
  @property(always) target!: PlayerView;
  @query("[role=dialog]") private readonly dialog!: HTMLElement | null;

  override createRenderRoot(): this {
    return this;
  }

  /** Its keys work at once. */
  protected override firstUpdated(): void {
    this.dialog?.focus({ preventScroll: true });
  }

  protected get myPlayer(): PlayerView | null {
    return this.match.game.myPlayer();
  }

  protected readonly closeModal = (): void => {
    this.dispatchEvent(new CustomEvent("close"));
  };

  /** Enter anywhere but on a button, which has its own meaning. */
  protected submit(): void {}

  private readonly handleKeyDown = (event: KeyboardEvent): void => {
    const isEnter = event.key === "Enter" && !(event.target instanceof HTMLButtonElement);
    if (event.key !== "Escape" && !isEnter) return;
    event.preventDefault();
    // The map would close the card as well, or build something.
    event.stopPropagation();
    if (isEnter) this.submit();
    else this.closeModal();
  };

  protected renderDialog(title: unknown, content: TemplateResult): TemplateResult {
    return html`
      <div class="card-dialog" @click=${this.closeModal}>
        <div
          role="dialog"
          aria-modal="true"
          aria-labelledby="card-dialog-title"
          tabindex="-1"
          @click=${(event: Event) => event.stopPropagation()}
          @keydown=${this.handleKeyDown}
        >
          <header class="flex items-center gap-2">
            <h3 id="card-dialog-title" class="min-w-0 flex-1 truncate text-lg font-bold text-white" dir="auto">
              ${title}
            </h3>
            ${renderCloseButton(this.closeModal)}
          </header>
          ${content}
        </div>
      </div>
    `;
  }
}

export function renderCloseButton(close: () => void): TemplateResult {
  const label = translate("common.close") || "Close";
  return html`
    <button
      type="button"
      class="hud-button rounded-full"
      title=${label}
      aria-label=${label}
      @click=${close}
    >
      ✕
    </button>
  `;
}
