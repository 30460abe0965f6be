/*
 * Runs the store, where the player picks or buys skins and flags. Opening applies the options,
 * shows the modal and loads account, catalog and equipped pattern, which pass through one method
 * for a changed account. Account and catalog are plain fields, so that method has to ask for a
 * render at its end. A selection is written to the settings first and then announced by events,
 * because listeners read the settings again, this modal included.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { keyed } from "lit/directives/keyed.js";
import type {
  ColorPalette,
  CosmeticsCatalog,
  PatternInfo,
  PlayerPattern,
} from "../../../protocol/cosmetics/cosmetics";
import { ownsFlag } from "../../../protocol/cosmetics/flagCatalog";
import {
  findPattern,
  patternRequiresPalette,
  selectedPatternKey,
} from "../../../protocol/cosmetics/patterns";
import type { UserMeResponse } from "../../../protocol/services/account";
import { getCosmetics } from "../../api/cosmetics/catalogCache";
import { resolvePlayerCosmetics } from "../../api/cosmetics/equippedCosmetics";
import { getUserMeIfKnown, hasLinkedAccount, updateProfilePrefs } from "../../api/services/userMe";
import { fetchWalletMeCached } from "../../api/services/wallet";
import { clearUserMeCache } from "../../api/session/accountCache";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { BaseModal, type CloseOptions } from "../../kit/modal/BaseModal";
import { onDocument, onWindow } from "../../kit/pageListeners";
import { renderBalanceChip, renderSignInChip } from "./accountChip";
import { buyWithCoins } from "./buyWithCoins";
import { noFlag, renderFlagGrid, renderFlagSearch } from "./flags/flagGrid";
import { selectFlag } from "./flags/selectedFlag";
import { purchasePattern } from "./purchasePattern";
import { renderSkinGrid } from "./skinGrid";
import { titleCase } from "./skinNames";
import { listSkins, skinKey } from "./skins";

type StoreSection = "skins" | "flags";

interface StoreOpening {
  /** Also offers the skins that are reserved for the followers of this partner. */
  affiliateCode?: string | null;
  /**
   * Starts with the filter for owned skins switched on. Ignored for guests, who can't see the
   * switch.
   */
  showOnlyOwned?: boolean;
  /**
   * Only "flags" has an effect. Any other value opens the skins.
   */
  storeTab?: string;
}

/** The store for skins and flags. */
@customElement("territory-patterns-modal")
export class TerritoryPatternsModal extends BaseModal {
  protected override readonly rendersOnlyWhenOpen = true;
  @state() private storeSection: StoreSection = "skins";
  @state() private showOnlyOwned = false;
  /**
   * The skin marked in the grid. Null means that the player uses no pattern.
   */
  @state() private selectedPattern: PlayerPattern | null = null;
  @state() private flagSearch = "";
  /**
   * Null for a guest, before the first answer and after a failed request.
   */
  @state() private flagWalletBalance: number | null = null;
  /** The skin and the flag whose purchases are running. Null if there is none. */
  @state() private purchasingSkinKey: string | null = null;
  /**
   * Separate from the skins, so a purchase of a skin doesn't block one of a flag.
   */
  @state() private purchasingFlag: string | null = null;

  private cosmetics: CosmeticsCatalog | null = null;
  /** False for a guest. Undefined until the page has checked who is signed in. */
  private userMeResponse: UserMeResponse | false | undefined;
  private affiliateCode: string | null = null;
  /**
   * True from opening to closing. Lets a purchase that ends late find out whether the store is
   * still open.
   */
  private isActive = false;
  /** The data that the last call of `open` is loading. Null when it is complete. */
  private opening: Promise<void> | null = null;
  private readonly userSettings = new UserSettings();

  @onDocument("userMeResponse")
  handleUserMe({ detail }: DocumentEventMap["userMeResponse"]): void {
    void this.onUserMe(detail);
  }

  @onWindow("pattern-selected")
  async handlePatternSelected(): Promise<void> {
    // Selections made in this modal come through here too, so the settings have to be stored
    // before the event is sent.
    await this.updateFromSettings();
    this.refresh();
  }

  private get isSignedIn(): boolean {
    // An account that hasn't been checked yet counts as signed out. Code that must tell the two
    // apart tests for undefined itself.
    return hasLinkedAccount(this.userMeResponse ?? false);
  }

