/*
 * Provides a modal for the showcase whose heading, content and behavior are set from outside
 * through its properties.
 */
import { html, type TemplateResult } from "lit";
import { customElement, property } from "lit/decorators.js";
import { BaseModal } from "../kit/modal/BaseModal";

/**
 * While loading is set, render shows one spinner in each of these colors in place of the content.
 */
const spinnerColors = ["blue", "green", "yellow", "white"] as const;

@customElement("demo-modal")
export class DemoModal extends BaseModal {
  @property() heading = "";
  /**
   * A template can't be written as an attribute, so it is set as a property only.
   */
  @property({ attribute: false }) content?: TemplateResult;
  @property({ type: Boolean }) loading = false;
  /** Keeps the modal open until this is false. */
  @property({ type: Boolean }) refusesToClose = false;

  override confirmBeforeClose(): boolean {
    return !this.refusesToClose;
  }

  override render() {
    return html`
      <o-modal .title=${this.heading}>
        ${this.loading ? spinnerColors.map((color) => this.renderLoadingSpinner(this.heading, color)) : this.content}
      </o-modal>
    `;
  }
}
