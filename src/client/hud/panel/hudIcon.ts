import { html, type TemplateResult } from "lit";

/**
 * A picture from /images as a sign in the colour of the text around it. Whoever cannot see it
 * needs a label beside it.
 */
export function hudIcon(name: string, className = ""): TemplateResult {
  const picture = `url("/images/${name}.svg")`;
  return html`<span
    class="hud-icon ${className}"
    style="-webkit-mask-image: ${picture}; mask-image: ${picture}"
  ></span>`;
}
