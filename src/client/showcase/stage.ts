/*
 * Puts the showcase page together and keeps it in the chosen language. `showStage` loads the
 * language first, then renders `page` into the body, and repeats both whenever another language is
 * selected. `showPage` switches between the samples and the language picker.
 */
import { html, render } from "lit";
import type { LangSelector } from "../i18n/LangSelector";
import "../i18n/LangSelector";
import "../i18n/LanguageModal";
import { look } from "./samples/look";
import { marks } from "./samples/marks";
import { modalFrames, modals } from "./samples/modals";
import { settings } from "./samples/settings";
import { widgets } from "./samples/widgets";

/** Shows samples of all UI elements on a page like those of the game. */
export async function showStage(language: string): Promise<void> {
  // Set before the first render, so that elements of the page find this navigation as soon as they
  // exist.
  window.showPage = showPage;
  const selector = document.createElement("lang-selector");
  selector.id = "canonical-lang-selector";
  document.body.append(selector);
  // The samples read their texts while the template is built, so the language must be there before
  // `page` runs.
  await selector.changeLanguage(language);
  render(page(selector), document.body);
  selector.applyTranslation();
  // Rendering into the same container updates the existing elements and adds no second page.
  addEventListener("language-selected", async ({ detail }) => {
    if (detail.lang) await selector.changeLanguage(detail.lang);
    render(page(selector), document.body);
    selector.applyTranslation();
  });
}

function page(selector: LangSelector) {
  return html`
    <img class="fixed inset-0 size-full object-cover" src="/images/Background.webp" alt="" />
    <div id="locale-rtl-root" class="relative h-full">
      <main class="h-full">
        <div id="page-play" class="h-full overflow-y-auto">
          <div class="mx-auto max-w-6xl space-y-6 p-4 lg:p-10">
            ${[look(), widgets(), settings(), modals(selector), marks()]}
          </div>
        </div>
        <language-modal id="page-language" class="page-content hidden lg:p-6" inline></language-modal>
      </main>
    </div>
    ${modalFrames()}
  `;
}

/**
 * Needs the rendered page, since both elements must exist. `page-language` hides the samples and
 * opens the picker. An id other than the two known ones hides both.
 */
function showPage(id: string): void {
  document.getElementById("page-play")!.classList.toggle("hidden", id !== "page-play");
  const picker = document.querySelector("language-modal")!;
  const isShown = id === picker.id;
  picker.classList.toggle("hidden", !isShown);
  picker.classList.toggle("block", isShown);
  if (isShown) picker.open();
}
