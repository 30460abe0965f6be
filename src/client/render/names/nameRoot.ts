const ROOT_CLASS = "map-name-layer-root";

/** What holds all names. It hangs over the map, and one transform moves them together. */
export function createNameRoot(): HTMLElement {
  const root = document.createElement("div");
  root.className = ROOT_CLASS;
  root.lang = "en";
  root.dir = "ltr";
  document.body.append(root);
  return root;
}

/** Clears what is left of a match whose page has moved on. */
export function removeMapNameLayers(): void {
  for (const root of document.querySelectorAll(`.${ROOT_CLASS}`)) root.remove();
}
