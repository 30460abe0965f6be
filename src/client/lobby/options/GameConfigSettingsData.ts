import type { GameMapType } from "../../../protocol/maps";
import type { Difficulty, GameMode, TeamCountConfig, UnitType } from "../../../protocol/vocabulary";
import type { TextKey } from "../../foundation/text/textKeys";

/** The difficulties at which a player has won on each map. */
export type MapWins = ReadonlyMap<string, ReadonlySet<Difficulty>>;

/** All values that the option panel shows. Its parent element stores them. */
export interface GameConfigSettingsData {
  map: {
    selected: GameMapType;
    useRandom: boolean;
    randomMapDivider?: boolean;
    showMedals?: boolean;
    includeSoloOnlyMaps?: boolean;
    mapWins?: MapWins;
  };
  difficulty: { selected: Difficulty; disabled: boolean };
  gameMode: { selected: GameMode };
  teamCount: { selected: TeamCountConfig };
  options: {
    titleKey: TextKey;
    bots: CountOption;
    nations?: CountOption & {
      /** The number of nations that the map has by default. */
      defaultValue: number;
      hidden?: boolean;
    };
    toggles: readonly ToggleOption[];
    /** Templates of complete cards, usually `toggle-input-card` elements. */
    inputCards: readonly unknown[];
  };
  unitTypes: { titleKey: TextKey; disabledUnits: readonly UnitType[] };
}

interface CountOption {
  value: number;
  labelKey: TextKey;
  /** Shown instead of 0. */
  disabledKey: TextKey;
}

export interface ToggleOption {
  /** Also identifies the option in events. */
  labelKey: TextKey;
  checked: boolean;
  hidden?: boolean;
}

/** The details of the panel's events, by the names of the events. */
export interface GameConfigSettingsEvents {
  "map-selected": { map: GameMapType };
  "random-map-selected": Record<string, never>;
  "difficulty-selected": { difficulty: Difficulty };
  "game-mode-selected": { mode: GameMode };
  "team-count-selected": { count: TeamCountConfig };
  "option-toggle-changed": { labelKey: TextKey; checked: boolean };
  "bots-changed": { value: number };
  "nations-changed": { value: number };
  /** `checked` is true if the unit was allowed until now, and must be disabled. */
  "unit-toggle-changed": { unit: UnitType; checked: boolean };
}

export type GameConfigSettingsEvent<Name extends keyof GameConfigSettingsEvents> = CustomEvent<
  GameConfigSettingsEvents[Name]
>;
