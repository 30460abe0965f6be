/*
 * Fills the frame of `InstallPage` with numbered steps for adding the page to the home screen,
 * followed by two closing notes. The base class calls `renderContent` while it renders.
 */
import { html, nothing } from "lit";
import { customElement } from "lit/decorators.js";
import { localNumber } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { InstallPage } from "./InstallPage";
import { renderShareIcon } from "./installIcons";

/** Explains how to add this page to the home screen of an iPhone, where it runs as an app. */
@customElement("ios-install-page")
export class IosInstallPage extends InstallPage {
  protected override renderContent() {
    // `as const` keeps the steps as the literals 1, 2 and 3, so step 2 gives exactly the key
    // `ios_install_page.a2hs_step_2`, which the compiler can check. A further step needs both an
    // entry in this list and a text. Only step 1 shows the share icon.
    return html`
      <h1 class="text-2xl font-bold text-white">${translate("ios_install_page.title")}</h1>
      <p>${translate("ios_install_page.body")}</p>
      <section class="app-section-card w-full">
        <h2 class="mb-4 font-bold text-white">${translate("ios_install_page.a2hs_heading")}</h2>
        <ol class="flex flex-col gap-4 text-start">
          ${([1, 2, 3] as const).map(
            (step) => html`
              <li class="flex items-center gap-3">
                <span class="install-step">${localNumber(step)}</span>
                <span class="min-w-0">
                  ${translate(`ios_install_page.a2hs_step_${step}`)}
                  ${step === 1 ? renderShareIcon("inline size-5 text-blue-300") : nothing}
                </span>
              </li>
            `,
          )}
        </ol>
      </section>
      <p class="font-bold text-white">${translate("ios_install_page.open_from_icon_hint")}</p>
      <p class="text-sm text-ink-quiet">${translate("ios_install_page.store_note")}</p>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "ios-install-page": IosInstallPage;
  }
}