  /** If the argument is a string, it is the affiliate code from a partner's link. */
  override async open(argument?: string | StoreOpening | null): Promise<void> {
    // The router shows the page and calls `open` again, but without the argument.
    if (!argument && this.opening) {
      // Shows the modal without touching the options, so an affiliate code or a filter from the
      // first call survives the second.
      super.open();
      return;
    }
    // Has to run before loading, which reads the chosen section to decide whether the wallet is
    // needed.
    this.applyOptions(argument);
    this.isActive = true;
    const opening = this.load();
    // Stored before the modal is shown, so a call without an argument that follows from there
    // finds the running load.
    this.opening = opening;
    super.open();
    await opening;
    // Only the latest opening may clear the field. If a second call with an argument has started
    // meanwhile, or the store was closed, the field no longer holds this promise.
    if (this.opening === opening) this.opening = null;
  }

  private applyOptions(argument: string | StoreOpening | null | undefined): void {
    // A plain string becomes an object with only the affiliate code, so both forms take the same
    // path. Options that are left out go back to their defaults and don't keep the values of the
    // last opening.
    const opening = typeof argument === "string" ? { affiliateCode: argument } : (argument ?? {});
    this.affiliateCode = opening.affiliateCode ?? null;
    this.storeSection = opening.storeTab === "flags" ? "flags" : "skins";
    this.showOnlyOwned = opening.showOnlyOwned ?? false;
  }

  private async load(): Promise<void> {
    // Has to come before the request, so that the account isn't taken from the cache.
    clearUserMeCache();
    try {
      // False is a real answer and means a guest. Only null or undefined lets the older account
      // take its place.
      const userMe = await getUserMeIfKnown();
      // If the service doesn't answer, the page uses the account that it has loaded before.
      await this.onUserMe(userMe ?? this.userMeResponse ?? false);
    } catch (error) {
      console.warn("TerritoryPatternsModal: hydrate userMe failed", error);
      // Continues as a guest, because an account that stays undefined would leave the spinner
      // running. This branch also catches errors from the catalog or the equipped cosmetics.
      await this.onUserMe(false);
    }
  }

  override close(options?: CloseOptions): void {
    this.isActive = false;
    // With this cleared, a later call without an argument counts as a new opening and loads again.
    this.opening = null;
    // The offer of a partner's link lasts for one visit.
    this.affiliateCode = null;
    this.storeSection = "skins";
    this.flagSearch = "";
    this.flagWalletBalance = null;
    super.close(options);
  }

  refresh(): void {
    this.safeRequestUpdate();
  }

  async onUserMe(userMe: UserMeResponse | false): Promise<void> {
    // Set before the first wait, so that the steps below already see the new account.
    this.userMeResponse = userMe;
    this.cosmetics = await getCosmetics();
    await this.updateFromSettings();
    // Not awaited, so the skins and flags don't wait for the balance. The balance is reactive and
    // renders by itself when it arrives.
    if (this.storeSection === "flags") void this.hydrateFlagWallet();
    this.refresh();
  }

  /**
   * Takes the equipped pattern as resolved for the player, not the raw setting, so the mark in the
   * grid follows what is in use.
   */
  async updateFromSettings(): Promise<void> {
    const { pattern } = await resolvePlayerCosmetics();
    this.selectedPattern = pattern ?? null;
  }

  async hydrateFlagWallet(): Promise<void> {
    // A guest has no wallet, so no request is sent.
    const result = this.isSignedIn ? await fetchWalletMeCached() : null;
    this.flagWalletBalance = result?.ok ? result.wallet.balance : null;
  }

  readonly purchaseSkin = async (
    pattern: PatternInfo,
    palette: ColorPalette | null,
  ): Promise<void> => {
    // One purchase of a skin at a time for the whole store, not for each card. A second click is
    // dropped, not queued.
    if (this.purchasingSkinKey !== null) return;
    // The key covers pattern and palette, so only the card with this combination shows the running
    // purchase.
    this.purchasingSkinKey = skinKey(pattern, palette);
    try {
      // After a successful purchase the account is loaded again, so the skin counts as owned and
      // can be selected. A failed one leaves everything as it was.
      if (await purchasePattern(pattern, palette)) {
        await this.onUserMe((await getUserMeIfKnown()) ?? this.userMeResponse ?? false);
      }
    } finally {
      // Also runs when the purchase throws. Otherwise the check at the top would refuse each later
      // purchase.
      this.purchasingSkinKey = null;
    }
  };

