/** The tags of all elements that are of a kind. */
export type TagOf<Kind> = {
  [Tag in keyof HTMLElementTagNameMap]: HTMLElementTagNameMap[Tag] extends Kind ? Tag : never;
}[keyof HTMLElementTagNameMap];

/**
 * The element of a tag, with all that its class offers. Null until its code has come, also where
 * the page keeps a place for it.
 */
export function findElement<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
): HTMLElementTagNameMap[Tag] | null {
  return document.querySelector<HTMLElementTagNameMap[Tag]>(`${tag}:defined`);
}
