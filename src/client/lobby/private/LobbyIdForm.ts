/*
 * Renders a form for a lobby id and hands each valid entry to the callback from the constructor.
 * Typed and pasted text goes through `setLobbyId`, which reduces a link to its id in the field
 * itself. Submitting reads the field again and normalises it, so the input element is the only
 * place where the text is kept.
 */
import { html } from "lit";
import { createRef, ref } from "lit/directives/ref.js";
import { showMessage } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { icon } from "../../kit/icons";
import { isTouchLayout } from "../../session/UiState";
import { extractLobbyIdFromUrl, normalizeLobbyId } from "./lobbyIds";
import "../../kit/widgets/OButton";

/** Asks for the id or link of a lobby. */
export class LobbyIdForm {
  /**
   * Empty until the form is rendered. Before that, `focus` and `setLobbyId` have no effect, so
   * callers wait for the page's update first.
   */
  private readonly input = createRef<HTMLInputElement>();

  constructor(private readonly onLobbyId: (lobbyId: string) => void) {}

  /** Does nothing on touch screens, where the keyboard would cover the page. */
  focus(): void {
    if (!isTouchLayout()) this.input.value?.focus();
  }

  /** Replaces a link by the lobby id in it. */
  setLobbyId(text: string): void {
    const id = extractLobbyIdFromUrl(text.trim());
    const input = this.input.value;
    // Writing the same text again would move the caret.
    if (input && input.value !== id) input.value = id;
  }

  /**
   * Reading the clipboard fails if the browser or the player denies it. The field then keeps its
   * text.
   */
  private readonly paste = async (): Promise<void> => {
    try {
      this.setLobbyId(await navigator.clipboard.readText());
    } catch (error) {
      console.error("Failed to read clipboard contents: ", error);
    }
  };

  private readonly submit = (event: Event): void => {
    // Without this, the browser would send the form itself and reload the page.
    event.preventDefault();
    // An empty or unusable entry gives no id, so the player gets a message and the callback does
    // not run.
    const id = normalizeLobbyId(this.input.value?.value ?? "");
    if (id) this.onLobbyId(id);
    else showMessage(translate("private_lobby.not_found"), "red", 3000);
  };

  render() {
    const idLabel = translate("private_lobby.enter_id");
    const pasteLabel = translate("common.paste");
    return html`
      <form class="mx-auto flex w-full max-w-xl flex-col gap-4 p-4 lg:p-6" @submit=${this.submit}>
        <div class="flex gap-2">
          <input
            id="lobbyIdInput"
            type="text"
            class="setting-field min-w-0 flex-1"
            dir="ltr"
            autocomplete="off"
            autocapitalize="off"
            spellcheck="false"
            placeholder=${idLabel}
            aria-label=${idLabel}
            ${ref(this.input)}
            @keyup=${() => this.setLobbyId(this.input.value?.value ?? "")}
          />
          <button
            type="button"
            class="icon-button size-11"
            title=${pasteLabel}
            aria-label=${pasteLabel}
            @click=${this.paste}
          >
            ${icon("copy", "size-5")}
          </button>
        </div>
        <o-button block submit .translationKey=${"private_lobby.join_lobby"}></o-button>
      </form>
    `;
  }
}
