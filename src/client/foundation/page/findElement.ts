/** The tag names of all elements whose class extends `Kind`. */
export type TagOf<Kind> = {
  [Tag in keyof HTMLElementTagNameMap]: HTMLElementTagNameMap[Tag] extends Kind ? Tag : never;
}[keyof HTMLElementTagNameMap];

/**
 * The page's element with this tag name. Null until the code of its class is loaded, even if the
 * tag is already in the page.
 */
export function findElement<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
): HTMLElementTagNameMap[Tag] | null {
  return document.querySelector<HTMLElementTagNameMap[Tag]>(`${tag}:defined`);
}
