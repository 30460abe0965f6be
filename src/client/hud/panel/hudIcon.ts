import { html, type TemplateResult } from "lit";

/**
 * An icon from /images in the colour of the text around it. Screen readers don't know its
 * meaning, so it needs a label beside it.
 */
export function hudIcon(name: string, className = ""): TemplateResult {
  const picture = `url("/images/${name}.svg")`;
  return html`<span
    class="hud-icon ${className}"
    style="-webkit-mask-image: ${picture}; mask-image: ${picture}"
  ></span>`;
}
