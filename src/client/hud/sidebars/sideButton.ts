import { html, type TemplateResult } from "lit";
import { ifDefined } from "lit/directives/if-defined.js";
import { hudIcon } from "../panel/hudIcon";

interface SideButton {
  icon: string;
  label: string;
  /** For a button that switches something on and off. */
  isPressed?: boolean;
  onClick: () => void;
}

/** A sign that one presses. Its focus and the keys of the map leave each other alone. */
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

/** Or the next press of a key would go to the button that was clicked last. */
export function stayOnMap(event: Event): void {
  event.preventDefault();
}

/** Everywhere else in a match, this key changes the view. */
export function pressWithSpace(event: KeyboardEvent): void {
  if (event.code === "Space") event.stopPropagation();
}
