/*
 * Gets the player's consent to voice chat, from storage if it is there and otherwise through a
 * dialog. `requestConsent` keeps a resolver in `answer`, and each way out of the dialog goes
 * through `finish`, which stores a yes, closes the dialog and resolves the promise. The element
 * stays on the page while closed and then renders nothing.
 */
import { css, html, LitElement, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";
import { hasStoredConsent, storeConsent } from "./voiceConsent";

/** Asks whether the player wants to use voice chat, until the player has agreed once. */
@customElement("voice-consent-modal")
export class VoiceConsentModal extends LitElement {
  @state() private open = false;
  private answer: ((isGiven: boolean) => void) | null = null;

  override connectedCallback(): void {
    super.connectedCallback();
    // Set here and not in a constructor, because a custom element must not gain attributes while
    // `document.createElement` constructs it.
    this.classList.add("rtl-lang");
  }

  /** Only the latest request gets the player's answer. */
  async requestConsent(): Promise<boolean> {
    if (hasStoredConsent()) return true;
    this.open = true;
    return new Promise((resolve) => {
      this.answer = resolve;
    });
  }

  /**
   * Only a yes is stored. After a refusal, the next `requestConsent` opens the dialog again. The
   * yes is stored before the promise resolves, so a waiting caller already finds it in storage.
   */
  private finish(isGiven: boolean): void {
    if (isGiven) storeConsent();
    this.open = false;
    this.answer?.(isGiven);
    this.answer = null;
  }

  private readonly handlePress = (event: Event): void => {
    // Clicks inside the dialog bubble up to this handler as well. Only for a click on the backdrop
    // itself are both targets the same, and that counts as a refusal.
    if (event.target === event.currentTarget) this.finish(false);
  };

  protected override updated(): void {
    // Moves the keyboard focus into the dialog once it exists. After closing, the query finds
    // nothing.
    this.renderRoot.querySelector<HTMLElement>("[role=dialog]")?.focus({ preventScroll: true });
  }

  override render(): TemplateResult | typeof nothing {
    if (!this.open) return nothing;
    return html`
      <div class="backdrop" @click=${this.handlePress}>
        <div role="dialog" aria-modal="true" aria-labelledby="title" tabindex="-1">
          <h2 id="title">${translate("voice_ptt.consent_title")}</h2>
          <p>${translate("voice_ptt.consent_body")}</p>
          <footer>
            <button type="button" @click=${() => this.finish(false)}>
              ${translate("voice_ptt.consent_decline")}
            </button>
            <button type="button" class="main" @click=${() => this.finish(true)}>
              ${translate("voice_ptt.consent_accept")}
            </button>
          </footer>
        </div>
      </div>
    `;
  }

  /**
   * The host covers the whole page even while the dialog is closed, so it must let pointer events
   * through. Only the backdrop, which exists while the dialog is open, takes them back.
   */
  static override styles = css`
    :host {
      position: fixed;
      inset: 0;
      z-index: 900;
      pointer-events: none;
    }

    .backdrop {
      display: flex;
      align-items: center;
      justify-content: center;
      height: 100%;
      pointer-events: auto;
      background: rgb(0 0 0 / 0.55);
    }

    [role="dialog"] {
      box-sizing: border-box;
      width: 22rem;
      max-width: calc(100vw - 2rem);
      padding: 1.25rem;
      color: var(--color-ink);
      background: var(--color-card);
      border: 1px solid rgb(255 255 255 / 0.12);
      border-radius: 1rem;
      outline: none;
      box-shadow: var(--shadow-panel);
    }

    h2 {
      margin: 0;
      font-size: 1.25rem;
      color: white;
    }

    p {
      margin: 0.5rem 0 1.25rem;
      line-height: 1.6;
    }

    footer {
      display: flex;
      flex-wrap: wrap;
      gap: 0.5rem;
      justify-content: flex-end;
    }

    button {
      min-height: 2.75rem;
      padding: 0 1rem;
      font: inherit;
      font-weight: 700;
      color: white;
      cursor: pointer;
      background: rgb(255 255 255 / 0.12);
      border: 0;
      border-radius: 0.75rem;
    }

    .main {
      background: var(--color-accent);
    }

    button:focus-visible {
      outline: 2px solid var(--color-accent-bright);
      outline-offset: 2px;
    }
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "voice-consent-modal": VoiceConsentModal;
  }
}
