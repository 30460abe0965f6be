import { html, type TemplateResult } from "lit";

/** A tile with one number from a player's statistics. */
export function StatTile(
  label: string,
  value: string | number,
  accent: "blue" | "violet" | "amber" | "rose" = "blue",
): TemplateResult {
  return html`
    <div class="stat-tile ${accent}">
      <p class="profile-label">${label}</p>
      <p class="text-xl font-bold">${value}</p>
    </div>
  `;
}
