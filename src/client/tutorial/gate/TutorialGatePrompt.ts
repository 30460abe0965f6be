/*
 * Asks the player to start or skip the tutorial, in a modal dialog appended to the page body.
 * `showTutorialPrompt` keeps the resolver of its promise in a module variable and sends a window
 * event, on which the element opens itself. The buttons lead to `finish`, which hides the dialog
 * and resolves that promise. The answer "start" is given only after the map has been prefetched,
 * so a failed download leaves the dialog open with a button to retry.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, query, state } from "lit/decorators.js";
import { findElement } from "../../foundation/page/findElement";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { translate } from "../../foundation/text/translate";
import { onWindow } from "../../kit/pageListeners";
import { prefetchTutorialMap } from "../runTutorialMatch";

type Answer = "start" | "skip";

/**
 * Null while nobody waits for an answer. There is one slot, so calls of `showTutorialPrompt` must
 * not overlap: a second call would replace the resolver, and the first promise would never settle.
 * The gate prevents this with its `isRunning` flag.
 */
let answerPrompt: ((answer: Answer) => void) | null = null;

/** Otherwise, Escape would close the lobby behind the prompt. */
const keepFromPage = (event: KeyboardEvent) => event.stopPropagation();

/** Offers the tutorial, and waits for the player's answer without a time limit. */
export function showTutorialPrompt(): Promise<Answer> {
  // The element must be in the page before the event is sent, since its own listener opens the
  // dialog.
  ensureTutorialGatePromptElement();
  const answer = new Promise<Answer>((resolve) => {
    answerPrompt = resolve;
  });
  // A promise runs its executor at once, so `answerPrompt` is already set when the dialog opens.
  dispatchWindowEvent("tutorial-prompt-open");
  return answer;
}

export function ensureTutorialGatePromptElement(): void {
  if (findElement("tutorial-gate-prompt")) return;
  document.body.append(document.createElement("tutorial-gate-prompt"));
}

/** A dialog that only the buttons Start and Skip can close. */
@customElement("tutorial-gate-prompt")
export class TutorialGatePrompt extends LitElement {
  @state() private open = false;
  @state() private mapFailed = false;
  @state() private loading = false;
  @query("dialog") private readonly dialog!: HTMLDialogElement | null;

  override createRenderRoot(): this {
    // Without a shadow root, the style sheets of the page apply to the classes in the template.
    return this;
  }

  @onWindow("tutorial-prompt-open")
  show(): void {
    // The same element serves every prompt, so an error left from an earlier one is cleared here.
    this.open = true;
    this.mapFailed = false;
    this.loading = false;
  }

  protected override updated(): void {
    this.keepOpen();
  }

  /** Opens the dialog again, since browsers close every dialog after repeated presses of Escape. */
  private readonly keepOpen = (): void => {
    // After an answer, `render` returns nothing and the query gives null, so the close event
    // cannot bring back a finished prompt.
    if (this.dialog && !this.dialog.open) this.dialog.showModal();
  };

  private readonly onStart = async (): Promise<void> => {
    // Disables both buttons, so that the player can neither skip nor start twice while the map
    // loads.
    this.loading = true;
    this.mapFailed = false;
    if (await prefetchTutorialMap()) {
      this.finish("start");
    } else {
      this.loading = false;
      this.mapFailed = true;
    }
  };

  finish(answer: Answer): void {
    this.open = false;
    this.loading = false;
    // The slot is emptied after the first answer, so a further call resolves nothing.
    answerPrompt?.(answer);
    answerPrompt = null;
  }

  override render() {
    if (!this.open) return nothing;
    return html`
      <dialog
        class="rtl-lang m-auto w-[min(28rem,100vw-2rem)] rounded-2xl border border-white/15 bg-card
          p-6 text-ink shadow-panel outline-none backdrop:bg-black/70"
        aria-labelledby="tutorial-gate-title"
        @cancel=${(event: Event) => event.preventDefault()}
        @keydown=${keepFromPage}
        @close=${this.keepOpen}
      >
        <h2 id="tutorial-gate-title" class="text-xl font-bold text-white">
          ${translate("tutorial.gate_title")}
        </h2>
        <p class="mt-3 leading-relaxed" aria-live="polite">
          ${translate(this.mapFailed ? "tutorial.map_failed" : "tutorial.gate_body")}
        </p>
        <div class="mt-6 flex flex-col gap-3 sm:flex-row-reverse">
          <button
            type="button"
            class="o-button flex-1"
            aria-busy=${this.loading}
            ?disabled=${this.loading}
            @click=${this.onStart}
          >
            ${translate(this.mapFailed ? "tutorial.retry" : "tutorial.start")}
          </button>
          <button
            type="button"
            class="o-button secondary"
            ?disabled=${this.loading}
            @click=${() => this.finish("skip")}
          >
            ${translate("tutorial.skip")}
          </button>
        </div>
      </dialog>
    `;
  }
}

declare global {
  interface WindowEventMap {
    "tutorial-prompt-open": Event;
  }
  interface HTMLElementTagNameMap {
    "tutorial-gate-prompt": TutorialGatePrompt;
  }
}
