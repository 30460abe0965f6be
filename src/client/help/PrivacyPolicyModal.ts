/*
 * Renders the privacy policy as one scrolled page: the translated paragraphs in the order of their
 * list, then a footer note below a line. It keeps no state of its own.
 */
import { html } from "lit";
import { customElement } from "lit/decorators.js";
import type { TextKeyPart } from "../foundation/text/textKeys";
import { translate } from "../foundation/text/translate";
import { BaseModal } from "../kit/modal/BaseModal";

/**
 * The order here is the order on the page. `as const` keeps the literal names, so the compiler can
 * check that a text exists for each; a plain string array would not fit the parameter of `text`.
 */
const paragraphs = [
  "p01",
  "p02",
  "p03",
  "p04",
  "p05",
  "p06",
  "p07",
  "p08",
  "p09",
  "p10",
  "p11",
  "p12",
] as const;

/** Players open this page from the account page, before they sign in. */
@customElement("privacy-policy-modal")
export class PrivacyPolicyModal extends BaseModal {
  protected override readonly pageBehind = "page-account";

  override render() {
    const content = html`
      <div
        class="app-page-scroll prose min-h-0 flex-1 overflow-y-auto p-4 text-sm leading-relaxed
          lg:p-6"
      >
        ${paragraphs.map((key) => html`<p class="mb-4">${text(key)}</p>`)}
        <p class="border-t border-white/10 pt-4 text-xs text-white/50">${text("footer_note")}</p>
      </div>
    `;
    return this.renderPage({ title: text("title") }, content, {
      id: "privacyPolicyModal",
      title: "",
    });
  }
}

/**
 * Adds the prefix, so `text("p01")` looks up "privacy_policy_modal.p01".
 */
function text(key: TextKeyPart<"privacy_policy_modal.">): string {
  return translate(`privacy_policy_modal.${key}`);
}

declare global {
  interface HTMLElementTagNameMap {
    "privacy-policy-modal": PrivacyPolicyModal;
  }
}
