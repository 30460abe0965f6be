/*
 * Lists a player's solo medals by map, with one medal for each difficulty. The flat list from the
 * service is first grouped by map, then cut to the collapsed length and rendered. Whether the list
 * is expanded is the caller's state: the button only calls the given function, and the caller has
 * to render again.
 */
import { html, nothing } from "lit";
import type { PublicPlayerProfile } from "../../../protocol/services/profile";
import { Difficulty } from "../../../protocol/vocabulary";
import { localNumber } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { profileIconPaths, renderProfileIcon } from "../../kit/profileIcon";

type SoloMedals = PublicPlayerProfile["soloMedals"];
type WinsByDifficulty = ReadonlyMap<Difficulty, number>;

const maxCollapsedMaps = 8;

/** The highest number of wins for each map and difficulty. The order of the maps stays the same. */
export function groupMedals(medals: SoloMedals): Map<string, WinsByDifficulty> {
  // A Map keeps the place of a key when its value is set again, so the maps stay in the order of
  // their first medal.
  const maps = new Map<string, Map<Difficulty, number>>();
  for (const { map, difficulty, winCount } of medals) {
    const wins = maps.get(map) ?? new Map<Difficulty, number>();
    // Repeated medals aren't added up: counts of 5 and 3 for the same map and difficulty give 5.
    wins.set(difficulty, Math.max(winCount, wins.get(difficulty) ?? 0));
    maps.set(map, wins);
  }
  return maps;
}

export function renderSoloMedals(medals: SoloMedals, isExpanded: boolean, toggle: () => void) {
  if (medals.length === 0) {
    return html`
      <p class="achievements-notice">
        ${renderProfileIcon(profileIconPaths.soloMedal, "size-10 opacity-40", 40)}
        ${translate("profile.no_solo_medals")}
      </p>
    `;
  }
  // Grouped before cutting, so the limit counts maps and not single medals. With 10 maps, 8 are
  // shown and the button appears; with 8 there is no button.
  const maps = [...groupMedals(medals)];
  return html`
    <ul class="solo-maps">
      ${maps.slice(0, isExpanded ? maps.length : maxCollapsedMaps).map(renderMap)}
    </ul>
    ${
      maps.length > maxCollapsedMaps
        ? html`
          <button type="button" class="setting-small-button mt-3 w-full" @click=${toggle}>
            ${translate(isExpanded ? "profile.show_less" : "profile.show_all_medals")}
          </button>
        `
        : nothing
    }
  `;
}

/**
 * The number in the text counts the difficulties with an entry for this map, not the wins. Each
 * difficulty gets a medal, and those without an entry are shown as missing.
 */
function renderMap([map, wins]: [string, WinsByDifficulty]) {
  return html`
    <li class="solo-map">
      <h3 class="truncate font-bold text-white" title=${map}><bdi>${map}</bdi></h3>
      <p class="profile-hint">
        ${translate("profile.solo_medals_earned", { n: localNumber(wins.size) })}
      </p>
      <div class="mt-2 flex justify-between gap-1">
        ${Object.values(Difficulty).map((difficulty) => renderMedal(difficulty, wins.get(difficulty) ?? 0))}
      </div>
    </li>
  `;
}

/**
 * Shows the first letter of the difficulty, and the count only from two wins: "E" for one win on
 * Easy, "E ×3" for three.
 */
function renderMedal(difficulty: Difficulty, wins: number) {
  return html`
    <span class="solo-medal ${wins > 0 ? "" : "missing"}" title=${difficulty}>
      <span class="medal ${difficulty.toLowerCase()}"></span>
      ${difficulty[0]}${wins > 1 ? ` ×${localNumber(wins)}` : ""}
    </span>
  `;
}
