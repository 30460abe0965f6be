import { html, type TemplateResult } from "lit";
import { ifDefined } from "lit/directives/if-defined.js";
import { hudIcon } from "../panel/hudIcon";

interface SideButton {
  icon: string;
  label: string;
  /** Only for buttons that switch something on and off. */
  isPressed?: boolean;
  onClick: () => void;
}

/** A button with an icon. It doesn't take the keys of the map. */
export function renderSideButton({ icon, label, isPressed, onClick }: SideButton): TemplateResult {
  return html`
    <button
      type="button"
      class="hud-button"
      title=${label}
      aria-label=${label}
      aria-pressed=${ifDefined(isPressed)}
      @mousedown=${stayOnMap}
      @keydown=${pressWithSpace}
      @keyup=${pressWithSpace}
      @click=${onClick}
    >
      ${hudIcon(icon, "size-5")}
    </button>
  `;
}

/** Keeps a click from moving the focus. Otherwise the next key would go to the clicked button. */
export function stayOnMap(event: Event): void {
  event.preventDefault();
}

/** Lets Space press a focused button. Elsewhere in a match, Space changes the view. */
export function pressWithSpace(event: KeyboardEvent): void {
  if (event.code === "Space") event.stopPropagation();
}
