import createPurifier, { type DOMPurify } from "dompurify";
import { emojiImageHost } from "../outsideHosts";
import { parseUrl } from "../parseUrl";

let purifier: DOMPurify | undefined;

/** Removes everything but spans and emoji pictures from a message's HTML. */
export function sanitizeEmojiHtml(markup: string): string {
  purifier ??= createEmojiPurifier();
  return purifier.sanitize(markup, {
    ALLOWED_TAGS: ["span", "img"],
    ALLOWED_ATTR: ["src", "alt", "class", "style"],
  });
}

/** Makes a plain text safe to insert into HTML. */
export function escapeMarkup(text: string): string {
  return text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
}

function createEmojiPurifier(): DOMPurify {
  const purifier = createPurifier(window);
  // DOMPurify's own option for allowed URLs would still accept pictures with "data:" URLs.
  purifier.addHook("uponSanitizeAttribute", (_element, attribute) => {
    if (attribute.attrName === "src" && !isEmojiImage(attribute.attrValue)) {
      attribute.keepAttr = false;
    }
  });
  return purifier;
}

/** The name of the folder may end in a version, for example "twemoji@14.0.2". */
function isEmojiImage(src: string): boolean {
  const url = parseUrl(src);
  if (url?.origin !== `https://${emojiImageHost}`) return false;
  return /^\/gh\/twitter\/twemoji[@/]/.test(url.pathname);
}
