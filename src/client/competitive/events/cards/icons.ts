/*
 * Holds the icons of the cards as SVG fragments and turns them into complete elements. The
 * fragments are built once when the module loads, with their star outlines computed by starPath.
 * Each small render function passes one fragment and a size to renderDrawing, which sets the
 * dimensions, the view box and the colour. Both starPath and renderDrawing are exported, so larger
 * drawings can be built from them too.
 */
import { html, type SVGTemplateResult, svg, type TemplateResult } from "lit";

/** The SVG path of a five-pointed star with one point at the top. */
export function starPath(x: number, y: number, radius: number): string {
  // The ten corners are 36 degrees apart and alternate between the full radius and 0.42 of it.
  // Corner 0 has an angle of -90 degrees, which points up because y grows downwards in SVG. For
  // centre 12, 12.8 and radius 11, it lies at 12.00 1.80, and the next corner is only 4.62 from
  // the centre.
  const corners = Array.from({ length: 10 }, (_, corner) => {
    const reach = corner % 2 === 0 ? radius : radius * 0.42;
    const angle = (corner / 5 - 0.5) * Math.PI;
    return `${(x + reach * Math.cos(angle)).toFixed(2)} ${(y + reach * Math.sin(angle)).toFixed(2)}`;
  });
  // The "z" draws the last edge, from the tenth corner back to the first.
  return `M${corners.join("L")}z`;
}

const paleGold = "#FEF3C7";

/** One sword; the other is its mirror image. */
const sword = svg`
  <path d="M21 3l-.8 3.9L9.9 17.2l-3.1-3.1L17.1 3.8z" />
  <g opacity="0.65"><path d="M4.9 13.2l5.9 5.9M7.6 16.4l-3 3" /><circle cx="3.7" cy="20.3" r="1.2" /></g>
`;

/**
 * All of these use a grid of 24 units. Shapes without a fill inherit the text colour from the
 * outer element, but strokes have to name it, as SVG draws none by default. The matrix for the
 * second sword maps x to 24 - x, so the tip at 21 lands at 3.
 */
const drawings = {
  swords: svg`
    <g fill="none" stroke="currentColor" stroke-width="1.65" stroke-linecap="round" stroke-linejoin="round">
      ${sword}
      <g transform="matrix(-1 0 0 1 24 0)">${sword}</g>
    </g>
  `,
  crown: svg`
    <path d="M2.5 7.5l5 3.6L12 3.5l4.5 7.6 5-3.6-2.1 9.7H4.6z" />
    <path fill=${paleGold} opacity="0.95" d=${starPath(12, 13.2, 2.7)} />
    <rect x="4.6" y="18.6" width="14.8" height="2.4" rx="1.2" opacity="0.72" />
  `,
  star: svg`
    <path d=${starPath(12, 12.8, 11)} />
    <path fill="#FFF7CC" opacity="0.7" d=${starPath(12, 12.8, 5.5)} />
  `,
  clock: svg`
    <path fill-rule="evenodd" d="M12 4.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 0 0 0-17zM11 7.5h2v4.5h4v2h-6z" />
    <path fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" opacity="0.55" d="M3 6l3.2-3M21 6l-3.2-3" />
  `,
  trophy: svg`
    <path d="M7 2.5h10v7a5 5 0 0 1-10 0z" />
    <path fill="none" stroke="currentColor" stroke-width="1.8" d="M7 4.8H3.5c0 3.2 1.2 5 4 5.2M17 4.8h3.5c0 3.2-1.2 5-4 5.2" />
    <path d="M10.8 14h2.4v4h-2.4zM7.5 18h9a1 1 0 0 1 1 1v2.5h-11V19a1 1 0 0 1 1-1z" />
    <path fill=${paleGold} opacity="0.68" d=${starPath(12, 7.7, 3)} />
  `,
  shield: svg`
    <path opacity="0.36" d="M12 1.5l9 3.2v6.3c0 5.5-3.7 9.3-9 11.5-5.3-2.2-9-6-9-11.5V4.7z" />
    <path opacity="0.7" d="M12 4.5l6.3 2.2v4.5c0 3.9-2.5 6.6-6.3 8.2-3.8-1.6-6.3-4.3-6.3-8.2V6.7z" />
    <path fill=${paleGold} d=${starPath(12, 11.9, 4.2)} />
  `,
};

/** An icon in the colour of the surrounding text. Hidden from screen readers. */
export function renderDrawing(content: SVGTemplateResult, size: number, grid = 24): TemplateResult {
  // The size is meant in pixels at a root font size of 16, so 24 becomes 1.5rem and the icon grows
  // with the user's font size. It is independent of the grid, which only sets the coordinates of
  // the content.
  const length = `${size / 16}rem`;
  return html`
    <svg
      class="shrink-0"
      width=${length}
      height=${length}
      viewBox="0 0 ${grid} ${grid}"
      fill="currentColor"
      aria-hidden="true"
    >
      ${content}
    </svg>
  `;
}

/**
 * The sizes are defaults for callers that pass none. The grid is left out because these drawings
 * fit its default.
 */
export const renderCrossedSwordsIcon = (size = 24) => renderDrawing(drawings.swords, size);
export const renderCrownIcon = (size = 20) => renderDrawing(drawings.crown, size);
export const renderStarIcon = (size = 14) => renderDrawing(drawings.star, size);
export const renderClockIcon = (size = 16) => renderDrawing(drawings.clock, size);
export const renderTrophyIcon = (size = 24) => renderDrawing(drawings.trophy, size);
export const renderShieldBadgeIcon = (size = 28) => renderDrawing(drawings.shield, size);
