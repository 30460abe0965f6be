/*
 * Shows slotted content in a dialog above the page, or as a plain block when `inline`. `open` and
 * `close` flip `isModalOpen` and adjust the scroll lock at once. The update that follows draws or
 * removes the panel, and `updated` then moves the focus into the frame or gives it back through
 * `FocusReturn`. The close button, a click on the overlay and the back button all lead to `close`,
 * which calls `onClose`. The scroll lock is counted across frames, so each lock needs its own
 * unlock.
 */
import { css, html, LitElement, nothing, type PropertyValues } from "lit";
import { customElement, property, query, state } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";
import { closeOnBack } from "./closeOnBack";
import { FocusReturn } from "./FocusReturn";

/**
 * Matches what Tab can usually reach. `:disabled` also leaves out controls that a disabled
 * fieldset switches off.
 */
const tabStops =
  ":is(a[href], button, input, select, textarea, iframe, [tabindex]):not(:disabled, [tabindex='-1'])";

/**
 * The frame of a modal. Its content is outside of the shadow root, so that the styles of the page
 * apply to it.
 */
@customElement("o-modal")
export class OModal extends LitElement {
  /** How many open frames cover the page. It must not scroll while there are any. */
  private static openCount = 0;

  /**
   * Change it through `open` and `close`. Setting it directly would draw the frame without
   * counting it in `openCount`.
   */
  @state() isModalOpen = false;
  /** Makes the frame a part of the page, without an overlay and a button to close it. */
  @property({ type: Boolean }) inline = false;
  @property({ type: Boolean }) hideCloseButton = false;
  @property({ type: Boolean }) hideHeader = false;
  @property() override title = "";
  /** A CSS length. */
  @property() maxWidth = "";
  /** Called when the frame has closed. */
  onClose?: () => void;

  /**
   * Looked up anew on each access, and null while the frame is closed, since nothing is rendered
   * then.
   */
  @query(".panel") private readonly panel!: HTMLElement | null;
  @query(".close") private readonly closeButton!: HTMLElement | null;
  private readonly focusReturn = new FocusReturn();
  /**
   * Carries the place of the last press from `handlePress` to the click that follows it.
   */
  private pressBeganInside = false;

  constructor() {
    super();
    // An `inline` frame is part of the page, so it leaves the back button alone. The condition is
    // checked again after each update.
    closeOnBack(
      this,
      () => this.isModalOpen && !this.inline,
      () => this.close(),
    );
  }

  override connectedCallback(): void {
    super.connectedCallback();
    // In a match, the frame may be outside of the elements that have this class.
    this.classList.add("rtl-lang");
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    // Removing an open frame does not go through `close`, so its lock is released here. Otherwise
    // the count would stay too high and the page could not scroll. `onClose` is not called on this
    // path.
    if (this.isModalOpen && !this.inline) OModal.unlockScrolling();
    this.isModalOpen = false;
  }

  open(): void {
    // A second call must not lock again, because only one unlock would follow.
    if (this.isModalOpen) return;
    if (!this.inline) OModal.lockScrolling();
    this.isModalOpen = true;
  }

  close(): void {
    if (!this.isModalOpen) return;
    // Must come before `onClose`: a `BaseModal` answers that call by closing its frame again, and
    // the check above then ends the second call.
    this.isModalOpen = false;
    // `onClose` may open the frame again, which locks scrolling before the unlock below.
    this.onClose?.();
    // If `onClose` reopens the only frame, the count goes from 1 to 2 and back to 1, so the page
    // stays locked throughout.
    if (!this.inline) OModal.unlockScrolling();
  }

  private static lockScrolling(): void {
    OModal.openCount++;
    // Only the first frame sets the style. With two frames open, closing one lowers the count from
    // 2 to 1 and the page stays locked.
    if (OModal.openCount === 1) document.body.style.overflow = "hidden";
  }

  private static unlockScrolling(): void {
    // Below 0, the next lock would reach 0 instead of 1 and would not stop the scrolling.
    OModal.openCount = Math.max(0, OModal.openCount - 1);
    if (OModal.openCount === 0) document.body.style.overflow = "";
  }

  override updated(changed: PropertyValues<this>): void {
    // The map holds the value from before the first change since the last update. A frame that
    // closes and reopens in between has true on both sides, so its focus stays where it is.
    // Without an entry, the state is unchanged.
    const wasOpen = changed.has("isModalOpen")
      ? Boolean(changed.get("isModalOpen"))
      : this.isModalOpen;
    if (this.inline || wasOpen === this.isModalOpen) return;
    // Runs after the render, because the panel does not exist before it.
    if (this.isModalOpen) this.takeFocus();
    else this.focusReturn.restoreFrom(this);
  }

  private takeFocus(): void {
    this.focusReturn.remember();
    // The search covers the slotted content only. Without an `autofocus` element, the panel takes
    // the focus, which its `tabindex` of -1 allows.
    const first = this.querySelector<HTMLElement>("[autofocus]") ?? this.panel;
    first?.focus({ preventScroll: true });
  }

  /** Keeps Tab inside the frame, by a focus on its first (0) or last (-1) element. */
  private focusStop(index: 0 | -1): void {
    // The close button precedes the slot in the panel, so it is the first stop. Elements without a
    // box, such as those under `display: none`, cannot take the focus and are left out.
    const stops = [this.closeButton, ...this.querySelectorAll<HTMLElement>(tabStops)].filter(
      (stop) => stop !== null && stop.getClientRects().length > 0,
    );
    // Without any stop, `at` gives undefined and the panel takes the focus, so it still stays in
    // the frame.
    (stops.at(index) ?? this.panel)?.focus();
  }

