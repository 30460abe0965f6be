/*
 * Draws one collapsible section of layer costs as a lit template. Whether it is open is decided by
 * the caller, and the button reports a click through onToggle without changing anything here. When
 * open, the leading entries of the cost breakdown go to renderRow, together with the largest
 * average among them, so that the bars share one scale.
 */
import { html, nothing, type TemplateResult } from "lit";
import { translate } from "../../foundation/text/translate";
import type { Timings } from "../../render/LayerProfiler";
import type { LayerCost } from "../../session/quality/performanceMetrics";
import type { LayerTimes } from "./LayerTimes";

const SHOWN_LAYERS = 10;
/** A layer that took no longer than this in the last tick is shown as idle. */
const IDLE_MS = 0.01;

interface LayerTable {
  label: string;
  summary: string;
  /** The title above the numbers of all rows. */
  columns: string;
  costs: LayerTimes;
  last: { name: string; times: Timings };
  /** The times of all frames between two ticks, added up. */
  perTick?: LayerTimes;
  isOpen: boolean;
  onToggle: () => void;
}

export function renderLayerTable(table: LayerTable): TemplateResult | typeof nothing {
  const { label, summary, columns, costs, isOpen, onToggle } = table;
  if (costs.isEmpty) return nothing;
  const rows = isOpen ? costs.computeLayerBreakdown().slice(0, SHOWN_LAYERS) : [];
  // While closed, rows is empty and this is -Infinity, which does no harm because no row is then
  // drawn with it.
  const longest = Math.max(...rows.map(({ avg }) => avg));
  const toggleLabel = translate(`performance_overlay.${isOpen ? "collapse" : "expand"}`);
  return html`
    <section>
      <h3>
        ${label}
        <button title=${toggleLabel} aria-expanded=${isOpen} @click=${onToggle}>
          ${isOpen ? "▾" : "▸"}
        </button>
      </h3>
      <p class="quiet">${summary}</p>
      ${isOpen ? html`<p class="columns quiet">${columns}</p>` : nothing}
      ${rows.map((row) => renderRow(row, longest, table))}
    </section>
  `;
}

function renderRow(
  { name, avg, max }: LayerCost,
  longest: number,
  { last, perTick }: LayerTable,
): TemplateResult {
  // A layer without a time in the last tick counts as 0 ms, and so as idle.
  const lastMs = last.times[name] ?? 0;
  // With averages of 4 and 1 ms, the bars are 100% and 25% wide. The check avoids dividing by zero
  // when all averages are 0.
  const share = longest > 0 ? (avg / longest) * 100 : 0;
  return html`
    <div
      class="row ${lastMs <= IDLE_MS ? "idle" : ""}"
      title="${name} | ${last.name}: ${lastMs.toFixed(2)}ms"
    >
      <i style="width: ${share}%"></i>
      <span title=${name}>${name}</span>
      <span>
        ${avg.toFixed(2)} / ${max.toFixed(2)}ms
        ${perTick ? `| ${perTick.averageOf(name).toFixed(2)}ms` : nothing}
      </span>
    </div>
  `;
}
