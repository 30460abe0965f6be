import { html, svg, type TemplateResult } from "lit";

/** What the end of the match means to the player. */
export type Mood = "won" | "open" | "lost" | "died";

const confettiPieces = 36;

/** Tells the result before a word is read: a crown, or a shield that breaks. */
export function renderEmblem(mood: Mood): TemplateResult {
  return html`
    <svg class="emblem" viewBox="0 0 24 24" aria-hidden="true">
      ${mood === "died" ? brokenShield : crown}
    </svg>
  `;
}

const crown = svg`
  <path d="M3.4 17.6 2.2 6.8l5.4 4L12 3.4l4.4 7.4 5.4-4-1.2 10.8z"></path>
  <path d="M3.6 19.4h16.8v1.8H3.6z"></path>
`;

const brokenShield = svg`
  <path d="M11.4 2.6 3.6 5.2v6.2c0 4.6 2.8 8 7.6 9.9l1.2-4.1-2.6-3.4 2.2-3.6-2.4-3.4z"></path>
  <path d="m12.8 2.7 7.6 2.5v6.2c0 4.6-2.8 8-7.6 9.9l.9-4.2-2.5-3.4 2.2-3.6-2.3-3.3z"></path>
`;

/** In the colours that the player has fought under. Each piece falls in its own way. */
export function renderConfetti(colors: readonly string[]): TemplateResult {
  const pieces = Array.from({ length: confettiPieces }, (_, i) => {
    // A multiple of the golden ratio spreads them without a pattern.
    const at = (i * 61.8) % 100;
    const color = colors[i % colors.length];
    return html`<i style="--at: ${at}%; --turn: ${i % 7}; --color: ${color}"></i>`;
  });
  return html`<div class="confetti" aria-hidden="true">${pieces}</div>`;
}
