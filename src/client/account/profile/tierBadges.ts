/*
 * Renders the coins that a player has earned in the tiers of public lobbies. The list of tiers
 * decides what is shown and in which order, and the player's badges only fill in wins and
 * milestones.
 */
import { html, nothing } from "lit";
import { publicLobbyTiers, publicTierFee } from "../../../protocol/lobby/tiers";
import type { PublicPlayerProfile } from "../../../protocol/services/profile";
import { localNumber } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import { profileIconPaths, renderProfileIcon } from "../../kit/profileIcon";
import { publicTierTitle } from "./profileTexts";

/**
 * Each of these numbers is also part of an image's file name, so a new milestone needs an image as
 * well.
 */
const milestones: readonly number[] = [10, 50, 100, 500];

/** The icon for a milestone. Null if this number of wins is none. */
export function milestoneIconUrl(wins: number): string | null {
  // Only an exact match counts: 50 has an icon, but 60 has none. The caller therefore passes the
  // milestone that was reached, not the current number of wins.
  return milestones.includes(wins) ? `/images/profile/milestone-${wins}.svg` : null;
}

/** A coin for each tier of public lobbies, grey until the player's first win. */
export function renderTierBadges(badges: PublicPlayerProfile["tierBadges"]) {
  // A tier without a badge counts as 0 wins and shows its entry fee instead of a count. Its
  // milestone is then 0, which has no icon. A badge for a tier outside the list isn't shown.
  return html`
    <ul class="tier-badges">
      ${publicLobbyTiers.map((tier) => {
        const badge = badges.find(({ tierId }) => tierId === tier);
        const wins = badge?.wins ?? 0;
        const milestone = milestoneIconUrl(badge?.highestMilestone ?? 0);
        const title = publicTierTitle(tier);
        return html`
          <li class="tier-badge ${wins > 0 ? "" : "missing"}" title=${title}>
            <span class="relative">
              ${renderProfileIcon(profileIconPaths.tierCoin, "size-12", 48)}
              ${milestone ? renderProfileIcon(milestone, "tier-milestone", 24) : nothing}
            </span>
            <span class="text-xs font-bold text-white">${title}</span>
            <span class="text-xs">
              ${
                wins > 0
                  ? translate("profile.tier_wins_count", { n: localNumber(wins) })
                  : translate("profile.tier_fee_label", { fee: localNumber(publicTierFee(tier)) })
              }
            </span>
          </li>
        `;
      })}
    </ul>
  `;
}
