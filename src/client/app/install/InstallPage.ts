import { html, LitElement, type TemplateResult } from "lit";
import { staticAssetUrl } from "../../foundation/staticAssets";

/** Shown in a phone's browser instead of the game, which the player should install as an app. */
export abstract class InstallPage extends LitElement {
  override createRenderRoot(): this {
    return this;
  }

  protected abstract renderContent(): TemplateResult;

  override render() {
    return html`
      <div class="install-page">
        <img
          class="mb-4 w-56"
          src=${staticAssetUrl("/resources/images/QuellmarkLogoWhite.webp")}
          alt="Quellmark"
          draggable="false"
        />
        ${this.renderContent()}
      </div>
    `;
  }
}
