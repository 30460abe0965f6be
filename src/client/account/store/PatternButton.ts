/*
 * Renders one card of the skin store and turns clicks into a selection, a purchase or a visit to
 * the account page. The card keeps no selection of its own: the parent passes the state as
 * properties and gets the choice back through the two callbacks. The preview is held back until
 * the card first scrolls into view and then stays.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import type {
  ColorPalette,
  PatternInfo,
  PlayerPattern,
} from "../../../protocol/cosmetics/cosmetics";
import { defaultPattern } from "../../../protocol/cosmetics/PatternDecoder";
import { showPage } from "../../foundation/showPage";
import { formatCoins } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { PATTERN_PREVIEW_SIZE } from "./preview/AnimatedPatternPreview";
import { landOutline } from "./preview/landOutline";
import { renderPatternPreview } from "./preview/patternPreview";
import { paletteTitle, patternTitle } from "./skinNames";

/** A skin in the store: a pattern with or without a palette, or no pattern at all. */
@customElement("pattern-button")
export class PatternButton extends LitElement {
  @property({ type: Boolean }) selected = false;
  /** Null for the button that removes the player's pattern. */
  @property({ attribute: false }) pattern: PatternInfo | null = null;
  /**
   * Null for a pattern without a palette. The border of the preview is then black.
   */
  @property({ attribute: false }) colorPalette: ColorPalette | null = null;
  /**
   * Turns a click on the card into a purchase instead of a selection.
   */
  @property({ type: Boolean }) requiresPurchase = false;
  /**
   * Wins over a needed purchase: both the card and its action button then lead to the account
   * page.
   */
  @property({ type: Boolean }) loginRequired = false;
  @property({ type: Boolean }) selectionLocked = false;
  /** Whether a purchase of this skin is running. */
  @property({ type: Boolean }) purchasing = false;
  // The parent passes new functions at each render, but they don't change what the button shows.
  @property({ attribute: false, hasChanged: () => false }) onSelect?: (
    pattern: PlayerPattern | null,
  ) => void;
  /**
   * The new function is still stored although no render follows, so a click calls the latest one.
   */
  @property({ attribute: false, hasChanged: () => false }) onPurchase?: (
    pattern: PatternInfo,
    colorPalette: ColorPalette | null,
  ) => void;

  /** The store has hundreds of skins, so each preview is drawn only once the player can see it. */
  @state() private wasSeen = false;
  /**
   * Needs a single sighting. After that the preview is kept, even if the card is scrolled out of
   * view again.
   */
  private readonly visibility = new IntersectionObserver((entries) => {
    if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
    this.wasSeen = true;
    this.visibility.disconnect();
  });

  /**
   * Renders into the element itself instead of a shadow root, so the styles of the page reach the
   * card.
   */
  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    // Disconnecting ends the observation, so a card that is put back on the page before it was
    // seen has to be observed again.
    if (!this.wasSeen) this.visibility.observe(this);
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.visibility.disconnect();
  }

  private get playerPattern(): PlayerPattern | null {
    if (!this.pattern) return null;
    const { name, pattern: patternData } = this.pattern;
    // The catalog's pattern data gets another field name here, and a missing palette changes from
    // null to undefined, as PlayerPattern expects.
    return { name, patternData, colorPalette: this.colorPalette ?? undefined };
  }

  /**
   * A skin can be sold as a product, for coins or both. Without either there is nothing to buy,
   * and no action button for a purchase appears.
   */
  private get hasPrice(): boolean {
    return Boolean(this.pattern?.product) || this.coinPrice > 0;
  }

  private get coinPrice(): number {
    return this.pattern?.coinPrice ?? 0;
  }

  private readonly handleClick = (): void => {
    // The button is also disabled in these states. The check keeps the rule in the handler itself.
    if (this.selectionLocked || this.purchasing) return;
    // The order matters: removing the pattern needs neither an account nor a purchase, and signing
    // in comes before buying.
    if (!this.pattern) this.onSelect?.(null);
    else if (this.loginRequired) showPage("page-account");
    else if (this.requiresPurchase) this.purchase();
    else this.onSelect?.(this.playerPattern);
  };

  private readonly handlePurchaseClick = (event: Event): void => {
    // The action button lies beside the choice button, not inside it, so this keeps the click from
    // listeners on the elements around the card.
    event.stopPropagation();
    this.purchase();
  };

  private purchase(): void {
    // Both ways to buy end here. A click on a card that needs a purchase but has no price
    // therefore does nothing.
    if (this.purchasing || !this.pattern || !this.hasPrice) return;
    this.onPurchase?.(this.pattern, this.colorPalette);
  }

  override render() {
    const { pattern, colorPalette } = this;
    const title = pattern
      ? patternTitle(pattern.name)
      : translate("territory_patterns.pattern.default");
    // Only changes the look. The card stays clickable, because a click is the way to sign in or to
    // buy. A locked card shows the locked style instead.
    const isUnavailable = this.requiresPurchase || this.loginRequired;
    return html`
      <div class="skin-card no-crazygames ${this.selected ? "chosen" : ""}">
        <button
          type="button"
          class="skin-choice ${this.selectionLocked ? "locked" : isUnavailable ? "unavailable" : ""}"
          title=${title}
          aria-pressed=${this.selected}
          ?disabled=${this.selectionLocked || this.purchasing}
          @click=${this.handleClick}
        >
          <span class="skin-land">${this.wasSeen ? this.renderLand() : nothing}</span>
          <span class="skin-name">${title}</span>
          <span class="skin-palette">
            ${colorPalette ? paletteTitle(colorPalette.name) : "\u00a0"}
          </span>
        </button>
        ${this.renderAction()}
      </div>
    `;
  }

  /** A preview of the pattern as on the map: on an island with a border. */
  private renderLand() {
    // The sea is a path of the full square plus the coast. The even-odd rule leaves the inside of
    // the coast unpainted, so the pattern below shows through as land.
    const coast = landOutline(this.pattern?.name ?? defaultPattern.name);
    const border = this.colorPalette?.secondaryColor ?? "black";
    return html`
      ${renderPatternPreview(
        this.playerPattern ?? defaultPattern,
        PATTERN_PREVIEW_SIZE,
        PATTERN_PREVIEW_SIZE,
      )}
      <svg viewBox="0 0 100 100" aria-hidden="true">
        <path class="sea" fill-rule="evenodd" d="M0 0H100V100H0Z${coast}" />
        <path class="border" d=${coast} stroke=${border} />
      </svg>
    `;
  }

  private renderAction() {
    // The card for no pattern is free and has nothing to offer beside the choice.
    if (!this.pattern) return nothing;
    if (this.loginRequired) {
      return html`
        <button type="button" class="skin-action" @click=${() => showPage("page-account")}>
          ${translate("territory_patterns.sign_in_first")}
        </button>
      `;
    }
    if (!this.requiresPurchase || !this.hasPrice) return nothing;
    return html`
      <button
        type="button"
        class="skin-action price"
        ?disabled=${this.purchasing}
        @click=${this.handlePurchaseClick}
      >
        ${this.purchasing ? translate("territory_patterns.purchase_in_progress") : this.renderPrice()}
      </button>
    `;
  }

  private renderPrice() {
    // Coins win if a skin has both prices. The product's price is shown as it comes, without
    // formatting.
    const price =
      this.coinPrice > 0
        ? html`<span class="price-coin">🪙</span> ${formatCoins(this.coinPrice)}`
        : this.pattern?.product?.price;
    return html`${translate("territory_patterns.purchase")} <bdi>(${price})</bdi>`;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "pattern-button": PatternButton;
  }
}
