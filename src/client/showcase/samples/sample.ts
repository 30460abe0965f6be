import { html } from "lit";
import { currentLanguage } from "../../foundation/text/translate";

/** For texts of the showcase, which are missing in the translation tables of the game. */
export function localText(english: string, persian: string): string {
  return currentLanguage() === "fa" ? persian : english;
}

export function sample(heading: string, content: unknown) {
  return html`
    <section class="modal-container h-auto! rounded-2xl">
      <h2 class="frontier px-4 py-3 text-lg font-bold tracking-wide text-white lg:px-6">
        ${heading}
      </h2>
      <div class="space-y-4 p-4 lg:p-6">${content}</div>
    </section>
  `;
}
