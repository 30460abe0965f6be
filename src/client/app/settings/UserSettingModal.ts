/*
 * Builds the settings page from the stored settings and writes each change straight back to
 * storage. Controls send change events, a handler converts the value and stores it, and an
 * explicit update request renders the page again where the stored value is not reactive state. The
 * keys have their own element, which this page only creates, supplies with the step of the attack
 * ratio and reloads on opening. A key listener on the window exists only while the page is open
 * and waits for a secret sequence that reveals extra rows.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { findElement } from "../../foundation/page/findElement";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { type Switch, switches } from "../../foundation/settings/switches";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { localStore } from "../../foundation/storage";
import { translate } from "../../foundation/text/translate";
import { debugLanguage, languageMetadata } from "../../i18n/languages";
import { icon } from "../../kit/icons";
import { BaseModal } from "../../kit/modal/BaseModal";
import "../../kit/controls/SettingNumber";
import "../../kit/controls/SettingSelect";
import "../../kit/controls/SettingSlider";
import "../../kit/controls/SettingToggle";
import "./KeybindSettings";
import "./OfflineMapSettings";

type Tab = "basic" | "keybinds";

/**
 * Stored as a fraction, while the slider works in whole percent.
 */
const attackRatioKey = "settings.attackRatio";
const attackRatioIncrements = [1, 2, 5, 10, 20].map((value) => ({ value, label: `${value}%` }));
const secretKeys = "vryk";

/** The settings page, with tabs for general settings and for keys. */
@customElement("user-setting")
export class UserSettingModal extends BaseModal {
  @state() private activeTab: Tab = "basic";
  @state() private showEasterEggSettings = false;
  /**
   * The end of what was typed, never longer than secretKeys.
   */
  private keySequence = "";
  private readonly userSettings = new UserSettings();
  /** Narrow windows show no tab for the keys, since phones have no keyboard. */
  private readonly wideWindow = matchMedia("(width >= 64rem)");

  override connectedCallback(): void {
    super.connectedCallback();
    // The listeners are arrow functions in fields, so the same reference can be passed when they
    // are removed.
    this.wideWindow.addEventListener("change", this.handleWidth);
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.wideWindow.removeEventListener("change", this.handleWidth);
    // Removed here as well as in onClose, so that no listener stays on the window if the element
    // leaves the page while open.
    window.removeEventListener("keydown", this.handleEasterEggKey);
  }

  protected override onOpen(): void {
    // The element exists only while the tab for the keys is rendered. Otherwise there is nothing
    // to reload, since it reads storage itself once it is attached.
    this.querySelector("keybind-settings")?.loadKeybindsFromStorage();
    window.addEventListener("keydown", this.handleEasterEggKey);
  }

  protected override onClose(): void {
    window.removeEventListener("keydown", this.handleEasterEggKey);
  }

  /**
   * Lit does not observe the media query, so a change of width has to request the render.
   */
  private readonly handleWidth = (): void => this.requestUpdate();

  private readonly handleEasterEggKey = ({ key, target }: KeyboardEvent): void => {
    // Some keydown events, such as those caused by autofill, carry no key. Keys pressed outside
    // this page are ignored, and so is everything once the rows are revealed.
    if (this.showEasterEggSettings || !key || !this.contains(target as Node)) return;
    // Keeps the last four characters: "xvry" followed by "k" becomes "vryk" and matches. Named
    // keys add their whole name, so Shift after "vr" leaves "hift" and the sequence must start
    // again.
    this.keySequence = (this.keySequence + key.toLowerCase()).slice(-secretKeys.length);
    if (this.keySequence === secretKeys) this.triggerEasterEgg();
  };

  private triggerEasterEgg(): void {
    console.log("🪺 Setting~ unlocked by VRYK combo!");
    this.keySequence = "";
    // Not stored, so the rows are hidden again in a new element.
    this.showEasterEggSettings = true;
    const note = document.createElement("div");
    note.className = "settings-secret-note";
    note.textContent = "🎉 You found a secret setting!";
    document.body.append(note);
    setTimeout(() => note.remove(), 5000);
  }

  /**
   * Converts what the switch shows into what is stored. For an inverted setting, switching it on
   * stores false, and for others it stores true. The console log reports the state that the switch
   * shows.
   */
  private change(setting: Switch, { detail: { checked } }: CustomEvent): void {
    // Ignores change events that carry no boolean, so nothing else can reach the storage.
    if (typeof checked !== "boolean") return;
    const { key, isInverted = false, logName } = setting;
    this.userSettings.set(key, checked !== isInverted);
    if (logName) console.log(`${logName}: ${checked ? "ON" : "OFF"}`);
    // Compares by identity, which works because the rows are built from the same objects in
    // switches.
    if (setting === switches.darkMode) {
      const detail = { darkMode: checked };
      // Bubbling and composed, so that listeners further up the document receive it, even across
      // shadow roots.
      this.dispatchEvent(
        new CustomEvent("dark-mode-changed", { detail, bubbles: true, composed: true }),
      );
    }
    // The settings are not reactive state, so the new value would not show without this request.
    this.requestUpdate();
  }

  /** Sends no event, because a match reads this setting only when it starts. */
  private readonly sliderAttackRatio = ({ detail }: CustomEvent<{ value: number }>): void => {
    // The slider's 20 is stored as "0.2". Rendering multiplies by 100 and rounds, because 0.29 *
    // 100 gives slightly less than 29.
    localStore.set(attackRatioKey, String(detail.value / 100));
  };

