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
import { onWindow } from "../kit/pageListeners";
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
 * Holds the texts of the page's language. The element with the id "canonical-lang-selector" is
 * always hidden. Other elements show a button with the language's flag.
 */
@customElement("lang-selector")
export class LangSelector extends LitElement implements LanguageStore {
  /** A new object for each language, so that other code can detect a change by comparing it. */
  @state() translations?: FlatTranslations;
  @state() defaultTranslations?: FlatTranslations;
  @state() currentLang = defaultLanguage;
  @state() private isVisible = true;

  private debugKeyPressed = false;
  private readonly languageCache = new Map<string, FlatTranslations>();
  /** The language chosen last. An earlier choice that loads later must not replace it. */
  private wantedLang = defaultLanguage;

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    if (this.isCanonical) this.isVisible = false;
    void this.initializeLanguage();
  }

  private get isCanonical(): boolean {
    return this.id === "canonical-lang-selector";
  }

  @onWindow("keydown", "keyup")
  handleKey({ type, key }: KeyboardEvent): void {
    // Browsers that fill in a form send these events without a key.
    if (key?.toLowerCase() === "t") this.debugKeyPressed = type === "keydown";
  }

  @onWindow("language-selected")
  handleLanguageSelected({ detail }: CustomEvent<{ lang?: string }>): void {
    if (detail?.lang) void this.changeLanguage(detail.lang);
  }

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

  /** Returns no texts if loading fails: the page shows English, and the next call tries again. */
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

  /** For elements marked by `data-i18n`. Unlike `translate`, this supports no plurals. */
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

  /** Also offers the debug language while the player holds the "t" key down. */
  openLanguagePicker(): void {
    // Works before the page's code is loaded, since Lit keeps properties that were set earlier.
    const modal = document.querySelector("language-modal");
    if (!modal) return;
    modal.languageList = orderLanguages(
      this.currentLang,
      getClosestSupportedLang(navigator.language),
      this.debugKeyPressed || this.currentLang === debugLanguage.code,
    );
    modal.currentLang = this.currentLang;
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