  /**
   * Equips a skin, or removes the pattern if the argument is null. Saving, announcing and closing
   * have to stay in this order.
   */
  readonly selectPattern = (pattern: PlayerPattern | null): void => {
    // A selected plain colour would hide the pattern.
    this.userSettings.setSelectedColor(undefined);
    if (pattern) {
      const paletteName = pattern.colorPalette?.name;
      // While the catalog isn't loaded, or if it doesn't know the pattern, there is nothing to
      // check and the selection goes on.
      const info = this.cosmetics && findPattern(this.cosmetics, pattern.name);
      if (info && patternRequiresPalette(info) && !paletteName) {
        showMessage(translate("territory_patterns.equip_failed"));
        return;
      }
      // The setting is one key made of the pattern's name and the palette's name, in the same form
      // that the public profile receives.
      this.userSettings.setSelectedPatternName(selectedPatternKey(pattern.name, paletteName));
      // Not awaited, so a slow service doesn't keep the store open.
      void this.syncFeaturedPattern(pattern);
    } else {
      this.userSettings.setSelectedPatternName(undefined);
    }
    // Must be set before the message is shown, which takes the name of the skin from this field.
    this.selectedPattern = pattern;
    this.refresh();
    // One event starts at this element and bubbles up through the page, the other goes to the
    // window. An open profile of the player reloads on the latter.
    this.dispatchEvent(new CustomEvent("pattern-selected", { bubbles: true }));
    dispatchWindowEvent("pattern-selected", null);
    this.showSkinSelectedPopup();
    this.close();
  };

  /** The player's public profile shows the pattern that was selected last. */
  async syncFeaturedPattern({ name, colorPalette }: PlayerPattern): Promise<void> {
    await updateProfilePrefs({
      featuredPatternFlare: selectedPatternKey(name, colorPalette?.name),
    });
  }

  showSkinSelectedPopup(): void {
    // The empty object allows the destructuring when no pattern is selected. The name is then
    // undefined and the default title is used.
    const { name, colorPalette } = this.selectedPattern ?? {};
    const pattern = name ? titleCase(name) : translate("territory_patterns.pattern.default");
    // A pattern "waves" with a palette "red" is announced as "Waves (red)".
    const label = colorPalette ? `${pattern} (${colorPalette.name})` : pattern;
    showMessage(`${label} ${translate("territory_patterns.selected")}`, "", 2000);
  }

  readonly buyFlagFromStore = async (code: string): Promise<void> => {
    // Refuses a second purchase of a flag while one is running, whichever flag it is for.
    if (this.purchasingFlag !== null) return;
    this.purchasingFlag = code;
    try {
      const purchase = await buyWithCoins({ kind: "flag", flagCode: code });
      // The message comes from the purchase itself. The return still passes through the finally
      // block, so the player can try again.
      if (!purchase.ok) {
        showMessage(purchase.message);
        return;
      }
      await this.hydrateFlagWallet();
      // A bought flag is put on at once, by the same path as a free one.
      this.setFlagFromStore(code);
    } finally {
      this.purchasingFlag = null;
    }
  };

  readonly setFlagFromStore = (code: string): void => {
    // Stored before the event, so that listeners find the new flag in place.
    selectFlag(this, code);
    // The player's own open profile reloads on this event, but after a delay, which gives the
    // update started below time to reach the service.
    dispatchWindowEvent("flag-change", { flag: code });
    void this.syncFeaturedFlag(code);
    showMessage(translate("territory_patterns.flag_applied"), "", 2000);
    // The player may have left the store before the purchase has ended.
    if (this.isActive) this.close();
  };

  async syncFeaturedFlag(code: string): Promise<void> {
    const flag = code.trim();
    // No flag and codes that start with "!" are never sent as the featured flag. Neither is a
    // blank code.
    if (flag === "" || flag === noFlag || flag.startsWith("!")) return;
    // A guest owns nothing, so the list is empty.
    const flares = this.userMeResponse ? (this.userMeResponse.player.flares ?? []) : [];
    if (!ownsFlag(flares, flag)) return;
    // Sent in lower case with a prefix: the code "Ab" becomes "flag:ab".
    await updateProfilePrefs({ featuredFlagFlare: `flag:${flag.toLowerCase()}` });
  }

  private readonly signIn = (): void => {
    // The account page is shown next, so closing must not bring back the play page.
    this.close({ restorePlayPage: false });
    showPage("page-account");
  };

