import { html, LitElement, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { showPage } from "../foundation/showPage";
import { fetchStaticAsset } from "../foundation/staticAssets";
import { localStore } from "../foundation/storage";
import {
  debugTranslation,
  EMPTY_PARAMS,
  type LanguageStore,
  type TextParams,
} from "../foundation/text/translate";
import {
  debugLanguage,
  defaultLanguage,
  getClosestSupportedLang,
  languageMetadata,
  orderLanguages,
} from "./languages";
import { translatePage } from "./translatePage";
import {
  englishTranslations,
  type FlatTranslations,
  flattenTranslations,
  persianTranslations,
} from "./translationTables";

const storageKey = "lang";

/**
 * Holds the texts of the page's language. The hidden one with the id
 * "canonical-lang-selector" lives as long as the page; any other shows a button
 * with the language's flag.
 */
@customElement("lang-selector")
export class LangSelector extends LitElement implements LanguageStore {
  /** A different object for every language, so that others can tell a change by it. */
  @state() translations?: FlatTranslations;
  @state() defaultTranslations?: FlatTranslations;
  @state() currentLang = defaultLanguage;
  @state() private isVisible = true;

  private debugKeyPressed = false;
  private readonly languageCache = new Map<string, FlatTranslations>();
  /** The latest choice, which the loading of an earlier one must not undo. */
  private wantedLang = defaultLanguage;

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    if (this.isCanonical) this.isVisible = false;
    window.addEventListener("keydown", this.handleKey);
    window.addEventListener("keyup", this.handleKey);
    window.addEventListener("language-selected", this.handleLanguageSelected);
    void this.initializeLanguage();
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    window.removeEventListener("keydown", this.handleKey);
    window.removeEventListener("keyup", this.handleKey);
    window.removeEventListener("language-selected", this.handleLanguageSelected);
  }

  private get isCanonical(): boolean {
    return this.id === "canonical-lang-selector";
  }

  private readonly handleKey = ({ type, key }: KeyboardEvent): void => {
    // A browser that fills in a form sends these events without a key.
    if (key?.toLowerCase() === "t") this.debugKeyPressed = type === "keydown";
  };

  private readonly handleLanguageSelected = ({ detail }: CustomEvent<{ lang?: string }>): void => {
    if (detail?.lang) void this.changeLanguage(detail.lang);
  };

  async initializeLanguage(): Promise<void> {
    this.defaultTranslations = flattenTranslations(englishTranslations);
    this.applyTranslation();
    await this.switchTo(getClosestSupportedLang(localStore.get(storageKey)));
    this.applyTranslation();
    window.dispatchEvent(new Event("lang-translations-ready"));
  }

  async changeLanguage(code: string): Promise<void> {
    localStore.set(storageKey, code);
    await this.switchTo(code);
    this.applyTranslation();
  }

  private async switchTo(code: string): Promise<void> {
    this.wantedLang = code;
    const translations = await this.loadLanguage(code);
    if (this.wantedLang !== code) return;
    this.translations = translations;
    this.currentLang = code;
  }

  /** Without its table a language shows English texts, and is asked for again next time. */
  async loadLanguage(code: string): Promise<FlatTranslations> {
    const known = this.languageCache.get(code);
    if (known) return known;
    try {
      const translations = flattenTranslations(await readTable(code));
      this.languageCache.set(code, translations);
      return translations;
    } catch (error) {
      console.error(`Failed to load language ${code}:`, error);
      return new Map();
    }
  }

  applyTranslation(): void {
    translatePage(this.currentLang, (key) => this.translateText(key));
  }

  /** For texts that the page marks by attributes. They name no plurals and no product. */
  translateText(key: string, params: TextParams = EMPTY_PARAMS): string {
    if (this.currentLang === debugLanguage.code) return debugTranslation(key, params);
    const text = this.translations?.get(key) ?? this.defaultTranslations?.get(key);
    if (text === undefined) {
      console.warn(`Translation key not found: ${key}`);
      return key;
    }
    return Object.entries(params).reduce(
      (filled, [name, value]) => filled.replace(`{${name}}`, () => String(value)),
      text,
    );
  }

  /** Whoever holds "t" down meanwhile is also offered the debug language. */
  openLanguagePicker(): void {
    // It takes over what it is given before its code is here.
    const picker = document.querySelector("language-modal");
    if (!picker) return;
    picker.languageList = orderLanguages(
      this.currentLang,
      getClosestSupportedLang(navigator.language),
      this.debugKeyPressed || this.currentLang === debugLanguage.code,
    );
    picker.currentLang = this.currentLang;
    showPage("page-language");
  }

  close(): void {
    if (!this.isCanonical) this.isVisible = false;
  }

  override render() {
    if (!this.isVisible) return nothing;
    const { svg } = languageMetadata.find(({ code }) => code === this.currentLang) ?? debugLanguage;
    return html`
      <button
        id="lang-selector"
        type="button"
        title=${this.translateText("select_lang.change")}
        class="flex size-10 items-center justify-center rounded-lg border-none bg-transparent hover:bg-white/10"
        @click=${this.openLanguagePicker}
      >
        <img
          id="lang-flag"
          class="size-7 object-contain"
          src="/flags/${svg}.svg"
          alt=${this.translateText("select_lang.flag")}
          draggable="false"
        />
      </button>
    `;
  }
}

async function readTable(code: string): Promise<object> {
  if (code === "en") return englishTranslations;
  if (code === "fa") return persianTranslations;
  if (code === debugLanguage.code) return {};
  const reply = await fetchStaticAsset(`/lang/${encodeURIComponent(code)}.json`);
  if (!reply.ok) throw new Error(`Failed to fetch language ${code}: ${reply.status}`);
  return reply.json();
}

declare global {
  interface HTMLElementTagNameMap {
    "lang-selector": LangSelector;
  }
  interface WindowEventMap {
    "language-selected": CustomEvent<{ lang?: string }>;
    "lang-translations-ready": Event;
  }
}
