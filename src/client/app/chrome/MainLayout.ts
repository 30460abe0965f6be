/**
 * Puts the home screen and all other pages into a `<main>`. It must be defined only after the
 * browser has parsed `index.html`, or later pages stay outside.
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
