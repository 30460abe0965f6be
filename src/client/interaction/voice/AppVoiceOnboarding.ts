/*
 * Shows a dialog and hands the player's choice back as a promise. `prompt` opens the dialog and
 * keeps the promise's resolver in `answer`; either button then closes the dialog and calls that
 * resolver. Nothing is stored here, so the caller decides what the answer means and when to ask
 * again.
 */
import { html, LitElement, nothing, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";

/** Explains voice chat to players of the phone app, before the phone asks about the microphone. */
@customElement("app-voice-onboarding")
export class AppVoiceOnboarding extends LitElement {
  @state() private open = false;
  private answer: ((isAccepted: boolean) => void) | null = null;

  /**
   * Renders into the element itself instead of a shadow root, so that the page's utility classes
   * reach the dialog. The search in `updated` relies on this too.
   */
  override createRenderRoot(): this {
    return this;
  }

  /** Resolves to true if the player continues, and to false if the player skips voice chat. */
  prompt(): Promise<boolean> {
    this.open = true;
    return new Promise((resolve) => {
      this.answer = resolve;
    });
  }

  private readonly onContinue = (): void => this.finish(true);
  private readonly onSkip = (): void => this.finish(false);

  /**
   * The resolver is dropped after use, so an answered prompt can't be answered again.
   */
  private finish(isAccepted: boolean): void {
    this.open = false;
    this.answer?.(isAccepted);
    this.answer = null;
  }

  protected override updated(): void {
    // Runs after each render, also the closing one, where the query finds nothing. The dialog can
    // take focus from code because its `tabindex` is -1.
    this.querySelector<HTMLElement>("[role=dialog]")?.focus({ preventScroll: true });
  }

  override render(): TemplateResult | typeof nothing {
    if (!this.open) return nothing;
    return html`
      <div class="rtl-lang fixed inset-0 z-[950] flex items-center justify-center bg-black/65 p-4">
        <div
          role="dialog"
          aria-modal="true"
          aria-labelledby="voice-onboarding-title"
          tabindex="-1"
          class="w-full max-w-[22rem] rounded-2xl border border-white/10 bg-card p-5 text-ink
            shadow-panel outline-none"
        >
          <h2 id="voice-onboarding-title" class="text-xl font-bold text-white">
            ${translate("voice_ptt.onboarding_title")}
          </h2>
          <p class="mt-2 mb-5 leading-relaxed">${translate("voice_ptt.onboarding_body")}</p>
          <div class="flex flex-wrap justify-end gap-2">
            <button type="button" class="result-button" @click=${this.onSkip}>
              ${translate("voice_ptt.consent_decline")}
            </button>
            <button type="button" class="result-button main" @click=${this.onContinue}>
              ${translate("voice_ptt.onboarding_continue")}
            </button>
          </div>
        </div>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "app-voice-onboarding": AppVoiceOnboarding;
  }
}
