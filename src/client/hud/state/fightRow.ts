/*
 * Draws one row of the list of fights: a sign, the troops, the opponent's name and at most one
 * button to answer. The caller supplies the data and the callbacks, and a callback that is absent
 * removes its button. Nothing is stored here, so whether a row is settled must be passed in on
 * each render.
 */
import { html, nothing, type TemplateResult } from "lit";
import { formatTroops } from "../../../simulation/basics/formatNumber";
import { translate } from "../../foundation/text/translate";
import { hudIcon } from "../panel/hudIcon";

/**
 * The keys are also the allowed values of `FightRow.tone`.
 */
const tones = { own: "text-blue-200", land: "text-white/70", hostile: "text-red-300" };

export interface FightRow {
  /** Unique among all rows. */
  readonly key: string;
  readonly tone: keyof typeof tones;
  /** The URL of a picture that replaces the sword icon. Empty until it is loaded. */
  readonly picture?: string;
  readonly troops: number;
  /** The name of the opponent. */
  readonly name: string;
  /**
   * Adds a note behind the name and removes the answer button, even if its callback is given.
   */
  readonly isRetreating: boolean;
  /** Shows the fight on the map. */
  readonly onClick?: () => void;
  /** Calls the player's own troops back. */
  readonly onCancel?: () => void;
  /** Attacks the attacker. */
  readonly onRetaliate?: () => void;
}

/** The buttons are disabled until the row is settled, that is, has kept its place for a while. */
export function renderFightRow(row: FightRow, isSettled: boolean): TemplateResult {
  const { tone, onClick, isRetreating } = row;
  // `last:pr-2` widens the right padding when no answer button follows.
  const layout =
    "flex min-w-0 flex-1 items-center gap-1 self-stretch pr-0.5 pl-2 text-left last:pr-2 sm:gap-1.5";
  const content = renderContent(row);
  // Only the answer button waits for `isSettled`. The large button that shows the fight works at
  // once, even just after the row has moved.
  return html`
    <div
      class="hud-panel ltr-number pointer-events-auto flex min-h-9 min-w-0 items-center max-sm:text-xs pointer-coarse:min-h-11 pointer-coarse:only:col-span-2 ${tones[tone]}"
    >
      ${
        onClick
          ? html`<button type="button" class=${layout} @click=${onClick}>${content}</button>`
          : html`<div class=${layout}>${content}</div>`
      }
      ${isRetreating ? nothing : renderAnswer(row, isSettled)}
    </div>
  `;
}

function renderContent({ picture, troops, name, isRetreating }: FightRow): TemplateResult {
  return html`
    ${renderSign(picture)}
    <span class="hud-figure min-w-9.5 text-right sm:min-w-11">${formatTroops(troops)}</span>
    <span class="line-clamp-2 leading-tight wrap-anywhere" dir="auto">${name}</span>
    ${
      isRetreating
        ? html`<small class="min-w-0 truncate text-white/70" dir="auto">
          (${translate("events_display.retreating")}...)
        </small>`
        : nothing
    }
  `;
}

function renderSign(picture: string | undefined): TemplateResult | typeof nothing {
  // Undefined and empty differ: without a picture the row gets the sword, but while a picture is
  // still loading the sign is left out, so no sword appears first and no image has an empty
  // address.
  if (picture === undefined) return hudIcon("SwordIcon");
  if (picture === "") return nothing;
  return html`<img class="size-5 object-contain [image-rendering:pixelated]" src=${picture} alt="" />`;
}

function renderAnswer(
  { onCancel, onRetaliate }: FightRow,
  isSettled: boolean,
): TemplateResult | typeof nothing {
  // Cancelling comes first, so a row with both callbacks shows only the cancel button.
  if (onCancel) {
    return html`
      <button
        type="button"
        class="hud-button text-red-400"
        aria-label=${translate("common.cancel")}
        ?disabled=${!isSettled}
        @click=${onCancel}
      >
        ${hudIcon("XIcon", "size-4")}
      </button>
    `;
  }
  // Rows with neither callback have no button, and the content then fills the whole row.
  if (!onRetaliate) return nothing;
  return html`
    <button
      type="button"
      class="hud-button rounded-l-none bg-red-900/70 text-red-300"
      aria-label=${translate("user_setting.ground_attack")}
      ?disabled=${!isSettled}
      @click=${onRetaliate}
    >
      ${hudIcon("SwordIcon")}
    </button>
  `;
}
