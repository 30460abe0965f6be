/*
 * Turns a ring and its slices into SVG, without keeping any state between draws. The pose and the
 * state of each slice become class names, which leaves size, visibility and movement to the
 * styles. Input on a slice goes back to the menu through the callbacks in `RingOptions`.
 */
import { nothing, svg } from "lit";
import type { MenuElement, TooltipItem } from "../MenuElement";
import type { Tooltip } from "./renderTooltip";
import type { Ring, Slice } from "./ring";
import { type Point, ringRadii, sliceShape } from "./ringGeometry";

/** How a ring is drawn: in use, smaller behind the ring in use, or invisible. */
export type Pose = "current" | "opener" | "distant" | "gone";

export interface RingOptions {
  readonly pose: Pose;
  readonly isChangingRing: boolean;
  /** The item of this ring that opened the next one. */
  readonly openItem: MenuElement | undefined;
  choose(item: MenuElement): void;
  showTooltip(tooltip: Tooltip | null): void;
}

const ICON_SIZE = 32;
/**
 * 0.8 * 32 = 25.6 pixels, so that two icons fit side by side in one slice.
 */
const PAIR_ICON_SIZE = 0.8 * ICON_SIZE;
const PAIR_GAP = 2;

/**
 * With ring 2 in use, ring 1 is "distant" and ring 0 "gone". With ring 1 in use, ring 0 is the
 * "opener". A ring that is being left lies above the current level, so it is "gone" too.
 */
export function poseOf(level: number, currentLevel: number): Pose {
  if (level === currentLevel) return "current";
  if (level !== currentLevel - 1) return "gone";
  return currentLevel === 1 ? "opener" : "distant";
}

export function renderRing(ring: Ring, options: RingOptions) {
  return svg`
    <g class="items ${options.pose} ${options.isChangingRing ? "changing" : ""} ${ring.level > 0 ? "later" : ""}">
      <circle class="ground" r=${ringRadii(ring.level).outer}></circle>
      ${ring.slices.map((slice, index) => renderSlice(slice, index, ring, options))}
    </g>
  `;
}

function renderSlice(slice: Slice, index: number, { level, slices }: Ring, options: RingOptions) {
  const { item, isDisabled, timer } = slice;
  const shape = sliceShape(level, index, slices.length);
  // Handles both touch and click. Preventing the default on `touchstart` keeps the browser from
  // sending a click as well, and stopping the event keeps it from the overlay, which would close
  // the menu.
  const choose = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
    options.choose(item);
  };
  const lines: readonly TooltipItem[] = item.tooltipItems ?? [];
  const showTooltip = (pointer: PointerEvent) => {
    if (lines.length > 0) options.showTooltip({ lines, pointer });
  };
  // The slice's `fill` finds its gradient by this id, so it has to differ between items.
  const gradient = `timer-gradient-${item.id}`;
  return svg`
    <g
      class="slice ${isDisabled ? "disabled" : ""} ${item === options.openItem ? "open" : ""}"
      data-item=${item.id}
      style="--color: ${slice.color}"
      @click=${choose}
      @touchstart=${choose}
      @pointerenter=${showTooltip}
      @pointermove=${showTooltip}
      @pointerleave=${() => options.showTooltip(null)}
    >
      ${timer === null ? nothing : renderTimer(gradient, timer)}
      <path
        class="area"
        d=${shape.outline}
        style=${timer === null ? nothing : `fill: url(#${gradient})`}
      ></path>
      <path class="touch-area" d=${shape.touchArea}></path>
      ${renderContent(slice, shape.middle)}
    </g>
  `;
}

/** Fills the slice from below: `fraction` is the part of the time that is left. */
function renderTimer(id: string, fraction: number) {
  // Both stops share one offset, which gives a sharp edge. With a quarter of the time left, the
  // edge is at 0.75, and only the lowest quarter counts as left.
  return svg`
    <linearGradient id=${id} x1="0" y1="0" x2="0" y2="1">
      <stop class="passed" offset=${1 - fraction}></stop>
      <stop class="left" offset=${1 - fraction}></stop>
    </linearGradient>
  `;
}

function renderContent({ item, cooldown, agreed }: Slice, { x, y }: Point) {
  if (item.renderType === "allyExtend") {
    // The two middles lie (25.6 + 2) / 2 = 13.8 pixels left and right of the slice's middle, which
    // leaves a gap of 2 between the icons. The first one stands for the player, the second for the
    // ally.
    return agreed.map((hasAgreed, index) => {
      const side = index === 0 ? -1 : 1;
      const middle = x + (side * (PAIR_ICON_SIZE + PAIR_GAP)) / 2;
      return renderIcon(item.icon, { x: middle, y }, PAIR_ICON_SIZE, hasAgreed ? "" : "undecided");
    });
  }
  if (item.text !== undefined) {
    return svg`<text x=${x} y=${y} font-size=${item.fontSize ?? "12px"}>${item.text}</text>`;
  }
  return [
    renderIcon(item.icon, { x, y }, ICON_SIZE),
    cooldown === null
      ? nothing
      : svg`
          <text class="cooldown" x=${x - ICON_SIZE / 4} y=${y + ICON_SIZE / 2 + 7}>${cooldown}s</text>
        `,
  ];
}

/**
 * Without an icon, `nothing` makes lit leave out the `href` attribute.
 */
function renderIcon(icon: string | undefined, { x, y }: Point, size: number, className = "") {
  return svg`
    <image
      class=${className}
      href=${icon ?? nothing}
      x=${x - size / 2}
      y=${y - size / 2}
      width=${size}
      height=${size}
    ></image>
  `;
}
