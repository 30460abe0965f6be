import { html } from "lit";
import { translate } from "../../../foundation/text/translate";
import type { TooltipItem } from "../MenuElement";

export interface TooltipPlace {
  readonly lines: readonly TooltipItem[];
  readonly pointer: PointerEvent;
}

const DISTANCE = 10;
const MAX_WIDTH = 250;
const MAX_HEIGHT = 140;

/** Beside the pointer, on the side where there is room. A finger would hide what is below it. */
export function renderTooltip({ lines, pointer: { x, y, pointerType } }: TooltipPlace) {
  const isLeft = x + DISTANCE + MAX_WIDTH > innerWidth && x > innerWidth / 2;
  const isAbove = pointerType === "touch" || y + DISTANCE + MAX_HEIGHT > innerHeight;
  const left = isLeft ? `right: ${innerWidth - x + DISTANCE}px` : `left: ${x + DISTANCE}px`;
  const top = isAbove ? `bottom: ${innerHeight - y + DISTANCE}px` : `top: ${y + DISTANCE}px`;
  return html`
    <div class="radial-tooltip" dir="auto" style="${left}; ${top}">
      ${lines.map(
        (line) => html`
          <div class=${line.className}>
            ${"key" in line ? translate(line.key, line.params) : line.text}
          </div>
        `,
      )}
    </div>
  `;
}
