import createPurifier, { type DOMPurify } from "dompurify";
import { emojiImageHost } from "../outsideHosts";
import { parseUrl } from "../parseUrl";

let purifier: DOMPurify | undefined;

/** Leaves of a message's markup only plain spans and the pictures of emoji. */
export function sanitizeEmojiHtml(markup: string): string {
  purifier ??= createEmojiPurifier();
  return purifier.sanitize(markup, {
    ALLOWED_TAGS: ["span", "img"],
    ALLOWED_ATTR: ["src", "alt", "class", "style"],
  });
}

/** A text that reads the same where markup is expected. */
export function escapeMarkup(text: string): string {
  return text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
}

function createEmojiPurifier(): DOMPurify {
  const purifier = createPurifier(window);
  // A pattern for addresses among the options would still let pictures in "data:" addresses pass.
  purifier.addHook("uponSanitizeAttribute", (_element, attribute) => {
    if (attribute.attrName === "src" && !isEmojiImage(attribute.attrValue)) {
      attribute.keepAttr = false;
    }
  });
  return purifier;
}

/** By the address that the browser would ask. The folder's name can end in a version. */
function isEmojiImage(address: string): boolean {
  const url = parseUrl(address);
  if (url?.origin !== `https://${emojiImageHost}`) return false;
  return /^\/gh\/twitter\/twemoji[@/]/.test(url.pathname);
}
