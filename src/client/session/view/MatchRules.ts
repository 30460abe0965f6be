import type { Config } from "../../../simulation/rules/Config";
import type { UserSettings } from "../../foundation/settings/UserSettings";
import type { Theme } from "../colors/Theme";

/** The rules of a match as the page holds them: with the player's settings and the map's colours. */
export type MatchRules = Config<UserSettings, Theme>;
