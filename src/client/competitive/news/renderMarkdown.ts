import createPurifier from "dompurify";
import { marked } from "marked";

/** Gives markup that is safe to put into the page, whatever the text holds. */
export async function renderMarkdown(text: string): Promise<string> {
  return createPurifier(window).sanitize(await marked(text), { USE_PROFILES: { html: true } });
}
