import { html, nothing, type TemplateResult } from "lit";
import { clamp } from "../../../simulation/basics/numbers";

/** A bar with the troops at home and those in attacks. It is as high as its parent element. */
export function renderTroopBar(
  { troops, attacking, max }: { troops: number; attacking: number; max: number },
  content: unknown,
): TemplateResult {
  const cap = Math.max(1, max);
  const atHome = clamp((troops / cap) * 100, 0, 100);
  const out = clamp((attacking / cap) * 100, 0, 100 - atHome);
  return html`
    <div class="troop-bar">
      ${atHome > 0 ? html`<i style="width: ${atHome}%"></i>` : nothing}
      ${out > 0 ? html`<i class="out" style="width: ${out}%"></i>` : nothing}
      <div>${content}</div>
    </div>
  `;
}