  private readonly changeAttackRatioIncrement = ({ detail }: CustomEvent): void => {
    // The value may arrive as text or be missing. Both cases go through parseInt, and a missing
    // value gives NaN, which is refused below.
    const increment = Number.parseInt(detail?.value, 10);
    if (!Number.isFinite(increment)) {
      console.warn("Select event missing detail.value");
      return;
    }
    this.userSettings.setFloat("settings.attackRatioIncrement", increment);
    this.requestUpdate();
  };

  override render() {
    // A narrow window shows the general settings without changing activeTab, so the chosen tab
    // returns when the window gets wide again.
    const tab = this.wideWindow.matches ? this.activeTab : "basic";
    return this.renderPage(
      { title: translate("user_setting.title") },
      html`
        ${this.wideWindow.matches ? this.renderTabs() : nothing}
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
          ${tab === "basic" ? this.renderBasicSettings() : this.renderKeybinds()}
        </div>
      `,
    );
  }

  private renderTabs() {
    const tab = (name: Tab) => html`
      <button
        type="button"
        role="tab"
        class="settings-tab"
        aria-selected=${name === this.activeTab}
        @click=${() => {
          this.activeTab = name;
        }}
      >
        ${translate(`user_setting.tab_${name}`)}
      </button>
    `;
    return html`
      <div class="flex shrink-0 gap-2 px-6 pt-4" role="tablist">${tab("basic")} ${tab("keybinds")}</div>
    `;
  }

  /**
   * The increment is passed down on each render, so the key descriptions name the step that is
   * stored now.
   */
  private renderKeybinds() {
    return html`
      <keybind-settings .attackRatioIncrement=${this.userSettings.attackRatioIncrement()}></keybind-settings>
    `;
  }

  private renderBasicSettings() {
    const { userSettings } = this;
    return html`
      <div class="flex flex-col gap-2">
        ${renderLanguageRow()} ${Object.values(switches).map((setting) => this.renderSwitch(setting))}
        <setting-slider
          .label=${translate("user_setting.attack_ratio_label")}
          .description=${translate("user_setting.attack_ratio_desc")}
          .min=${1}
          .max=${100}
          .value=${Math.round(userSettings.getFloat(attackRatioKey, 0.2) * 100)}
          @change=${this.sliderAttackRatio}
        ></setting-slider>
        <setting-select
          .label=${translate("user_setting.attack_ratio_increment_label")}
          .description=${translate("user_setting.attack_ratio_increment_desc")}
          .options=${attackRatioIncrements}
          .value=${userSettings.attackRatioIncrement()}
          @change=${this.changeAttackRatioIncrement}
        ></setting-select>
        ${isAppMode() ? html`<offline-map-settings class="contents"></offline-map-settings>` : nothing}
        ${this.showEasterEggSettings ? renderEasterEggSettings() : nothing}
      </div>
    `;
  }

  /**
   * The comparison with isInverted mirrors the one in change: a stored false on an inverted
   * setting shows as on, and switching it off stores true.
   */
  private renderSwitch(setting: Switch) {
    const { id, text, isInverted = false } = setting;
    return html`
      <setting-toggle
        .id=${id}
        .label=${translate(`user_setting.${text}_label`)}
        .description=${translate(`user_setting.${text}_desc`)}
        .checked=${this.userSettings.isOn(setting) !== isInverted}
        @change=${(event: CustomEvent) => this.change(setting, event)}
      ></setting-toggle>
    `;
  }
}

/**
 * Looked up on each use rather than kept, so the selector may be added to the page later than this
 * module loads.
 */
const languageSelector = () => findElement("lang-selector");

function renderLanguageRow() {
  return html`
    <button
      type="button"
      class="setting-row text-start"
      @click=${() => languageSelector()?.openLanguagePicker()}
    >
      <span class="setting-texts">
        <span class="setting-label block">${translate("user_setting.language_label")}</span>
        <span class="setting-description block">${translate("user_setting.language_desc")}</span>
      </span>
      <span class="font-bold text-accent-bright">${getLanguageDisplayName()}</span>
      ${icon("chevronDown", "size-5 -rotate-90 text-white/60 rtl:rotate-90")}
    </button>
  `;
}

/**
 * Prefers the language's own name, then its English name, then the bare code when the list has no
 * entry for it.
 */
function getLanguageDisplayName(): string {
  const code = languageSelector()?.currentLang ?? "";
  if (code === debugLanguage.code) return debugLanguage.native;
  const language = languageMetadata.find((other) => other.code === code);
  return language?.native || language?.en || code;
}

/** Hidden settings without any effect. */
function renderEasterEggSettings() {
  // Both controls share this handler, which only writes to the console and stores nothing.
  const log = ({ detail }: CustomEvent) => {
    if (detail?.value === undefined) console.warn("Slider event missing detail.value");
    else console.log("Changed:", detail.value);
  };
  return html`
    <setting-slider
      easter
      .label=${translate("user_setting.easter_writing_speed_label")}
      .description=${translate("user_setting.easter_writing_speed_desc")}
      .min=${0}
      .max=${100}
      .value=${40}
      @change=${log}
    ></setting-slider>
    <setting-number
      easter
      .label=${translate("user_setting.easter_bug_count_label")}
      .description=${translate("user_setting.easter_bug_count_desc")}
      .min=${0}
      .max=${1000}
      .value=${100}
      @change=${log}
    ></setting-number>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "user-setting": UserSettingModal;
  }
}
