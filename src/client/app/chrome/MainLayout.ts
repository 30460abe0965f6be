/**
 * Holds the home screen and every other page. It takes in what the page was written with, so
 * it must be defined only after that was read.
 */
export class MainLayout extends HTMLElement {
  private column?: HTMLElement;

  connectedCallback(): void {
    this.ensureChrome();
    this.fitColumn(window.currentPageId);
    window.addEventListener("showPage", this.handlePage);
  }

  disconnectedCallback(): void {
    window.removeEventListener("showPage", this.handlePage);
  }

  private ensureChrome(): void {
    if (this.column) return;
    const main = document.createElement("main");
    this.column = document.createElement("div");
    this.column.className = "layout-column";
    this.column.append(...this.childNodes);
    main.append(this.column);
    this.append(main);
  }

  private readonly handlePage = ({ detail }: WindowEventMap["showPage"]): void => {
    this.fitColumn(detail);
  };

  /** The home screen takes all the room there is. What one reads has narrow lines. */
  private fitColumn(pageId = "page-play"): void {
    this.column?.classList.toggle("narrow", pageId !== "page-play");
  }
}

customElements.define("main-layout", MainLayout);

declare global {
  interface HTMLElementTagNameMap {
    "main-layout": MainLayout;
  }
}
