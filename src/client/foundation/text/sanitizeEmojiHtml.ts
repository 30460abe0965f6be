import createPurifier, { type DOMPurify } from "dompurify";
import { emojiImageHost } from "../outsideHosts";

const emojiImages = `https://${emojiImageHost}/gh/twitter/twemoji`;

let purifier: DOMPurify | undefined;

/** Leaves of a message's markup only plain spans and the pictures of emoji. */
export function sanitizeEmojiHtml(markup: string): string {
  purifier ??= createEmojiPurifier();
  return purifier.sanitize(markup, {
    ALLOWED_TAGS: ["span", "img"],
    ALLOWED_ATTR: ["src", "alt", "class", "style"],
  });
}

function createEmojiPurifier(): DOMPurify {
  const purifier = createPurifier(window);
  // A pattern for addresses among the options would still let pictures in "data:" addresses pass.
  purifier.addHook("uponSanitizeAttribute", (_element, attribute) => {
    if (attribute.attrName === "src" && !attribute.attrValue.startsWith(emojiImages)) {
      attribute.keepAttr = false;
    }
  });
  return purifier;
}
