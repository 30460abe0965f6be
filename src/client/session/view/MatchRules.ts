import type { Config } from "../../../simulation/rules/Config";
import type { UserSettings } from "../../foundation/settings/UserSettings";
import type { Theme } from "../colors/Theme";

/** The rules of a match on the page, which include the player's settings and the map's colours. */
export type MatchRules = Config<UserSettings, Theme>;
