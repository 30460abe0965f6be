import type { GameMapType } from "../../../protocol/maps";
import type { Difficulty, GameMode, TeamCountConfig, UnitType } from "../../../protocol/vocabulary";
import type { TextKey } from "../../foundation/text/textKeys";

/** The difficulties at which a player has won on each map. */
export type MapWins = ReadonlyMap<string, ReadonlySet<Difficulty>>;

/** Everything that the option panel shows. Whoever holds the panel holds the values. */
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
      /** As many as the map has by itself. */
      defaultValue: number;
      hidden?: boolean;
    };
    toggles: readonly ToggleOption[];
    /** Templates of ready-made cards, as a rule `toggle-input-card` elements. */
    inputCards: readonly unknown[];
  };
  unitTypes: { titleKey: TextKey; disabledUnits: readonly UnitType[] };
}

interface CountOption {
  value: number;
  labelKey: TextKey;
  /** Stands in place of 0. */
  disabledKey: TextKey;
}

export interface ToggleOption {
  /** Also tells the options apart. */
  labelKey: TextKey;
  checked: boolean;
  hidden?: boolean;
}

/** What the panel raises, by the names of its events. */
export interface GameConfigSettingsEvents {
  "map-selected": { map: GameMapType };
  "random-map-selected": Record<string, never>;
  "difficulty-selected": { difficulty: Difficulty };
  "game-mode-selected": { mode: GameMode };
  "team-count-selected": { count: TeamCountConfig };
  "option-toggle-changed": { labelKey: TextKey; checked: boolean };
  "bots-changed": { value: number };
  "nations-changed": { value: number };
  /** `checked` says whether the unit was allowed until now, and so is to be disabled. */
  "unit-toggle-changed": { unit: UnitType; checked: boolean };
}

export type GameConfigSettingsEvent<Name extends keyof GameConfigSettingsEvents> = CustomEvent<
  GameConfigSettingsEvents[Name]
>;
