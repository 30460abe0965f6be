/*
 * Holds the line drawings of the help page as SVG fragments and wraps them for display. `helpIcon`
 * passes a drawing to the shared `lineIcon` frame, while `mouseGlyph` draws its own frame, a
 * mouse, and adds the marked part.
 */
import { html, svg, type TemplateResult } from "lit";
import { lineIcon } from "../kit/icons";

/**
 * These use the `svg` tag because fragments parsed by `html` would not become SVG elements.
 */
const drawings = {
  video: svg`<path d="M6.5 4.5l13 7.5-13 7.5z" />`,
  warning: svg`<path d="M12 4L2.5 20h19zM12 10v4.5M12 17.3v.1" />`,
  keyboard: svg`<path d="M2.5 6h19v12h-19zM6.5 10h.1M10.5 10h.1M14.5 10h.1M17.8 10h.1M8 14.3h8" />`,
  panels: svg`<path d="M3.5 4.5h17v15h-17zM3.5 9.5h17M9.5 9.5v10" />`,
  radial: svg`<circle cx="12" cy="12" r="9" /><circle cx="12" cy="12" r="3.5" />`,
  info: svg`<circle cx="12" cy="12" r="9" /><path d="M12 11v5.5M12 7.5v.1" />`,
  building: svg`<path d="M5 20.5v-16h9v16M14 10h5v10.5M3 20.5h18M8.5 8.5h2M8.5 12.5h2M8.5 16.5h2" />`,
  person: svg`<circle cx="12" cy="8" r="4" /><path d="M4.5 20.5c0-4 3-6.5 7.5-6.5s7.5 2.5 7.5 6.5" />`,
} as const;

/**
 * Derived from the table, so a new drawing is a valid name at once.
 */
export type HelpIcon = keyof typeof drawings;

export function helpIcon(name: HelpIcon): TemplateResult {
  return lineIcon(drawings[name], "size-5 shrink-0 text-accent-bright");
}

/**
 * The coordinates must fit the mouse below. The left button starts at its edge, x = 7, follows the
 * corner radius of 5 to the middle, x = 12, and ends at the dividing line, y = 9.5.
 */
const markedParts = {
  left: svg`<path fill="currentColor" d="M7 9.5V8a5 5 0 0 1 5-5v6.5z" />`,
  wheel: svg`<path stroke-width="3.5" d="M12 6.5v1.5" />`,
} as const;

/** A picture of a mouse with one part highlighted. */
export function mouseGlyph(part: keyof typeof markedParts): TemplateResult {
  return html`
    <svg
      class="inline size-8"
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      stroke-width="1.5"
      stroke-linecap="round"
      aria-hidden="true"
    >
      <rect x="7" y="3" width="10" height="18" rx="5" />
      <path d="M7 9.5h10" />
      ${markedParts[part]}
    </svg>
  `;
}
