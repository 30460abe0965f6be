import { LitElement } from "lit";

/** Attributes that are filled from `data-i18n-title`, `data-i18n-alt` and so on. */
const markedAttributes = ["title", "alt", "aria-label", "placeholder"];

/** Shows the whole page in the given language. */
export function translatePage(language: string, textOf: (key: string) => string): void {
  const isPersian = language === "fa";
  const root = document.documentElement;
  document.title = textOf("main.title");
  root.lang = language === "debug" ? "en" : language;
  root.dir = isPersian ? "rtl" : "ltr";
  for (const id of ["locale-rtl-root", "sidebar-menu"]) {
    document.getElementById(id)?.classList.toggle("rtl-lang", isPersian);
  }
  translateMarkedElements(textOf);
  queueMicrotask(() => renderElements(document));
}

function translateMarkedElements(textOf: (key: string) => string): void {
  for (const element of document.querySelectorAll("[data-i18n]")) {
    // Setting the text would delete child elements and Lit's marker comments.
    if ([...element.childNodes].every((child) => child.nodeType === Node.TEXT_NODE)) {
      element.textContent = textOf(element.getAttribute("data-i18n")!);
    }
  }
  for (const name of markedAttributes) {
    const marker = `data-i18n-${name}`;
    for (const element of document.querySelectorAll(`[${marker}]`)) {
      element.setAttribute(name, textOf(element.getAttribute(marker)!));
    }
  }
}

/** Lit elements look their texts up while they render, so all of them must render again. */
function renderElements(root: ParentNode): void {
  for (const element of root.querySelectorAll("*")) {
    if (element instanceof LitElement) element.requestUpdate();
    if (element.shadowRoot) renderElements(element.shadowRoot);
  }
}
