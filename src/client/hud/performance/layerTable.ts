import { html, nothing, type TemplateResult } from "lit";
import { translate } from "../../foundation/text/translate";
import type { Timings } from "../../render/LayerProfiler";
import type { LayerCost } from "../../session/quality/performanceMetrics";
import type { LayerTimes } from "./LayerTimes";

const SHOWN_LAYERS = 10;
/** In milliseconds. A layer that took less in the last tick did nothing. */
const IDLE_MS = 0.01;

interface LayerTable {
  label: string;
  summary: string;
  /** What the figures of a row mean. */
  columns: string;
  costs: LayerTimes;
  last: { name: string; times: Timings };
  /** What all pictures between two ticks cost together. */
  perTick?: LayerTimes;
  isOpen: boolean;
  onToggle: () => void;
}

export function renderLayerTable(table: LayerTable): TemplateResult | typeof nothing {
  const { label, summary, columns, costs, isOpen, onToggle } = table;
  if (costs.isEmpty) return nothing;
  const rows = isOpen ? costs.computeLayerBreakdown().slice(0, SHOWN_LAYERS) : [];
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
  const lastMs = last.times[name] ?? 0;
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
