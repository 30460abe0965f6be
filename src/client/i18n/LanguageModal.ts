/*
 * Shows the languages it is given as a grid of buttons and reports the one that the player picks.
 * It neither loads texts nor stores the choice. `LangSelector` sets the list and the current
 * language before it opens the page, and hears of the choice through an event on the window.
 */
import { html, nothing } from "lit";
import { customElement, property } from "lit/decorators.js";
import { translate } from "../foundation/text/translate";
import { icon } from "../kit/icons";
import { BaseModal } from "../kit/modal/BaseModal";
import { debugLanguage, type LanguageInfo } from "./languages";

/** The page on which a player chooses a language. */
@customElement("language-modal")
export class LanguageModal extends BaseModal {
  /**
   * Set only as a property, since an array doesn't fit in an attribute. Assign a new array to
   * change it: Lit doesn't notice changes inside the old one.
   */
  @property({ attribute: false }) languageList: readonly LanguageInfo[] = [];
  @property() currentLang = "en";

  private selectLanguage(code: string): void {
    // `LangSelector` listens on the window, so the event must bubble and must be able to cross
    // shadow roots.
    this.dispatchEvent(
      new CustomEvent("language-selected", {
        detail: { lang: code },
        bubbles: true,
        composed: true,
      }),
    );
    this.close();
  }

  override render() {
    const content = html`
      <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
        <div class="grid grid-cols-2 gap-2 sm:grid-cols-3 sm:gap-3">
          ${this.languageList.map((language) => this.renderLanguage(language))}
        </div>
      </div>
    `;
    return this.renderPage({ title: translate("select_lang.title") }, content);
  }

  private renderLanguage({ code, native, en, svg }: LanguageInfo) {
    const isCurrent = code === this.currentLang;
    // The debug look comes first, so the debug language never gets the "chosen" look. If it is
    // current, only the check mark and `aria-current` show that.
    const look = code === debugLanguage.code ? "debug" : isCurrent ? "chosen" : "";
    return html`
      <button
        type="button"
        class="choice-card ${look}"
        aria-current=${isCurrent}
        @click=${() => this.selectLanguage(code)}
      >
        <img class="h-5 w-7.5 shrink-0 rounded-sm object-cover sm:h-6 sm:w-9" src="/flags/${svg}.svg" alt=${code} />
        <span class="min-w-0 flex-1 text-start break-words uppercase">
          <span class="block text-[13px] font-bold text-white sm:text-base">
            <bdi lang=${code}>${native}</bdi>
          </span>
          <span class="block text-[11px] text-white/60 sm:text-xs" lang="en">${en}</span>
        </span>
        ${isCurrent ? icon("check", "absolute end-2 top-2 size-4 text-accent-bright") : nothing}
      </button>
    `;
  }
}

/**
 * Gives `document.querySelector("language-modal")` the type of this class, so `LangSelector` can
 * set its properties without a cast.
 */
declare global {
  interface HTMLElementTagNameMap {
    "language-modal": LanguageModal;
  }
}
