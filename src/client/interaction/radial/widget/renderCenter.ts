/*
 * Draws the round button in the middle of the menu and reports presses and hovering to its caller.
 * It keeps no state: the caller passes the whole look anew at each draw.
 */
import { svg } from "lit";
import { CENTER_RADIUS } from "./ringGeometry";

export interface CenterAppearance {
  readonly icon: string;
  readonly color: string;
  readonly iconSize: number;
  readonly isEnabled: boolean;
  /** Whether the button is enlarged, as it is under the pointer. */
  readonly isWide: boolean;
  /** Whether the button returns to the previous ring. */
  readonly isBack: boolean;
}

const DISABLED_COLOR = "#999999";

export function renderCenter(
  { icon, color, iconSize, isEnabled, isWide, isBack }: CenterAppearance,
  press: () => void,
  hover: (isOver: boolean) => void,
) {
  // Being enlarged wins over the small size of a back button.
  const size = isWide ? "wide" : isBack ? "small" : "";
  // Stopping the event keeps the overlay from closing the menu. Preventing the default on
  // `touchstart` suppresses the click that would follow and press twice.
  const pressHere = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
    press();
  };
  return svg`
    <g
      class="center ${size} ${isEnabled ? "" : "disabled"}"
      @click=${pressHere}
      @touchstart=${pressHere}
      @pointerenter=${() => hover(true)}
      @pointerleave=${() => hover(false)}
    >
      <circle class="disc" r=${CENTER_RADIUS} fill=${isEnabled ? color : DISABLED_COLOR}></circle>
      <circle class="touch-area" r=${CENTER_RADIUS}></circle>
      <image
        href=${icon}
        x=${-iconSize / 2}
        y=${-iconSize / 2}
        width=${iconSize}
        height=${iconSize}
      ></image>
    </g>
  `;
}
