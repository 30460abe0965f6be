import { html, type TemplateResult } from "lit";
import { customElement, property } from "lit/decorators.js";
import { BaseModal } from "../foundation/modal/BaseModal";

@customElement("demo-modal")
export class DemoModal extends BaseModal {
  @property() heading = "";
  @property({ attribute: false }) content?: TemplateResult;
  /** Stays open until it is told otherwise. */
  @property({ type: Boolean }) refusesToClose = false;

  override confirmBeforeClose(): boolean {
    return !this.refusesToClose;
  }

  override render() {
    return html`<o-modal .title=${this.heading}>${this.content}</o-modal>`;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "demo-modal": DemoModal;
  }
}
