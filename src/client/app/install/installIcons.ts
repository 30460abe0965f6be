/*
 * Draws the line icons of the install screens as inline SVG. Each icon gives `lineIcon` its
 * drawing, grid size and stroke width, and the caller's classes set the displayed size and colour.
 */
import { html, svg, type TemplateResult } from "lit";

/** The icon of Safari's share button. */
export function renderShareIcon(classes: string) {
  return lineIcon(classes, 24, 1.75, svg`<path d="M8 9H5.5v12h13V9H16M12 15V2.5M8 6.5l4-4 4 4" />`);
}

export function renderRotatePhoneIcon(classes: string) {
  return lineIcon(
    classes,
    96,
    3,
    svg`
      <rect x="31" y="28" width="34" height="60" rx="6" />
      <path d="M48 70V46M39 55l9-9 9 9M48 80v.1" />
      <path opacity="0.55" d="M14 30a38 38 0 0 1 68 0M82 16v14H68" />
    `,
  );
}

function lineIcon(classes: string, size: number, stroke: number, drawing: TemplateResult) {
  // The stroke is measured in units of the grid, so it grows and shrinks with the icon.
  return html`
    <svg
      class=${classes}
      viewBox="0 0 ${size} ${size}"
      fill="none"
      stroke="currentColor"
      stroke-width=${stroke}
      stroke-linecap="round"
      stroke-linejoin="round"
      aria-hidden="true"
    >
      ${drawing}
    </svg>
  `;
}