  private chooseSection(section: StoreSection): void {
    this.storeSection = section;
    // The balance is only shown beside the flags, so it is loaded at each change to that section
    // and not for the skins.
    if (section === "flags") void this.hydrateFlagWallet();
  }

  override render() {
    const title = translate(
      this.storeSection === "flags" ? "territory_patterns.store_flags" : "territory_patterns.title",
    );
    return this.renderPage(
      {
        title,
        rightContent: this.renderAccount(),
        compact: true,
        showDivider: false,
      },
      html`
        ${this.renderSections()}
        ${keyed(
          // A new key renders a new element, so that each section starts at its top.
          this.storeSection,
          html`
            <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-3 lg:p-6">
              ${this.renderSection()}
            </div>
          `,
        )}
      `,
      { id: "territoryPatternsModal" },
    );
  }

  private renderAccount() {
    // Nothing is shown until the account is known. Otherwise a signed-in player would briefly see
    // the chip for signing in.
    if (this.userMeResponse === undefined) return undefined;
    if (!this.isSignedIn) {
      return renderSignInChip("territory_patterns.not_logged_in", this.signIn);
    }
    return this.storeSection === "flags" ? renderBalanceChip(this.flagWalletBalance) : undefined;
  }

  private renderSections() {
    // Typed as constants, so translate accepts the values as known keys.
    const sections = {
      skins: "territory_patterns.store_skins",
      flags: "territory_patterns.store_flags",
    } as const;
    return html`
      <div class="store-sections">
        ${(["skins", "flags"] as const).map(
          (section) => html`
            <button
              type="button"
              class="choice-pill"
              aria-pressed=${this.storeSection === section}
              @click=${() => this.chooseSection(section)}
            >
              ${translate(sections[section])}
            </button>
          `,
        )}
        ${
          this.storeSection === "skins" && this.isSignedIn
            ? html`
              <button
                type="button"
                class="choice-pill ms-auto"
                aria-pressed=${this.showOnlyOwned}
                @click=${() => {
                  this.showOnlyOwned = !this.showOnlyOwned;
                }}
              >
                ${translate("territory_patterns.show_only_owned")}
              </button>
            `
            : nothing
        }
      </div>
    `;
  }

  private renderSection() {
    // Undefined is the time before the first check and shows the spinner. False is a guest, who
    // gets the full store.
    if (this.userMeResponse === undefined) return this.renderLoadingSpinner();
    return this.storeSection === "flags"
      ? this.renderFlags(this.userMeResponse)
      : this.renderSkins(this.userMeResponse);
  }

  private renderSkins(userMe: UserMeResponse | false) {
    // Before the catalog is here the grid is empty. The affiliate code adds the skins that are
    // reserved for that partner.
    const skins = this.cosmetics ? listSkins(this.cosmetics, userMe, this.affiliateCode) : [];
    // The filter has no effect for guests, because its switch is hidden from them and they
    // couldn't turn it off again.
    const showsAll = !this.showOnlyOwned || !this.isSignedIn;
    return renderSkinGrid({
      skins: skins.filter(({ state }) => showsAll || state === "owned"),
      selected: this.selectedPattern,
      isSignedIn: this.isSignedIn,
      purchasing: this.purchasingSkinKey,
      onSelect: this.selectPattern,
      onPurchase: this.purchaseSkin,
    });
  }

  private readonly handleFlagSearch = ({ target }: Event): void => {
    // The field is reactive, so each change of the text renders the grid with the new search.
    this.flagSearch = (target as HTMLInputElement).value;
  };

  private renderFlags(userMe: UserMeResponse | false) {
    // The search text goes to both parts: the input shows it and the grid filters by it. Free
    // flags are applied directly, while the others go through the purchase first.
    return html`
      ${renderFlagSearch(this.flagSearch, this.handleFlagSearch)}
      ${renderFlagGrid({
        search: this.flagSearch,
        userMe,
        purchasing: this.purchasingFlag,
        onPickFree: this.setFlagFromStore,
        onBuy: this.buyFlagFromStore,
        onSignIn: this.signIn,
      })}
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "territory-patterns-modal": TerritoryPatternsModal;
  }
  // Gives the window event a type, so that listeners and senders agree that it carries no data.
  interface WindowEventMap {
    "pattern-selected": CustomEvent<null>;
  }
}
