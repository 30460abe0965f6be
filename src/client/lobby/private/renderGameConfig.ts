/*
 * Turns a game configuration into a grid of labelled values, followed by a box with the disabled
 * units. The rows are first gathered as pairs of a text key and a finished value, then drawn in
 * one pass, so the order of the pushes is the order on the page. Rules that do not apply add no
 * row.
 */
import { html, nothing } from "lit";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { GameMode, HumansVsNations, type UnitType } from "../../../protocol/vocabulary";
import { formatNumber } from "../../../simulation/basics/formatNumber";
import {
  publicGameModifierBadges,
  teamModeLabel,
  translateMapName,
} from "../../foundation/text/matchLabels";
import { localizeDigits, localNumber } from "../../foundation/text/numberTexts";
import type { TextKey } from "../../foundation/text/textKeys";
import { currentLanguage, translate } from "../../foundation/text/translate";
import { unitName } from "../../foundation/text/unitName";
import "./LobbyConfigItem";

/** Shows the map, the game mode and the special rules of a lobby. */
export function renderGameConfig(config: GameConfig) {
  const enabled = translate("common.enabled");
  const items: [label: TextKey, value: string | undefined][] = [
    ["map.map", translateMapName(config.gameMap)],
    ["host_modal.mode", teamModeLabel(config)],
  ];
  // A badge without a value is a plain switch and reads as enabled. A value of 0 is still shown as
  // a number, and a text that the badge has formatted itself takes precedence over both.
  for (const badge of publicGameModifierBadges(config.publicGameModifiers)) {
    const value =
      badge.value === undefined
        ? enabled
        : localizeDigits(formatNumber(badge.value), currentLanguage());
    items.push([badge.labelKey, badge.formattedValue ?? value]);
  }
  if (config.waterNukes) items.push(["host_modal.water_nukes", enabled]);
  const { gameMode, playerTeams } = config;
  // Only team matches with a real division into teams get this row. HumansVsNations is a text as
  // well, but names no team size, so it must not reach the lookup below.
  if (gameMode !== GameMode.FFA && playerTeams && playerTeams !== HumansVsNations) {
    // The number 3 is shown as a team count, while "Trios" picks the text host_modal.teams_Trios.
    // Each named division therefore needs a text under that key.
    items.push(
      typeof playerTeams === "number"
        ? ["host_modal.team_count", localNumber(playerTeams)]
        : ["host_modal.team_type", translate(`host_modal.teams_${playerTeams}`)],
    );
  }
  return html`
    <div class="grid grid-cols-[repeat(auto-fill,minmax(9rem,1fr))] gap-3">
      ${items.map(
        ([label, value]) => html`
          <lobby-config-item .label=${translate(label)} .value=${value}></lobby-config-item>
        `,
      )}
    </div>
    ${renderDisabledUnits(config.disabledUnits ?? [])}
  `;
}

function renderDisabledUnits(units: readonly UnitType[]) {
  // Without this, a lobby that allows all units would show a heading over an empty box.
  if (units.length === 0) return nothing;
  return html`
    <div class="rounded-xl border border-white/10 bg-white/5 p-4">
      <h4 class="option-heading">${translate("private_lobby.disabled_units")}</h4>
      <div class="flex flex-wrap gap-2">
        ${units.map(
          (unit) => html`
            <span class="rounded-full bg-white/10 px-3 py-1 text-sm">${unitName(unit)}</span>
          `,
        )}
      </div>
    </div>
  `;
}
