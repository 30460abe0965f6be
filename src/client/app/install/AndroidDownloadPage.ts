/*
 * Offers the Android package for download, with a title, a short text and a hint around the link.
 * `InstallPage` draws the logo and the frame and calls `renderContent` from its own `render`, so
 * this class supplies only the inner part.
 */
import { html } from "lit";
import { customElement } from "lit/decorators.js";
import { staticAssetUrl } from "../../foundation/staticAssets";
import { translate } from "../../foundation/text/translate";
import { InstallPage } from "./InstallPage";

@customElement("android-download-page")
export class AndroidDownloadPage extends InstallPage {
  protected override renderContent() {
    return html`
      <h1 class="text-2xl font-bold text-white">${translate("android_download_page.title")}</h1>
      <p>${translate("android_download_page.body")}</p>
      <a
        class="app-primary-cta my-2 min-h-14 bg-green-700 text-lg text-white hover:bg-green-600"
        href=${staticAssetUrl("/android/Quellmark.apk")}
      >
        ${translate("android_download_page.download_cta")}
      </a>
      <p class="text-sm text-ink-quiet">${translate("android_download_page.hint")}</p>
    `;
  }
}

/**
 * Lets `querySelector` and `createElement` return the right class for this tag.
 */
declare global {
  interface HTMLElementTagNameMap {
    "android-download-page": AndroidDownloadPage;
  }
}
