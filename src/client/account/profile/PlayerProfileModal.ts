/*
 * Shows one player's public profile in a modal, with level, ratings, featured cosmetics, badges
 * and medals. An opening stores the trimmed id first and then opens the modal, whose opening hook
 * starts two independent requests: one for the signed-in account and one for the profile. Both
 * answers land in reactive state, so each one renders the modal again, and the body is chosen from
 * that state as spinner, error or profile. Closing clears the loaded data but keeps the ids, and
 * it takes the profile's hash out of the address.
 */
import { html, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { flagCatalog } from "../../../protocol/cosmetics/flagCatalog";
import type { PublicPlayerProfile } from "../../../protocol/services/profile";
import { siteOrigin } from "../../api/config/siteOrigin";
import { replaceAddress } from "../../api/routing/pageAddress";
import { fetchPublicPlayerProfile } from "../../api/services/profiles";
import { getUserMeCached } from "../../api/services/userMe";
import { challengeToDuel } from "../../competitive/leaderboards/playerActions";
import { findElement } from "../../foundation/page/findElement";
import { hasParityCapability } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { copyText } from "../../foundation/platform/copyText";
import { showPage } from "../../foundation/showPage";
import { trimTrailingSlash } from "../../foundation/staticAssetUrls";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey } from "../../foundation/text/textKeys";
import { formatLocales, translate } from "../../foundation/text/translate";
import { icon } from "../../kit/icons";
import { BaseModal } from "../../kit/modal/BaseModal";
import { onDocument, onWindow } from "../../kit/pageListeners";
import { flagUrl, showNoFlag } from "../store/flags/flagGrid";
import { ProfileLevelRing } from "./ProfileLevelRing";
import { StatTile } from "./StatTile";
import { renderSoloMedals } from "./soloMedals";
import { renderTierBadges } from "./tierBadges";
import "../../competitive/competitiveEvents";

/** The service needs a moment to store a newly selected skin or flag. */
const reloadDelayMs = 400;

/**
 * The state holds only the reason for a failure. The text is looked up while rendering, so it is
 * in the language of that moment.
 */
const errorKeys = {
  not_found: "profile.not_found",
  unavailable: "profile.unavailable_parity",
  failed: "profile.load_failed",
} as const;

/** The public profile of a player. It has its own URL. */
@customElement("player-profile-modal")
export class PlayerProfileModal extends BaseModal {
  /**
   * Stays set after closing. A running request compares its own id with this one to find out
   * whether its answer is still wanted.
   */
  @state() private publicId = "";
  @state() private profile: PublicPlayerProfile | null = null;
  /**
   * Also true during a reload, so the spinner takes the place of a profile that is already on the
   * page.
   */
  @state() private loading = false;
  /**
   * Null while nothing has failed. A set error hides the profile, even if an older one is still
   * stored.
   */
  @state() private error: keyof typeof errorKeys | null = null;
  @state() private soloExpanded = false;
  /** Empty if the player at this page is signed out. */
  @state() private myPublicId = "";

