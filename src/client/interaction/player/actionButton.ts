import { html, type TemplateResult } from "lit";
import { hudIcon } from "../../hud/panel/hudIcon";

const actionButtonStyles = {
  normal: "text-white hover:bg-white/15",
  red: "text-red-300 hover:bg-red-500/25",
  green: "text-emerald-300 hover:bg-emerald-500/25",
  yellow: "text-amber-300 hover:bg-amber-500/25",
  indigo: "text-indigo-300 hover:bg-indigo-500/30",
} as const;

export interface ActionButton {
  /** The name of an SVG file in /images, without ".svg". */
  icon: string;
  label: string;
  /** A longer label for the tooltip and for screen readers. */
  title?: string;
  type?: keyof typeof actionButtonStyles;
  disabled?: boolean;
  onClick: () => void;
}

/** A button on a player's card. */
export function renderActionButton({
  icon,
  label,
  title = label,
  type = "normal",
  disabled = false,
  onClick,
}: ActionButton): TemplateResult {
  return html`
    <button
      type="button"
      class="player-action ${actionButtonStyles[type]}"
      title=${title}
      aria-label=${title}
      ?disabled=${disabled}
      @click=${onClick}
    >
      ${hudIcon(icon, "size-6")}
      <span>${label}</span>
    </button>
  `;
}
