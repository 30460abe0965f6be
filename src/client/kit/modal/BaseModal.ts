import { html, LitElement, nothing, type TemplateResult } from "lit";
import { property, query, state } from "lit/decorators.js";
import { installFocusScrollIntoView } from "../../foundation/platform/installFocusScrollIntoView";
import { showPage } from "../../foundation/showPage";
import { translate } from "../../foundation/text/translate";
import { FocusReturn } from "./FocusReturn";
import type { OModal } from "./OModal";
import { type ModalHeaderOptions, renderModalHeader } from "./renderModalHeader";
import "./OModal";

export interface CloseOptions {
  /** False when another page replaces this one. */
  restorePlayPage?: boolean;
}

const spinnerColors = {
  blue: "border-blue-500/30 border-t-blue-500",
  green: "border-green-500/30 border-t-green-500",
  yellow: "border-yellow-500/30 border-t-yellow-500",
  white: "border-white/20 border-t-white",
} as const;

/**
 * The base of all pages except the home screen. The router shows `inline` pages. Others open in
 * a frame above everything else.
 */
export abstract class BaseModal extends LitElement {
  @state() isModalOpen = false;
  @property({ type: Boolean }) inline = false;
  @query("o-modal") protected readonly modalEl!: OModal | null;

  protected readonly modalContainerClass = "modal-container";
  /** The page that opens when this one closes, if it is `inline`. */
  protected readonly pageBehind: string = "page-play";
  /** True for large pages that few players open. They render only while they are open. */
  protected readonly rendersOnlyWhenOpen: boolean = false;
  private stopFocusScrolling?: () => void;
  private readonly focusReturn = new FocusReturn();

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    if (this.inline) this.stopFocusScrolling = installFocusScrollIntoView(this);
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.stopFocusScrolling?.();
    this.stopFocusScrolling = undefined;
    this.unregisterEscapeHandler();
  }

  protected override shouldUpdate(): boolean {
    return this.isModalOpen || !this.inline || !this.rendersOnlyWhenOpen;
  }

  override firstUpdated(): void {
    if (!this.modalEl) return;
    this.modalEl.onClose = this.handleFrameClose;
    this.modalEl.addEventListener("keydown", (event) => {
      if (event.key !== "Escape") return;
      // Otherwise, the page below the frame would close, too.
      event.stopPropagation();
      this.handleKeyDown(event);
    });
  }

  /** Called when the page opens, to load its content. */
  protected onOpen(): void {}

  /** Called when the page closes, to reset it. `inline` pages may get two calls for one close. */
  protected onClose(): void {}

  /** Returning false keeps the page open, however the player tried to close it. */
  confirmBeforeClose(): boolean {
    return true;
  }

  open(): void {
    if (this.inline && this.isHidden() && window.showPage) {
      // The router makes the page visible and calls `open` again.
      showPage(this.id || this.localName);
      return;
    }
    this.registerEscapeHandler();
    if (this.inline) {
      this.style.pointerEvents = "auto";
      void this.takeFocus();
    }
    this.onOpen();
    if (!this.inline) this.modalEl?.open();
  }

  close({ restorePlayPage = true }: CloseOptions = {}): void {
    this.unregisterEscapeHandler();
    this.onClose();
    if (this.inline) {
      this.style.pointerEvents = "none";
      if (restorePlayPage) {
        // A page that only made room for another one keeps its place, for when the player returns.
        this.querySelector(".app-page-scroll")?.scrollTo(0, 0);
        showPage(this.pageBehind);
        this.focusReturn.restoreFrom(this);
      }
    } else {
      this.modalEl?.close();
    }
  }

  /** Focuses the title, so that screen readers announce the new page. */
  private async takeFocus(): Promise<void> {
    this.focusReturn.remember();
    // Some pages render only once they are open.
    await this.updateComplete;
    this.querySelector<HTMLElement>("h1[tabindex]")?.focus({ preventScroll: true });
  }

  private isHidden(): boolean {
    return this.classList.contains("hidden") || this.style.display === "none";
  }

  protected registerEscapeHandler(): void {
    this.isModalOpen = true;
    window.addEventListener("keydown", this.handleKeyDown);
  }

  protected unregisterEscapeHandler(): void {
    this.isModalOpen = false;
    window.removeEventListener("keydown", this.handleKeyDown);
  }

  private readonly handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key !== "Escape" || !this.isModalOpen) return;
    event.preventDefault();
    if (this.confirmBeforeClose()) this.close();
  };

  private readonly handleFrameClose = (): void => {
    if (!this.isModalOpen) return;
    if (this.confirmBeforeClose()) this.close();
    else this.modalEl?.open();
  };

  protected safeRequestUpdate(): void {
    if (this.isConnected) this.requestUpdate();
  }

  /** Renders a header and the content below it, in a frame unless the page is `inline`. */
  protected renderPage(
    header: ModalHeaderOptions,
    content: TemplateResult,
    frame: { id?: string; title?: string } = {},
  ): TemplateResult {
    const page = html`
      <div class=${this.modalContainerClass}>
        ${renderModalHeader({
          onBack: () => this.close(),
          ariaLabel: translate("common.back"),
          ...header,
        })}
        ${content}
      </div>
    `;
    if (this.inline) return page;
    const { id = nothing, title = header.title ?? "" } = frame;
    return html`<o-modal id=${id} .title=${title} hideHeader hideCloseButton>${page}</o-modal>`;
  }

  protected renderLoadingSpinner(message?: string, color: keyof typeof spinnerColors = "blue") {
    return html`
      <div
        class="flex min-h-[400px] flex-col items-center justify-center gap-4 p-12 text-center"
        role="status"
      >
        <div class="size-12 animate-spin rounded-full border-4 ${spinnerColors[color]}"></div>
        ${
          message
            ? html`<p class="animate-pulse font-medium tracking-wide text-white/60">${message}</p>`
            : nothing
        }
      </div>
    `;
  }
}
