/**
 * Holds the home screen and every other page. It takes in what the page was written with, so
 * it must be defined only after that was read.
 */
export class MainLayout extends HTMLElement {
  connectedCallback(): void {
    if (this.querySelector(":scope > main")) return;
    const main = document.createElement("main");
    main.append(...this.childNodes);
    this.append(main);
  }
}

customElements.define("main-layout", MainLayout);

declare global {
  interface HTMLElementTagNameMap {
    "main-layout": MainLayout;
  }
}