  /**
   * Pending reload after a change of skin or flag. At most one is waiting, because a new change
   * clears the previous timer.
   */
  private reloadTimer?: ReturnType<typeof setTimeout>;

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    // Without this, the callback could still run for an element that is no longer on the page.
    clearTimeout(this.reloadTimer);
  }

  /**
   * Both ids start empty, so comparing them alone would make a guest the owner of a profile that
   * isn't set yet.
   */
  private get isOwn(): boolean {
    return this.myPublicId !== "" && this.myPublicId === this.publicId;
  }

  @onDocument("open-player-profile")
  handleOpening({ detail }: DocumentEventMap["open-player-profile"]): void {
    this.openForPublicId(detail.publicId);
  }

  openForPublicId(id: string): void {
    // A blank id changes nothing, so the modal keeps its current player.
    if (id.trim() === "") return;
    // Must be set before opening, because the opening hook reads the id from this field.
    this.publicId = id.trim();
    this.open();
  }

  protected override onOpen(): void {
    if (!this.publicId) return;
    // Not awaited, so the profile doesn't wait for the account. Until this answer arrives, the
    // modal works with the id from the previous opening, and the parts for the player's own
    // profile appear or vanish once it is here.
    void getUserMeCached().then((userMe) => {
      this.myPublicId = userMe ? userMe.player.publicId : "";
    });
    void this.loadProfile(this.publicId);
  }

  protected override onClose(): void {
    this.profile = null;
    this.error = null;
    // A request that ends after closing returns before it touches this field, so the spinner has
    // to be switched off here.
    this.loading = false;
    this.soloExpanded = false;
    clearProfileHash();
  }

  /**
   * Loads the profile and sorts the answer into profile or error. It is used for the first load
   * and for reloads after a change of cosmetics.
   */
  async loadProfile(id: string): Promise<void> {
    if (id.trim() === "") return;
    // Checked before the spinner is switched on, so without this capability no request is sent and
    // the notice appears at once.
    if (!hasParityCapability("achievements")) {
      this.error = "unavailable";
      return;
    }
    this.loading = true;
    this.error = null;
    const answer = await fetchPublicPlayerProfile(id);
    // Drops an outdated answer. If player A is opened and then player B before A's answer is here,
    // A's answer ends at this line, and the spinner stays on for the request of B.
    if (!this.isModalOpen || id !== this.publicId) return;
    this.loading = false;
    // The answer is either a profile object or a string with the reason. A reason leaves the
    // profile null, also when a reload fails after an earlier success.
    this.profile = typeof answer === "object" ? answer : null;
    // Only an unknown player has a message of its own. Each other failure gets the general one.
    if (!this.profile) this.error = answer === "not_found" ? "not_found" : "failed";
  }

  /**
   * A new skin or flag of the player at this page can only change that player's own profile, so
   * other profiles ignore these events.
   */
  @onWindow("pattern-selected", "flag-change")
  reloadWithNewCosmetics(): void {
    if (!this.isModalOpen || !this.isOwn) return;
    // Joins quick changes into one reload. With events at 0 ms and 100 ms, the first timer is
    // cleared and the profile loads once, at 500 ms.
    clearTimeout(this.reloadTimer);
    this.reloadTimer = setTimeout(() => {
      // Closing the modal doesn't clear the timer, so this is checked again when it fires. The id
      // is also read only now.
      if (this.isModalOpen) void this.loadProfile(this.publicId);
    }, reloadDelayMs);
  }

  readonly copyProfileLink = async (): Promise<void> => {
    // The origin may end with a slash, which would be doubled by the one before the hash.
    const site = trimTrailingSlash(siteOrigin());
    try {
      // Encoding keeps special characters of an id inside the hash: the id "a/b" becomes "a%2Fb".
      await copyText(`${site}/#profile/${encodeURIComponent(this.publicId)}`);
      showMessage(translate("profile.link_copied"), "green", 3000);
    } catch {
      showMessage(translate("profile.link_copy_failed"), "red", 4000);
    }
  };

  private readonly chooseFeatured = async (): Promise<void> => {
    showPage("page-item-store");
    // Before its class is registered, the store element is a plain element without an open method,
    // so the call has to wait for the definition.
    await customElements.whenDefined("territory-patterns-modal");
    await findElement("territory-patterns-modal")?.open({ showOnlyOwned: true });
  };

  override render() {
    return this.renderPage(
      {
        title: translate("profile.title"),
        rightContent: this.publicId ? this.renderCopyButton() : undefined,
      },
      html`
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
          <div class="mx-auto max-w-4xl">${this.renderBody()}</div>
        </div>
      `,
      { id: "playerProfileModal" },
    );
  }

  private renderCopyButton() {
    return html`
      <button
        type="button"
        class="setting-small-button inline-flex items-center gap-2"
        @click=${this.copyProfileLink}
      >
        ${icon("copy", "size-4")} ${translate("profile.copy_link")}
      </button>
    `;
  }

  /**
   * The order of the checks matters: loading wins over an error, and an error wins over a profile.
   * With none of the three, the page stays blank.
   */
  private renderBody() {
    if (this.loading) return this.renderLoadingSpinner(translate("profile.loading"));
    if (this.error) {
      return html`<p class="achievements-notice" role="alert">${translate(errorKeys[this.error])}</p>`;
    }
    return this.profile ? this.renderProfile(this.profile) : nothing;
  }

  private renderProfile(profile: PublicPlayerProfile) {
    const { publicLobby, oneVone } = profile.leaderboard;
    // A tile without an accent passes undefined, so the default colour of StatTile applies.
    const tile = (key: TextKey, value: number, accent?: "violet" | "amber" | "rose") =>
      StatTile(translate(key), localNumber(value), accent);
    return html`
      <div class="profile-page">
        ${this.renderIdentity(profile)}
        <section class="app-section-card profile-level">
          ${ProfileLevelRing(profile.level, profile.xp, profile.xpToNextLevel)}
        </section>
        <div class="profile-tiles">
          ${tile("profile.public_rating", publicLobby.rating, "amber")}
          ${tile("profile.ranked_elo", oneVone.elo, "violet")}
          ${tile("profile.public_wins", publicLobby.wins)}
          ${tile("profile.ranked_wins", oneVone.wins, "rose")}
        </div>
        ${this.renderFeatured(profile)}
        <section class="app-section-card">
          <h2 class="profile-heading">${translate("profile.public_lobby_badges")}</h2>
          ${renderTierBadges(profile.tierBadges)}
        </section>
        <section class="app-section-card">
          <h2 class="profile-heading">${translate("profile.solo_medals")}</h2>
          ${renderSoloMedals(profile.soloMedals, this.soloExpanded, () => {
            this.soloExpanded = !this.soloExpanded;
          })}
        </section>
        <p class="profile-hint text-center">
          ${translate("profile.stats_strip", {
            pubW: localNumber(publicLobby.wins),
            pubL: localNumber(publicLobby.losses),
            rankW: localNumber(oneVone.wins),
            rankL: localNumber(oneVone.losses),
            since: new Date(profile.createdAt).toLocaleDateString(formatLocales()),
          })}
        </p>
      </div>
    `;
  }

  /**
   * The name and the id are isolated in bdi elements, so a name written from right to left can't
   * reorder the text around it. The button for a duel needs the capability and is left out on the
   * player's own profile.
   */
  private renderIdentity({ publicId, displayName }: PublicPlayerProfile) {
    return html`
      <section class="app-section-card profile-identity">
        <img src="/images/ProfileIcon.svg" class="size-14" width="56" height="56" alt="" />
        <div class="min-w-0 flex-1">
          <h2 class="text-xl font-bold break-words text-white"><bdi>${displayName}</bdi></h2>
          <p class="truncate font-mono text-xs text-ink-quiet"><bdi>${publicId}</bdi></p>
        </div>
        ${
          hasParityCapability("challengeDuels") && !this.isOwn
            ? html`
              <button
                type="button"
                class="o-button"
                @click=${() => challengeToDuel({ playerId: publicId, username: displayName })}
              >
                ${translate("duel_challenge.challenge_btn")}
              </button>
            `
            : nothing
        }
      </section>
    `;
  }

  /**
   * The counts are shown for each player, but the hint and the button for choosing cosmetics only
   * on the player's own profile.
   */
  private renderFeatured({ featuredCosmetics, cosmeticCounts }: PublicPlayerProfile) {
    const { pattern, flag } = featuredCosmetics;
    const { patterns, flags } = cosmeticCounts;
    return html`
      <section class="app-section-card">
        <h2 class="profile-heading">${translate("profile.featured_loadout")}</h2>
        ${
          pattern || flag
            ? html`
              <div class="mt-3 flex flex-wrap gap-2">
                ${pattern ? html`<span class="look"><span class="look-swatch"></span><bdi>${pattern.name}</bdi></span>` : nothing}
                ${flag ? renderFlag(flag) : nothing}
              </div>
            `
            : html`<p class="profile-hint">${translate("profile.no_featured_loadout")}</p>`
        }
        ${
          this.isOwn
            ? html`
              <p class="profile-hint mt-3">${translate("profile.choose_featured_hint")}</p>
              <button type="button" class="setting-small-button mt-2" @click=${this.chooseFeatured}>
                ${translate("profile.choose_featured")}
              </button>
            `
            : nothing
        }
        <p class="profile-hint mt-3">
          ${translate("profile.cosmetic_counts", {
            patterns: localNumber(patterns),
            flags: localNumber(flags),
          })}
        </p>
      </section>
    `;
  }
}

/** The service returns codes in lower case, but the files have the codes of the catalog. */
function renderFlag({ code, name }: { code: string; name: string }) {
  // Both sides are put in lower case, so the match doesn't depend on how either of them is
  // written.
  const listed = flagCatalog.find((entry) => entry.code.toLowerCase() === code.toLowerCase());
  // A code that the catalog doesn't list is used as it came. If its image can't be loaded,
  // showNoFlag handles the error event.
  const flag = listed?.code ?? code;
  return html`
    <span class="look">
      <img
        src=${flagUrl(flag)}
        class="size-9 object-contain"
        width="36"
        height="36"
        alt=${name || flag}
        @error=${showNoFlag}
      />
      <bdi>${flag}</bdi>
    </span>
  `;
}

/** Removes the profile's hash from the URL, which would open the profile again. */
function clearProfileHash(): void {
  const { pathname, search, hash } = location;
  // Other hashes stay untouched, because they belong to other pages. The path and the query are
  // kept.
  if (hash.startsWith("#profile/")) replaceAddress(pathname + search);
}

declare global {
  interface HTMLElementTagNameMap {
    "player-profile-modal": PlayerProfileModal;
  }
}
