import createPurifier from "dompurify";
import { marked } from "marked";

/** Returns HTML that is safe to insert into the page, whatever the text contains. */
export async function renderMarkdown(text: string): Promise<string> {
  return createPurifier(window).sanitize(await marked(text), { USE_PROFILES: { html: true } });
}
