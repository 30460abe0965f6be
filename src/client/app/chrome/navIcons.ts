import { html, svg, type TemplateResult } from "lit";
import type { TextKeyPart } from "../../foundation/text/textKeys";
import account from "./pictures/account.svg";
import events from "./pictures/events.svg";
import help from "./pictures/help.svg";
import leaderboard from "./pictures/leaderboard.svg";
import settings from "./pictures/settings.svg";
import store from "./pictures/store.svg";

/**
 * Kept in files: inline, the ids of their gradients would clash when an icon is drawn twice. Each
 * name is also the key of a menu label.
 */
const pictures = { account, events, help, leaderboard, settings, store } satisfies Partial<
  Record<TextKeyPart<"main.">, string>
>;

/** Drawn in a view box of 24 × 24, in the colour of the text around them. */
const lineDrawings = {
  coin: svg`<circle cx="12" cy="12" r="8.5" /><path d="M12 7.3l1.4 3 3.3.4-2.4 2.2.6 3.3-2.9-1.6-2.9 1.6.6-3.3-2.4-2.2 3.3-.4z" />`,
  mail: svg`<path d="M3.5 6h17v12.5h-17zM4 6.5l8 6.5 8-6.5" />`,
  menu: svg`<path d="M4.5 7h15M4.5 12h15M4.5 17h15" />`,
};

export type NavPictureName = keyof typeof pictures;
export type NavIconName = NavPictureName | keyof typeof lineDrawings;

/** Screen readers skip the icon, so it needs a label beside it. `flat` draws it without a frame. */
export function renderNavIcon(
  name: NavIconName,
  classes = "h-6 w-6",
  flat = false,
): TemplateResult {
  const look = flat ? "flat" : "framed";
  if (name in pictures) {
    const source = pictures[name as keyof typeof pictures];
    return html`
      <img class="nav-picture ${look} ${classes}" src=${source} alt="" aria-hidden="true" draggable="false" />
    `;
  }
  return html`
    <svg
      class="nav-line-icon ${look} ${classes}"
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      stroke-width="1.7"
      stroke-linecap="round"
      stroke-linejoin="round"
      aria-hidden="true"
    >
      ${lineDrawings[name as keyof typeof lineDrawings]}
    </svg>
  `;
}
