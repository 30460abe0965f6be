/*
 * Keeps a button's picture in step with the chosen flag. When connected, the element reads the
 * stored flag and sends it out as a flag-change event; later events of that name on the window
 * replace its own copy. Lit renders only the button with an empty preview, and the picture is put
 * into it by hand after the update.
 */
import { html, LitElement } from "lit";
import { customElement, property, query, state } from "lit/decorators.js";
import { FlagCodeSchema } from "../../../../protocol/cosmetics/cosmetics";
import { getCosmetics } from "../../../api/cosmetics/catalogCache";
import { translate } from "../../../foundation/text/translate";
import { onWindow } from "../../../kit/pageListeners";
import { renderPlayerFlag } from "../../../render/names/renderPlayerFlag";
import { flagUrl, noFlag, showNoFlag } from "./flagGrid";
import { dispatchFlagChange, storedFlag } from "./selectedFlag";

/** A button with the player's flag. A click sends an event, which opens the flags in the store. */
@customElement("flag-input")
export class FlagInput extends LitElement {
  /** Shows a text instead of the flag as long as the player has none. */
  @property({ attribute: "show-select-label", type: Boolean }) showSelectLabel = false;
  @state() private flag = "";
  /**
   * Null while the label is shown, because the preview is then not rendered.
   */
  @query("#flag-preview") private readonly preview!: HTMLElement | null;

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    // The flag must be read first, since the event carries this field.
    this.flag = this.getStoredFlag();
    this.dispatchFlagEvent();
  }

  isDefaultFlagValue(value: string | undefined): boolean {
    return !value || value === noFlag;
  }

  getCurrentFlag(): string {
    return this.flag;
  }

  getStoredFlag(): string {
    return storedFlag();
  }

  dispatchFlagEvent(): void {
    dispatchFlagChange(this, this.flag);
  }

  private readonly onInputClick = (event: Event): void => {
    // The click itself goes no further, so elements around the button receive only
    // flag-input-click.
    event.preventDefault();
    event.stopPropagation();
    this.dispatchEvent(new CustomEvent("flag-input-click", { bubbles: true, composed: true }));
  };

  @onWindow("flag-change")
  updateFlag({ detail }: WindowEventMap["flag-change"]): void {
    // A code that the schema rejects, or a missing one, leaves the current flag in place.
    const flag = FlagCodeSchema.safeParse(detail.flag);
    if (flag.success && flag.data !== undefined) this.flag = flag.data;
  }

  private get showsLabel(): boolean {
    return this.showSelectLabel && this.isDefaultFlagValue(this.flag);
  }

  override updated(): void {
    const { flag, preview } = this;
    if (!preview) return;
    // The template leaves the preview empty, so Lit does not remove what was added here. Without
    // this, a second flag would appear beside the first.
    preview.replaceChildren();
    if (flag.startsWith("!")) {
      void getCosmetics().then((cosmetics) => {
        // The flag may have changed while the cosmetics were loading. A late answer for the old
        // one must not be drawn over the new one.
        if (this.flag === flag) renderPlayerFlag(flag, preview, cosmetics);
      });
      return;
    }
    const picture = document.createElement("img");
    picture.addEventListener("error", showNoFlag);
    // An empty flag becomes "xx", which gives /flags/xx.svg.
    Object.assign(picture, { src: flagUrl(flag || noFlag), alt: "", draggable: false });
    picture.className = "size-full object-cover";
    preview.append(picture);
  }

  override render() {
    const title = translate(this.showsLabel ? "flag_input.title" : "flag_input.button_title");
    return html`
      <button
        id="flag-input"
        type="button"
        class="flag-input"
        title=${title}
        aria-label=${title}
        @click=${this.onInputClick}
      >
        ${
          this.showsLabel
            ? html`<span class="px-1 text-[10px] leading-tight font-black text-white">${title}</span>`
            : html`<span id="flag-preview" class="block size-full"></span>`
        }
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "flag-input": FlagInput;
  }
}