  private readonly handlePress = (event: Event): void => {
    // `currentTarget` is the overlay, so a press on anything within it counts as inside, slotted
    // content included.
    this.pressBeganInside = event.target !== event.currentTarget;
  };

  private readonly handleClick = (event: Event): void => {
    // Selecting text beyond the panel's edge also ends in a click on the overlay.
    if (event.target === event.currentTarget && !this.pressBeganInside) this.close();
  };

  override render() {
    // Without a slot, the content stays in the document but is not shown. Each opening creates the
    // panel anew, which also starts its animation again.
    if (!this.isModalOpen) return nothing;
    const content = html`<section class="content"><slot></slot></section>`;
    if (this.inline) {
      return html`<div class="inline"><div class="panel">${this.renderTitle()}${content}</div></div>`;
    }
    // The two empty spans catch Tab at the edges: moving past the last stop reaches the second
    // span, which focuses the first stop, and moving back past the first reaches the last.
    return html`
      <div class="overlay" title="" @pointerdown=${this.handlePress} @click=${this.handleClick}>
        <span tabindex="0" @focus=${() => this.focusStop(-1)}></span>
        <div
          class="panel"
          style="--max-width: ${this.maxWidth || "100%"}"
          role="dialog"
          aria-modal="true"
          aria-label=${this.title || nothing}
          tabindex="-1"
        >
          ${
            this.hideCloseButton
              ? nothing
              : html`
                <button
                  class="close"
                  type="button"
                  aria-label=${translate("common.close")}
                  @click=${this.close}
                >
                  ✕
                </button>
              `
          }
          ${this.renderTitle()}${content}
        </div>
        <span tabindex="0" @focus=${() => this.focusStop(0)}></span>
      </div>
    `;
  }

  private renderTitle() {
    // `hideHeader` removes only the visible heading. The dialog still uses `title` as its label
    // for screen readers.
    return this.hideHeader || !this.title ? nothing : html`<h2 class="title">${this.title}</h2>`;
  }

  /**
   * `.close + .title` makes room for the button, so the title must directly follow it in the
   * panel. On wide screens, a `maxWidth` of 600px applies as it is, while 1200px is cut to 900px.
   */
  static override styles = css`
    :host {
      display: contents;
    }

    * {
      box-sizing: border-box;
    }

    .overlay {
      position: fixed;
      inset: 0;
      z-index: 9999;
      display: flex;
      align-items: center;
      justify-content: center;
      overflow: hidden;
      background: rgb(0 0 0 / 0.6);
      animation: appear var(--transition-duration-calm) var(--ease-settle);
    }

    .panel {
      position: relative;
      display: flex;
      flex-direction: column;
      width: 100%;
      max-width: var(--max-width);
      height: 100%;
      max-height: min(100dvh, 100svh);
      padding: env(safe-area-inset-top) env(safe-area-inset-right) env(safe-area-inset-bottom)
        env(safe-area-inset-left);
      background: linear-gradient(rgb(255 255 255 / 0.05), transparent 10rem), var(--color-glass);
      /* Makes the panel as bright as a page, in spite of the dark overlay. */
      backdrop-filter: blur(24px) saturate(1.6) brightness(2.5);
      outline: none;
      box-shadow: var(--shadow-panel);
      animation: rise var(--transition-duration-calm) var(--ease-settle);
    }

    .title {
      margin: 0;
      padding: 1rem 1.4rem;
      font-size: 1.5rem;
      font-weight: 700;
      line-height: 1.4;
      color: white;
      overflow-wrap: anywhere;
    }

    .close + .title {
      padding-inline-end: 4rem;
    }

    .close {
      position: absolute;
      inset-block-start: calc(0.7rem + env(safe-area-inset-top));
      inset-inline-end: calc(
        0.7rem + max(env(safe-area-inset-left), env(safe-area-inset-right))
      );
      z-index: 1;
      width: 2.75rem;
      height: 2.75rem;
      font: inherit;
      font-size: 1.125rem;
      color: rgb(255 255 255 / 0.7);
      cursor: pointer;
      background: transparent;
      border: 0;
      border-radius: 50%;
      transition: var(--transition-duration-quick);
    }

    .close:hover {
      color: white;
      background: rgb(255 255 255 / 0.1);
    }

    .close:focus-visible {
      outline: 2px solid var(--color-accent-bright);
    }

    .content {
      flex: 1;
      min-height: 0;
      overflow-y: auto;
      color: white;
      scrollbar-width: none;
    }

    .inline {
      width: 100%;
      height: 100%;
    }

    .inline .panel {
      max-width: none;
      max-height: none;
      padding: 0;
      background: none;
      backdrop-filter: none;
      box-shadow: none;
      animation: none;
    }

    @media (width >= 1024px) {
      .overlay .panel {
        width: 90%;
        min-width: 400px;
        max-width: min(900px, var(--max-width));
        height: auto;
        max-height: calc(100vh - 4rem);
        margin: 2rem;
        border: 1px solid rgb(255 255 255 / 0.1);
        border-radius: 1rem;
      }

      .content {
        padding: 1.4rem;
        scrollbar-width: auto;
      }

      .content::-webkit-scrollbar {
        width: 12px;
      }

      .content::-webkit-scrollbar-thumb {
        background: rgb(255 255 255 / 0.2);
        border-radius: 4px;
      }
    }

    @keyframes appear {
      from {
        opacity: 0;
      }
    }

    @keyframes rise {
      from {
        translate: 0 1rem;
      }
    }

    @media (prefers-reduced-motion: reduce) {
      .overlay,
      .panel {
        animation: none;
      }
    }
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "o-modal": OModal;
  }
}
