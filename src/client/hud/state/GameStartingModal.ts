import { html, LitElement, type TemplateResult } from "lit";
import { customElement, state } from "lit/decorators.js";
import { duskwardUrl } from "../../foundation/outsideHosts";
import { staticAssetUrl } from "../../foundation/staticAssets";
import { translate } from "../../foundation/text/translate";

/** The card that players see while a match or the tutorial loads, until the map is drawn. */
@customElement("game-starting-modal")
export class GameStartingModal extends LitElement {
  @state() isVisible = false;

  override createRenderRoot(): this {
    return this;
  }

  show(): void {
    this.isVisible = true;
  }

  hide(): void {
    this.isVisible = false;
  }

  override render(): TemplateResult {
    const fade = "transition-[opacity,translate,visibility] duration-300";
    // While the card fades, players can already click on the map below.
    const isShown = this.isVisible ? "" : "pointer-events-none invisible opacity-0";
    // No blur while the card fades, because it would slow down the first frames of the map.
    const blur = this.isVisible ? "backdrop-blur-xs" : "";
    return html`
      <div class="fixed inset-0 z-[9998] bg-black/50 ${blur} ${fade} ${isShown}"></div>
      <div
        role="status"
        class="rtl-lang fixed top-1/2 left-1/2 z-[9998] flex w-[300px] -translate-x-1/2 flex-col
          items-center gap-2 rounded-2xl border border-white/10 bg-card p-6 text-center
          shadow-panel ${fade} ${isShown} ${this.isVisible ? "-translate-y-1/2" : "-translate-y-[48%]"}"
      >
        <img
          class="size-16"
          src=${staticAssetUrl("/resources/images/QuellmarkLoadingMark.webp")}
          alt=""
        />
        <h2 class="text-2xl font-bold text-white" dir="ltr">Quellmark</h2>
        <p class="text-xs text-balance text-ink-quiet">${translate("game_starting_modal.code_license")}</p>
        <p class="my-2 w-full rounded-xl bg-black/35 px-4 py-3 font-bold text-ink-strong">
          ${translate("game_starting_modal.title")}
        </p>
        ${renderCredit()}
      </div>
    `;
  }
}

/** The name is not in the language files, because `translate` would replace it by this game's. */
function renderCredit(): TemplateResult {
  const name = "Duskward";
  const look = "text-xs text-ink-quiet/70";
  if (!duskwardUrl) return html`<span class=${look}>${name}</span>`;
  return html`
    <a class="${look} hover:text-white" href=${duskwardUrl} target="_blank" rel="noopener noreferrer">
      ${name}
    </a>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "game-starting-modal": GameStartingModal;
  }
}
