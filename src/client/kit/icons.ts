/*
 * Holds line drawings as SVG fragments and wraps them in one common frame. `icon` looks a drawing
 * up by its name and passes it to `lineIcon`, which adds the view box, the stroke and the classes.
 * The fragments therefore carry shapes only, and a drawing from elsewhere gets the same look by
 * going to `lineIcon` directly.
 */
import { html, svg, type TemplateResult } from "lit";

/** Drawn like the icons of the map: in a view box of 24 × 24, with lines 2.5 wide. */
const drawings = {
  arc: svg`<path d="M3.5 17Q12 .5 20.5 17M15 15.5l5.5 1.5 1-5.5" />`,
  back: svg`<path d="M20 12H4.5M11 5l-7 7 7 7" />`,
  check: svg`<path d="M5 12.5l5 5L19.5 7" />`,
  chevronDown: svg`<path d="M6 9.5l6 6 6-6" />`,
  clock: svg`<circle cx="12" cy="12" r="8.5" /><path d="M12 7.5V12l3 2" />`,
  close: svg`<path d="M6 6l12 12M18 6L6 18" />`,
  copy: svg`<path d="M9 9h11v11H9zM5.5 15H4V4h11v1.5" />`,
  eye: svg`<path d="M2.5 12Q7 5.5 12 5.5T21.5 12Q17 18.5 12 18.5T2.5 12z" /><circle cx="12" cy="12" r="2.5" />`,
  eyeOff: svg`<path d="M9.5 5.8A9 9 0 0 1 12 5.5Q17 5.5 21.5 12a18 18 0 0 1-2.2 2.7M15.5 17.7A9 9 0 0 1 12 18.5Q7 18.5 2.5 12a18 18 0 0 1 3.2-3.7M4 4l16 16" />`,
  factory: svg`<path d="M4 20V9.5l5.5 3.5V9.5L15 13V4h5v16zM8.5 16.5h.1M13 16.5h.1" />`,
  flag: svg`<path d="M5.5 21V4c4.5-2 8 2.5 13 .5v9.5c-5 2-8.5-2.5-13-.5" />`,
  map: svg`<path d="M4 6.5l5.5-2.5 5 2.5L20 4v13.5l-5.5 2.5-5-2.5L4 20zM9.5 4v13.5M14.5 6.5V20" />`,
  players: svg`<circle cx="9" cy="8" r="3.5" /><path d="M2.5 20c0-4 2.5-6.5 6.5-6.5s6.5 2.5 6.5 6.5M16 4.7a3.5 3.5 0 0 1 0 6.6M18.5 14c2 1 3 3 3 6" />`,
  question: svg`<path d="M7.6 8.2a4.5 4.5 0 1 1 6.3 4.1c-1.2.6-1.9 1.2-1.9 2.7M12 20v.1" />`,
  skull: svg`<path d="M12 3.5a7.5 7.5 0 0 0-5 13v3.5h10v-3.5a7.5 7.5 0 0 0-5-13zM9 11.5v.1M15 11.5v.1M10.3 20v-2M13.7 20v-2" />`,
  flamingSkull: svg`<path d="M12 9a5.5 5.5 0 0 0-3.7 9.5V21h7.4v-2.5A5.5 5.5 0 0 0 12 9zM10 14.7v.1M14 14.7v.1M5 17.5C1.5 11 6.5 9.5 6 4.5c2.5 1 3 2.5 3 2.5S10 4 12.5 2c0 3 3 3.5 3 5.5 1-.5 1.5-1.5 1.5-2.5 2.5 3 5 8 2 12.5" />`,
  sliders: svg`<path d="M4 7h8M18 7h2M4 17h2M12 17h8" /><circle cx="15" cy="7" r="2.5" /><circle cx="9" cy="17" r="2.5" />`,
  account: svg`<circle cx="12" cy="8" r="4" /><path d="M4.5 20.5c0-4 3-6.5 7.5-6.5s7.5 2.5 7.5 6.5" />`,
} as const;

/**
 * Follows the keys of `drawings`, so a new entry there is enough to allow its name, and an unknown
 * name fails to compile.
 */
export type IconName = keyof typeof drawings;

/** Has the colour of the text around it. Screen readers skip it, so it needs a label beside it. */
export function icon(name: IconName, className = "size-5"): TemplateResult {
  // A given `className` replaces the default instead of adding to it, so a caller that passes
  // classes must include the size.
  return lineIcon(drawings[name], className);
}

/** For drawings that only one page uses. */
export function lineIcon(drawing: TemplateResult, className: string): TemplateResult {
  // Lines scale with the icon: at 48 pixels, one unit is 2 pixels and a line is 5 wide. The round
  // caps turn tiny strokes such as `v.1` into dots, which the eyes of the skull need.
  return html`
    <svg
      class=${className}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      stroke-width="2.5"
      stroke-linecap="round"
      stroke-linejoin="round"
      aria-hidden="true"
    >
      ${drawing}
    </svg>
  `;
}
