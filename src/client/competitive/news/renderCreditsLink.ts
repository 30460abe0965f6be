import { html } from "lit";
import { findElement } from "../../foundation/page/findElement";
import { translate } from "../../foundation/text/translate";

/** The link at the end of the news and the help page. */
export function renderCreditsLink() {
  return html`
    <button type="button" class="mt-6 min-h-11 self-start text-accent-bright underline hover:text-white" @click=${openCredits}>
      ${translate("news.credits")}
    </button>
  `;
}

async function openCredits(): Promise<void> {
  await import("./CreditsModal");
  const modal = findElement("credits-modal");
  await modal?.updateComplete;
  modal?.open();
}
