/*
 * Draws the medals and chooses the mark beside a name in the leaderboard. A rank leads to a
 * palette name and that to four colours, which fill one drawing on a grid of 64 units. The badge
 * reuses this medal for ranks 2 and 3 only. Labels come from the caller as finished text, so no
 * number is formatted here.
 */
import { html, svg, type TemplateResult } from "lit";
import { renderCrownIcon, renderDrawing, starPath } from "./icons";

interface MedalPalette {
  ring: string;
  face: string;
  text: string;
  ribbon: string;
}

/**
 * Using "satisfies" checks each palette but keeps the exact key names, so the table by rank can
 * only name palettes that exist.
 */
export const medalPalettes = {
  gold: { ring: "#FBBF24", face: "#78350F", text: "#FDE68A", ribbon: "#B45309" },
  silver: { ring: "#CBD5E1", face: "#334155", text: "#F8FAFC", ribbon: "#64748B" },
  bronze: { ring: "#D97706", face: "#7C2D12", text: "#FDBA74", ribbon: "#9A3412" },
} satisfies Record<string, MedalPalette>;

/**
 * Other ranks give undefined, which the type makes callers consider. The names also serve as CSS
 * classes on the reward cards, so renaming one affects the styles there.
 */
export const medalPaletteByRank: Partial<Record<number, keyof typeof medalPalettes>> = {
  1: "gold",
  2: "silver",
  3: "bronze",
};

/** The left half of the laurel wreath. The right half is its mirror image. */
const laurelSide = svg`
  <path d="M10.3 39.8A22 22 0 0 1 27 14.6" />
  <path d="M10.5 31.4L7.3 25M14.2 23.1L13.9 15.9M21 16.9L22.8 10.6" />
`;
const ribbonTail = svg`<path d="M13 0h14l8 20-12 2z" />`;
/**
 * The matrix maps x to 64 - x, a reflection about the middle at 32: the ribbon's corner at 13
 * reappears at 51.
 */
const bothSides = (side: unknown) => svg`${side}<g transform="matrix(-1 0 0 1 64 0)">${side}</g>`;

/** The medal for a rank. Medals for the same rank share the id of their SVG gradient. */
export function renderMedal(rank: number, label: string, size = 36): TemplateResult {
  // A rank without a palette, such as 4, gets bronze.
  const { ring, face, text, ribbon } = medalPalettes[medalPaletteByRank[rank] ?? "bronze"];
  // Sharing the id works because the gradient depends on the rank alone. If its colours came to
  // depend on anything else, the id would have to include that too.
  const gradient = `medalFace${rank}`;
  const medal = svg`
    <defs>
      <radialGradient id=${gradient} cx="35%" cy="22%" r="75%">
        <stop offset="0" stop-color=${text} />
        <stop offset="0.34" stop-color=${ring} />
        <stop offset="1" stop-color=${face} />
      </radialGradient>
    </defs>
    <g fill=${ribbon} opacity="0.95">${bothSides(ribbonTail)}</g>
    <g fill="none" stroke=${ring} stroke-width="2.1" stroke-linecap="round">${bothSides(laurelSide)}</g>
    <circle cx="32" cy="36" r="17.5" fill="url(#${gradient})" stroke=${ring} stroke-width="3.3" />
    <circle cx="32" cy="36" r="12.5" fill="none" stroke=${text} stroke-width="1.4" opacity="0.7" />
    <path d=${starPath(32, 36.5, 12)} fill=${face} opacity="0.34" />
    <text
      x="32"
      y="37.5"
      font-size="17"
      font-weight="900"
      text-anchor="middle"
      dominant-baseline="central"
      fill=${text}
      stroke=${face}
      stroke-width="0.8"
    >${label}</text>
  `;
  return renderDrawing(medal, size, 64);
}

/** The crown, medal or number beside a player's name in the leaderboard. */
export function renderRankBadge(rank: number, label: string): TemplateResult {
  return html`<span class="event-rank-badge">${rankMark(rank, label)}</span>`;
}

/**
 * The crown for rank 1 replaces the label, so no number is shown. Ranks 2 and 3 carry the label
 * inside the medal, and from rank 4 the label itself is the mark.
 */
function rankMark(rank: number, label: string) {
  if (rank === 1) return renderCrownIcon();
  return rank === 2 || rank === 3 ? renderMedal(rank, label, 24) : label;
}
