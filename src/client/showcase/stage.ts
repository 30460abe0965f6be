import { html, render } from "lit";
import type { LangSelector } from "../i18n/LangSelector";
import "../i18n/LangSelector";
import "../i18n/LanguageModal";
import { look } from "./samples/look";
import { marks } from "./samples/marks";
import { modalFrames, modals } from "./samples/modals";
import { settings } from "./samples/settings";
import { widgets } from "./samples/widgets";

/** One page of the game, with the building blocks in place of a game. */
export async function showStage(language: string): Promise<void> {
  window.showPage = showPage;
  const store = document.createElement("lang-selector");
  store.id = "canonical-lang-selector";
  document.body.append(store);
  await store.changeLanguage(language);
  render(page(store), document.body);
  store.applyTranslation();
  addEventListener("language-selected", async ({ detail }) => {
    if (detail.lang) await store.changeLanguage(detail.lang);
    render(page(store), document.body);
    store.applyTranslation();
  });
}

function page(store: LangSelector) {
  return html`
    <img class="fixed inset-0 size-full object-cover" src="/images/Background.webp" alt="" />
    <div id="locale-rtl-root" class="relative h-full">
      <main class="h-full">
        <div id="page-play" class="h-full overflow-y-auto">
          <div class="mx-auto max-w-6xl space-y-6 p-4 lg:p-10">
            ${[look(), widgets(), settings(), modals(store), marks()]}
          </div>
        </div>
        <language-modal id="page-language" class="page-content hidden lg:p-6" inline></language-modal>
      </main>
    </div>
    ${modalFrames()}
  `;
}

function showPage(id: string): void {
  document.getElementById("page-play")!.classList.toggle("hidden", id !== "page-play");
  const picker = document.querySelector("language-modal")!;
  const isShown = id === picker.id;
  picker.classList.toggle("hidden", !isShown);
  picker.classList.toggle("block", isShown);
  if (isShown) picker.open();
}
