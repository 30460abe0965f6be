/*
 * Turns the settings of a match into short texts for the player: its mode, teams, map, difficulty
 * and special rules. Team labels first derive the number of teams and then the size of one, and
 * prefer a language's special word over a composed phrase. Special rules first become badges with
 * text keys and parameters, from which a second function makes plain texts. Texts are looked up at
 * each call, so the results follow the page's current language.
 */
import { type GameMapType, mapDirectory } from "../../../protocol/maps";
import type { GameConfig, PublicGameModifiers } from "../../../protocol/match/gameConfig";
import {
  Difficulty,
  GameMode,
  HumansVsNations,
  type TeamCountConfig,
  teamSizes,
} from "../../../protocol/vocabulary";
import { formatMillions, localNumber } from "./numberTexts";
import type { TextKey, TextKeyPart } from "./textKeys";
import { currentLanguage, type TextParams, translate, translateIfKnown } from "./translate";

/**
 * The key is composed from data, so a name without a translation is shown unchanged.
 */
export function teamColorName(name: string): string {
  if (name === "") return "";
  return translateIfKnown(`team_colors.${name.toLowerCase()}`) ?? name;
}

export function translateMapName(map: GameMapType | undefined): string | undefined {
  return map && translate(`map.${mapDirectory(map)}`);
}

const difficultyKeys: Readonly<Record<Difficulty, TextKey>> = {
  [Difficulty.Easy]: "difficulty.easy",
  [Difficulty.Medium]: "difficulty.medium",
  [Difficulty.Hard]: "difficulty.hard",
  [Difficulty.Impossible]: "difficulty.impossible",
};

export const difficultyName = (difficulty: Difficulty) => translate(difficultyKeys[difficulty]);

/**
 * How many players a team can have, rounded down: 13 players in 3 teams give 4. A missing setting
 * or 0 teams gives 0, which also avoids a division by zero.
 */
export function playersPerTeam(
  playerTeams: TeamCountConfig | undefined,
  playerCount: number,
): number {
  if (!playerTeams) return 0;
  if (typeof playerTeams === "number") return Math.floor(playerCount / playerTeams);
  // Against nations, all humans are one team.
  return teamSizes.get(playerTeams) ?? playerCount;
}

/**
 * A fixed number is returned whatever the player count. For a named size, incomplete teams are
 * left out: 13 players in Duos make 6 teams.
 */
export function teamCount(playerTeams: TeamCountConfig | undefined, playerCount: number): number {
  if (typeof playerTeams === "number") return playerTeams;
  const perTeam = playersPerTeam(playerTeams, playerCount);
  return perTeam > 0 ? Math.floor(playerCount / perTeam) : 0;
}

/**
 * Leads from sizes to names, so that a numeric setting can find the special word too: 10 players
 * in 5 teams lead from 2 to Duos.
 */
const teamSizeNames = new Map([...teamSizes].map(([name, size]) => [size, name]));

/** For example "Free for all" or "3 teams of 4". */
export function teamModeLabel({
  gameMode,
  playerTeams,
  maxPlayers = 0,
}: Pick<GameConfig, "gameMode" | "playerTeams" | "maxPlayers">): string {
  if (gameMode !== GameMode.Team) return translate("game_mode.ffa");
  if (playerTeams === HumansVsNations) {
    return maxPlayers > 0
      ? translate("public_lobby.teams_hvn_detailed", { num: localNumber(maxPlayers) })
      : translate("public_lobby.teams_hvn");
  }

  // Some languages have special words for teams of two, three and four.
  const teams = teamCount(playerTeams, maxPlayers);
  const perTeam = teams > 0 ? Math.floor(maxPlayers / teams) : 0;
  const sizeName = typeof playerTeams === "string" ? playerTeams : teamSizeNames.get(perTeam);
  const sizeLabel =
    sizeName &&
    translateIfKnown(`public_lobby.teams_${sizeName}`, { team_count: localNumber(teams) });
  // An empty translation also falls through to the composed label.
  if (sizeLabel) return sizeLabel;

  const label = translate("public_lobby.teams", { num: localNumber(teams) });
  if (perTeam === 0) return label;
  return `${label} ${translate("public_lobby.players_per_team", { num: localNumber(perTeam) })}`;
}

export interface GameModifierBadge {
  /** The setting's label in the window of a private lobby's host. */
  labelKey: TextKey;
  badgeKey: TextKey;
  badgeParams?: TextParams;
  value?: number;
  formattedValue?: string;
}

/** One badge for each special rule of a public lobby. */
export function publicGameModifierBadges(
  modifiers: PublicGameModifiers | undefined,
): GameModifierBadge[] {
  if (!modifiers) return [];
  const badges: GameModifierBadge[] = [];
  const add = (
    name: TextKeyPart<"host_modal."> & TextKeyPart<"public_game_modifier.">,
    details?: Partial<GameModifierBadge>,
  ) =>
    badges.push({
      labelKey: `host_modal.${name}`,
      badgeKey: `public_game_modifier.${name}`,
      ...details,
    });

  if (modifiers.isRandomSpawn) add("random_spawn");
  if (modifiers.isCompact) add("compact_map");
  if (modifiers.isCrowded) add("crowded");
  if (modifiers.isHardNations) add("hard_nations");
  if (modifiers.startingGold) {
    // `toPrecision` pads 5 to "5.00000000000", and `Number` drops the zeros again, so 5,000,000
    // gold reads "5M" in English.
    const millions = Number((modifiers.startingGold / 1_000_000).toPrecision(12));
    const amount = formatMillions(millions, currentLanguage());
    add("starting_gold", {
      badgeParams: { amount },
      value: modifiers.startingGold,
      formattedValue: amount,
    });
  }
  if (modifiers.waterNukes) add("water_nukes");
  return badges;
}

/**
 * Badges without parameters pass undefined, which becomes `EMPTY_PARAMS`, so texts without
 * placeholders skip the message formatter.
 */
export function publicGameModifierBadgeTexts(modifiers: PublicGameModifiers | undefined): string[] {
  return publicGameModifierBadges(modifiers).map(({ badgeKey, badgeParams }) =>
    translate(badgeKey, badgeParams),
  );
}
