import { LitElement } from "lit";

/** The attributes that `data-i18n-title` and its like fill. */
const markedAttributes = ["title", "alt", "aria-label", "placeholder"];

/** Brings everything that is on the page into one language. */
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
    // An element or a template's marker inside must survive.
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

/** Whatever looks a text up does so as it renders. */
function renderElements(root: ParentNode): void {
  for (const element of root.querySelectorAll("*")) {
    if (element instanceof LitElement) element.requestUpdate();
    if (element.shadowRoot) renderElements(element.shadowRoot);
  }
}
