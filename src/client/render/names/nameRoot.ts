const ROOT_CLASS = "map-name-layer-root";

/** Creates the element that contains all names, so that one transform moves them together. */
export function createNameRoot(): HTMLElement {
  const root = document.createElement("div");
  root.className = ROOT_CLASS;
  root.lang = "en";
  root.dir = "ltr";
  document.body.append(root);
  return root;
}

/** Removes all names from the page, before it leaves a match for another one. */
export function removeMapNameLayers(): void {
  for (const root of document.querySelectorAll(`.${ROOT_CLASS}`)) root.remove();
}
