import { html, svg, type TemplateResult } from "lit";

/** How the match ended for the player. "open": the server has not confirmed the victory. */
export type Mood = "won" | "open" | "lost" | "died";

const confettiPieces = 60;

/** A crown, or a breaking shield if the player has died. */
export function renderEmblem(mood: Mood): TemplateResult {
  return html`
    <svg class="emblem" viewBox="0 0 24 24" aria-hidden="true">
      <linearGradient id="result-metal" x2="0" y2="1">
        <stop stop-color="var(--shine)"></stop>
        <stop offset="1" stop-color="var(--metal)"></stop>
      </linearGradient>
      ${mood === "died" ? brokenShield : crown}
    </svg>
  `;
}

const crown = svg`
  <path d="M3.4 17.6 2.2 6.8l5.4 4L12 3.4l4.4 7.4 5.4-4-1.2 10.8z"></path>
  <path d="M3.6 19.4h16.8v1.8H3.6z"></path>
`;

const brokenShield = svg`
  <path d="M11.6 1.8 3 4.6v6.6c0 5.1 3 8.8 8.4 11l.8-4.4-2.5-3.6 2.3-4-2.1-3.9z"></path>
  <path d="M12.7 1.9 21 4.6v6.6c0 5.1-3 8.8-8.4 11l.8-4.5-2.5-3.5 2.3-4-2.1-3.9z"></path>
`;

/** Confetti in these colours. Each piece has its own position, rotation and delay. */
export function renderConfetti(colors: readonly string[]): TemplateResult {
  const pieces = Array.from({ length: confettiPieces }, (_, i) => {
    // The fractional parts of multiples of an irrational number are evenly spread and never repeat.
    const at = (i * 0.61803) % 1;
    const turn = (i * 0.41421) % 1;
    const wait = (i * 0.73205) % 1;
    const color = colors[i % colors.length];
    return html`<i style="--at: ${at}; --turn: ${turn}; --wait: ${wait}; --color: ${color}"></i>`;
  });
  return html`<div class="confetti" aria-hidden="true">${pieces}</div>`;
}
