import { html } from "lit";
import { translate } from "../../../foundation/text/translate";
import type { TooltipItem } from "../MenuElement";
import type { Point } from "./ringGeometry";

export interface Tooltip {
  readonly lines: readonly TooltipItem[];
  readonly pointer: PointerEvent;
}

const DISTANCE = 10;
const MAX_WIDTH = 250;
const MAX_HEIGHT = 140;

export interface Circle extends Point {
  readonly radius: number;
}

/** Below the pointer, or beside the ring if there is no room or a finger would hide the tooltip. */
export function renderTooltip({ lines, pointer }: Tooltip, ring: Circle) {
  const left = pointer.x + DISTANCE;
  const top = pointer.y + DISTANCE;
  const hasRoom = left + MAX_WIDTH <= innerWidth && top + MAX_HEIGHT <= innerHeight;
  const place =
    hasRoom && pointer.pointerType !== "touch"
      ? `left: ${left}px; top: ${top}px`
      : besideRing(ring);
  return html`
    <div class="radial-tooltip" dir="auto" style=${place}>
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

/** A position towards the middle of the window, where the tooltip covers no menu item. */
function besideRing({ x, y, radius }: Circle): string {
  const isRight = x > innerWidth / 2;
  const [side, edge] = isRight ? ["right", innerWidth - x] : ["left", x];
  const distance = radius + DISTANCE;
  if (innerWidth - edge - distance >= MAX_WIDTH) {
    return `${side}: ${edge + distance}px; top: ${y - radius}px`;
  }
  const height =
    y > innerHeight / 2 ? `bottom: ${innerHeight - y + distance}px` : `top: ${y + distance}px`;
  return `${side}: ${edge - radius}px; ${height}`;
}
