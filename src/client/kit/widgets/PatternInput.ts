/*
 * Renders a button with a preview of the player's pattern and reports clicks as a
 * `pattern-input-click` event. The look comes from the static `wardrobe`, which other code
 * replaces, so this element does not import the account code. It is loaded when the element is
 * connected and again after each `pattern-selected` event that arrives once loading is done. After
 * every update the element also sets its own size, which depends on whether the label is shown.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import type { PlayerCosmetics, PlayerPattern } from "../../../protocol/cosmetics/cosmetics";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { translate } from "../../foundation/text/translate";
import { onWindow } from "../pageListeners";

/** Gives this element access to the player's cosmetics, which the account code knows. */
export interface Wardrobe {
  resolvePlayerCosmetics(): Promise<PlayerCosmetics>;
  renderPatternPreview(pattern: PlayerPattern | null, width: number, height: number): unknown;
}

const previewSize = 128;

/** Shows the pattern of the player's land. A click opens the store. */
@customElement("pattern-input")
export class PatternInput extends LitElement {
  /** Set when the client starts. Until then, all players have the default pattern. */
  static wardrobe: Wardrobe = {
    // An empty result counts as no pattern and no color, so the element works before the real
    // wardrobe is set.
    resolvePlayerCosmetics: async () => ({}),
    renderPatternPreview: () => nothing,
  };

  /** Shows a text that asks the player to choose a pattern, while none is chosen. */
  @property({ attribute: "show-select-label", type: Boolean }) showSelectLabel = false;
  @property({ attribute: "adaptive-size", type: Boolean }) adaptiveSize = false;

  @state() private pattern: PlayerPattern | null = null;
  @state() private selectedColor: string | null = null;
  @state() private isLoading = true;

  override createRenderRoot(): this {
    return this;
  }

  override async connectedCallback(): Promise<void> {
    super.connectedCallback();
    this.isLoading = true;
    await this.loadLook();
    // The element may have been removed during the wait. It then stays in the loading state, which
    // the next connection sets anyway.
    if (this.isConnected) this.isLoading = false;
  }

  @onWindow("pattern-selected")
  followChoice(): void {
    // While the first look is still loading, the event starts no second request. Later reloads
    // keep the current preview on screen, because `isLoading` stays false.
    if (!this.isLoading) void this.loadLook();
  }

  private async loadLook(): Promise<void> {
    const { pattern, color } = await this.findLook();
    // Missing values become null, so a look that was removed also clears the old preview.
    this.pattern = pattern ?? null;
    this.selectedColor = color?.color ?? null;
  }

  private async findLook(): Promise<PlayerCosmetics> {
    try {
      // The wardrobe is read at each call, so a replacement takes effect with the next load.
      // Because failures are caught here, `connectedCallback` always gets past its wait and the
      // spinner ends.
      return await PatternInput.wardrobe.resolvePlayerCosmetics();
    } catch (error) {
      console.warn("The player's look is not known", error);
      return {};
    }
  }

  private readonly handleClick = (event: Event): void => {
    event.preventDefault();
    // Elements further out get only the custom event, not the click itself. `composed` lets it
    // cross shadow roots.
    event.stopPropagation();
    this.dispatchEvent(new CustomEvent("pattern-input-click", { bubbles: true, composed: true }));
  };

  /** While the pattern loads, the stored choice decides, so that the width stays the same. */
  private get showsLabel(): boolean {
    // A color without a pattern also counts as a chosen look, so the label is not shown for it.
    const hasLook = this.isLoading
      ? new UserSettings().hasChosenLook()
      : this.pattern || this.selectedColor;
    return this.showSelectLabel && !hasLook;
  }

  /**
   * The size belongs to the host element, which the template does not cover. Without
   * `adaptiveSize`, the empty strings remove the inline sizes and leave the size to the style
   * sheets.
   */
  override updated(): void {
    const width = this.showsLabel ? "clamp(6.5rem, 28vw, 9.5rem)" : "3rem";
    this.style.width = this.adaptiveSize ? width : "";
    this.style.height = this.adaptiveSize ? "3rem" : "";
  }

  override render() {
    if (crazyGames.isOnCrazyGames()) return nothing;
    const hint = translate("territory_patterns.title");
    if (this.isLoading) {
      return html`
        <button id="pattern-input" type="button" class="pattern-input" aria-label=${hint} disabled>
          <span class="size-5 animate-spin rounded-full border-2 border-white/20 border-t-white"></span>
        </button>
      `;
    }
    return html`
      <button
        id="pattern-input"
        type="button"
        class="pattern-input"
        title=${hint}
        aria-label=${hint}
        @click=${this.handleClick}
      >
        ${
          this.showsLabel
            ? html`<span class="px-1 text-[10px] leading-tight font-black text-white">
              ${translate("territory_patterns.select_skin")}
            </span>`
            : PatternInput.wardrobe.renderPatternPreview(this.pattern, previewSize, previewSize)
        }
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "pattern-input": PatternInput;
  }
}
