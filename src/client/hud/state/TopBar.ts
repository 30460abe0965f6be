import { html, nothing, type TemplateResult } from "lit";
import { state } from "lit/decorators.js";
import type { MatchContext } from "../../session/MatchContext";
import { MatchElement } from "../panel/MatchElement";

export interface BarSegment {
  /** The share of the screen's width, from 0 to 1. */
  readonly share: number;
  readonly color: string;
}

export const TOP_BAR_PX = 7;
const noSegments: readonly BarSegment[] = [];

/** A thin bar along the top edge of the screen. Panels at this edge move down to make room. */
export abstract class TopBar extends MatchElement {
  @state() private segments = noSegments;

  /** In pixels from the top edge. */
  protected get top(): number {
    return 0;
  }

  /** Returns an empty list while there is nothing to show. */
  protected abstract measure(match: MatchContext): readonly BarSegment[];

  protected abstract announcement(visible: boolean): object;

  protected override resetForMatch(): void {
    this.show(noSegments);
  }

  tick(): void {
    if (this.match) this.show(this.measure(this.match));
  }

  private show(segments: readonly BarSegment[]): void {
    const wasVisible = this.segments.length > 0;
    const isVisible = segments.length > 0;
    if (!wasVisible && !isVisible) return;
    this.segments = segments;
    if (wasVisible !== isVisible) this.match?.eventBus.emit(this.announcement(isVisible));
  }

  override render(): TemplateResult | typeof nothing {
    if (this.segments.length === 0) return nothing;
    return html`
      <div
        dir="ltr"
        aria-hidden="true"
        class="pointer-events-none fixed inset-x-0 z-[1000] flex"
        style="top: calc(env(safe-area-inset-top) + ${this.top}px); height: ${TOP_BAR_PX}px"
      >
        ${this.segments.map(
          ({ share, color }) => html`<i style="width: ${share * 100}%; background: ${color}"></i>`,
        )}
      </div>
    `;
  }
}
