/*
 * Shows a modal dialog with two choices and hands the chosen page to a callback. The owner sets
 * `onChoose` and calls open(). A choice closes the dialog and then calls back, while cancelling
 * only closes it.
 */
import { html, LitElement } from "lit";
import { customElement, property, query } from "lit/decorators.js";
import { translate } from "../../foundation/text/translate";

type LobbyPage = "page-host-lobby" | "page-join-lobby";

/** Asks whether the player wants to create a private lobby or to join one. */
@customElement("private-lobby-chooser")
export class PrivateLobbyChooser extends LitElement {
  @property({ attribute: false }) onChoose?: (page: LobbyPage) => void;
  @query("dialog") private readonly dialog!: HTMLDialogElement;

  /**
   * Renders into the element itself instead of a shadow root, so the page's style sheets reach the
   * dialog.
   */
  override createRenderRoot(): this {
    return this;
  }

  open(): void {
    // The player may have changed the language since the last update.
    this.requestUpdate();
    // Needs the first render to be done, because the query finds no dialog before it.
    this.dialog.showModal();
  }

  private readonly close = (): void => this.dialog.close();

  private choose(page: LobbyPage): void {
    // Closes first, so that the callback can open a page without a modal dialog on top.
    this.close();
    this.onChoose?.(page);
  }

  override render() {
    const title = translate("home_rail.private_chooser_title");
    // A click on the backdrop has the dialog itself as its target and closes it. A click in the
    // panel has an element inside as its target.
    return html`
      <dialog
        class="home-chooser"
        aria-label=${title}
        @click=${(event: MouseEvent) => {
          if (event.target === event.currentTarget) this.close();
        }}
      >
        <div class="home-chooser-panel" dir=${document.documentElement.dir || "ltr"}>
          <h2 class="text-center text-xl font-bold text-white">${title}</h2>
          <button type="button" class="home-play" @click=${() => this.choose("page-host-lobby")}>
            ${translate("home_rail.private_create")}
          </button>
          <button
            type="button"
            class="home-play secondary"
            @click=${() => this.choose("page-join-lobby")}
          >
            ${translate("home_rail.private_join")}
          </button>
          <button
            type="button"
            class="min-h-11 text-ink-quiet hover:text-white"
            @click=${this.close}
          >
            ${translate("common.cancel")}
          </button>
        </div>
      </dialog>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "private-lobby-chooser": PrivateLobbyChooser;
  }
}
