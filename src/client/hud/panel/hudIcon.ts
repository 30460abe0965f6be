import { html, type TemplateResult } from "lit";
import { preloadImages } from "../../kit/preloadImages";

const urlOf = (name: string) => `/images/${name}.svg`;

/**
 * An icon from /images in the colour of the text around it. Screen readers don't know its
 * meaning, so it needs a label beside it.
 */
export function hudIcon(name: string, className = ""): TemplateResult {
  const picture = `url("${urlOf(name)}")`;
  return html`<span
    class="hud-icon ${className}"
    style="-webkit-mask-image: ${picture}; mask-image: ${picture}"
  ></span>`;
}

/**
 * For panels that appear during a match. If the network fails at that moment, the browser does not
 * try again, and the icons would be missing for the whole match.
 */
export function preloadHudIcons(names: readonly string[]): void {
  preloadImages(names.map(urlOf));
}
