const id = "canonical-lang-selector";

/** Adds the hidden element that holds the texts of the page. */
export function ensureCanonicalLangSelector(): void {
  if (document.getElementById(id)) return;
  const selector = document.createElement("lang-selector");
  selector.id = id;
  selector.className = "sr-only";
  selector.ariaHidden = "true";
  document.body.prepend(selector);
}
