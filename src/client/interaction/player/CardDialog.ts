import { html, LitElement, type TemplateResult } from "lit";
import { property, query } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";

/** A PlayerView changes its content, so every assignment has to render the dialog again. */
const alwaysChanged = { attribute: false, hasChanged: () => true };

/**
 * A dialog for a decision about a player. It covers the player's card, which creates a new dialog
 * for each decision and removes it on "close".
 */
export abstract class CardDialog extends LitElement {
  @property({ attribute: false }) match!: MatchContext;
  @property(alwaysChanged) target!: PlayerView;
  @query("[role=dialog]") private readonly dialog!: HTMLElement | null;

  override createRenderRoot(): this {
    return this;
  }

  /** Focuses the dialog, so that it receives Escape and Enter at once. */
  protected override firstUpdated(): void {
    this.dialog?.focus({ preventScroll: true });
  }

  protected get myPlayer(): PlayerView | null {
    return this.match.game.myPlayer();
  }

  protected readonly closeModal = (): void => {
    this.dispatchEvent(new CustomEvent("close"));
  };

  /** Called when the player presses Enter, except on a button: there, Enter presses the button. */
  protected submit(): void {}

  private readonly handleKeyDown = (event: KeyboardEvent): void => {
    const isEnter = event.key === "Enter" && !(event.target instanceof HTMLButtonElement);
    if (event.key !== "Escape" && !isEnter) return;
    event.preventDefault();
    // The map has its own shortcuts for these keys: it would close the card or build something.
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
