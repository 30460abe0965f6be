/*
 * Draws the form in which a player types or pastes a lobby ID. It keeps no state and checks
 * nothing: typing, pasting and submitting all go to the callbacks of the page.
 */
import { html, type TemplateResult } from "lit";
import { translate } from "../../foundation/text/translate";
import { icon } from "../../kit/icons";
import "../../kit/widgets/OButton";

interface IdFormParams {
  /**
   * Gets the raw submit event, so preventing the browser's own form submission is left to the
   * page.
   */
  onSubmit(event: Event): void;
  /**
   * Gets the full text of the field after each released key, not just the last character.
   */
  onType(text: string): void;
  onPaste(): void;
}

/** Asks for the lobby that somebody has named to the player. */
export function renderIdForm({ onSubmit, onType, onPaste }: IdFormParams): TemplateResult {
  const idLabel = translate("private_lobby.enter_id");
  const pasteLabel = translate("common.paste");
  // The paste button has the type "button" because it would otherwise submit the form. The fixed
  // direction keeps an ID or link readable in languages written from right to left.
  return html`
    <form class="mx-auto flex w-full max-w-xl flex-col gap-4 p-4 lg:p-6" @submit=${onSubmit}>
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
          @keyup=${({ target }: Event) => onType((target as HTMLInputElement).value)}
        />
        <button
          type="button"
          class="icon-button size-11"
          title=${pasteLabel}
          aria-label=${pasteLabel}
          @click=${onPaste}
        >
          ${icon("copy", "size-5")}
        </button>
      </div>
      <o-button block submit .translationKey=${"private_lobby.join_lobby"}></o-button>
    </form>
  `;
}
