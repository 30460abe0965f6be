const id = "canonical-lang-selector";

/** The one that holds the texts of the page. Nobody sees it. */
export function ensureCanonicalLangSelector(): void {
  if (document.getElementById(id)) return;
  const store = document.createElement("lang-selector");
  store.id = id;
  store.className = "sr-only";
  store.ariaHidden = "true";
  document.body.prepend(store);
}
