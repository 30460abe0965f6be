import { html, LitElement, type TemplateResult } from "lit";
import { staticAssetUrl } from "../../foundation/staticAssets";

/** Where a phone's browser ends, because the game is to be played in the app. */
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
