/*
 * Keeps the options of a match in one object, passes them down to the settings panel and turns the
 * panel's events into changes of that object. Choosing a map also loads its manifest, which
 * supplies the default number of nations. The player may move a slider or choose another map in
 * the meantime, so a late manifest is checked before its number is stored. Subclasses supply the
 * cards, the switches, the texts and the way the maps are shown.
 */
import { html } from "lit";
import { state } from "lit/decorators.js";
import type { GameMapType } from "../../../protocol/maps";
import { type GameConfig, MAX_COMPUTER_PLAYERS } from "../../../protocol/match/gameConfig";
import { GameMode } from "../../../protocol/vocabulary";
import type { TextKey } from "../../foundation/text/textKeys";
import { BaseModal } from "../../kit/modal/BaseModal";
import { cachedMapLoader } from "../../session/stores/cachedMapLoader";
import { prefetchMap } from "../../session/stores/prefetchMap";
import {
  botsForCompactMap,
  compactNationCount,
  nationsForCompactMap,
  nationsFromConfigValue,
} from "./computerPlayers";
import type { GameConfigSettingsData, GameConfigSettingsEvent } from "./GameConfigSettingsData";
import { defaultOptions, type MatchOptions } from "./matchOptions";
import { type NumberCard, renderNumberCard } from "./numberCards";
import { pickRandomMap } from "./pickRandomMap";
import { toggleDisabledUnit } from "./toggleDisabledUnit";
import "./GameConfigSettings";

/** A switch of the panel: its label, and the option that it changes. */
export interface Toggle {
  /**
   * Also identifies the switch: the panel's event brings back this key, and `switchOption` takes
   * the first toggle that has it. Two toggles of one page must therefore not share a label.
   */
  readonly labelKey: TextKey;
  readonly field:
    | "instantBuild"
    | "waterNukes"
    | "randomSpawn"
    | "donateGold"
    | "donateTroops"
    | "infiniteGold"
    | "infiniteTroops"
    | "compactMap";
}

/** A page on which a player chooses the map and the options of a match. */
export abstract class MatchSetupModal extends BaseModal {
  /**
   * A copy, so that the shared defaults stay as they are. The methods here replace this object and
   * do not write into it, because Lit notices a new object but not a changed field.
   */
  @state() protected options: MatchOptions = { ...defaultOptions };
  /** Matches must not begin before this resolves, or they would have no nations. */
  protected nationCount = Promise.resolve();
  /** True until the chosen map is loaded, or the player has set the number of nations. */
  @state() private awaitsNationCount = false;

  /** The section of the translations that contains the labels of the options. */
  protected abstract readonly textSection: "host_modal" | "single_modal";
  protected abstract readonly numberCards: readonly NumberCard[];
  protected abstract readonly toggles: readonly Toggle[];

  protected change(changes: Partial<MatchOptions>): void {
    this.options = { ...this.options, ...changes };
  }

  /** Separate from `change`, so that subclasses can react to sliders with a delay. */
  protected moveSlider(field: "bots" | "nations", value: number): void {
    // A number that the player sets while the manifest is still loading wins: `readNationCount`
    // sees the cleared flag and keeps it.
    if (field === "nations") this.awaitsNationCount = false;
    this.options = { ...this.options, [field]: value };
  }

  /**
   * The new map must be stored before `loadNationCount` runs, since that reads the map from the
   * options. Both happen before the first wait, so the panel shows the new map and the loading
   * state together.
   */
  protected async chooseMap(selectedMap: GameMapType, useRandomMap: boolean): Promise<void> {
    this.options = { ...this.options, selectedMap, useRandomMap };
    // If this fails, the match loads the map itself.
    prefetchMap(selectedMap).catch(() => {});
    await this.loadNationCount();
  }

  /** Sets the number of nations to `chosen`, or else to the default of the map. */
  protected loadNationCount(chosen?: GameConfig["nations"]): Promise<void> {
    // Stored as well as returned, so that code which waits for `nationCount` gets the load that
    // was started last.
    this.nationCount = this.readNationCount(chosen);
    return this.nationCount;
  }

  /**
   * Remembers the map it started with and compares it after the wait. For a map with 41 nations
   * the result is 41, or 10 if the map is compact, unless a `chosen` value was passed in or the
   * player has moved the slider. Errors are caught here, so the promise resolves even when loading
   * fails.
   */
  private async readNationCount(chosen?: GameConfig["nations"]): Promise<void> {
    const map = this.options.selectedMap;
    this.awaitsNationCount = true;
    try {
      const manifest = await cachedMapLoader.getMapData(map).manifest();
      // The player has chosen another map since, and that map's own load sets the number. The
      // `finally` block still runs after this return.
      if (this.options.selectedMap !== map) return;
      const defaultNationCount = manifest.nations.length;
      const usual = this.options.compactMap
        ? compactNationCount(defaultNationCount)
        : defaultNationCount;
      const count = chosen ? nationsFromConfigValue(chosen, defaultNationCount) : usual;
      // The flag is false here if the slider was moved during the wait. The default is still
      // updated below, because `compactMap` and the final configuration compare against it.
      const nations = this.awaitsNationCount ? count : this.options.nations;
      this.options = { ...this.options, defaultNationCount, nations };
    } catch (error) {
      // Both nation numbers keep the values they had before.
      console.warn("Failed to load nation count", error);
    } finally {
      // A load for an earlier map must not end the loading state of the current one.
      if (this.options.selectedMap === map) this.awaitsNationCount = false;
    }
  }

  /** Donations are on in team games and off in others, until the player changes them. */
  private chooseMode(gameMode: GameMode): void {
    const isTeamGame = gameMode === GameMode.Team;
    this.change({ gameMode, donateGold: isTeamGame, donateTroops: isTeamGame });
  }

  private changeCount(field: "bots" | "nations", value: number): void {
    // Both limits are included. A value outside them is dropped, not clamped, and NaN fails both
    // comparisons.
    if (value >= 0 && value <= MAX_COMPUTER_PLAYERS) this.moveSlider(field, value);
  }

  private switchOption(labelKey: string, checked: boolean): void {
    // An unknown label changes nothing.
    const field = this.toggles.find((toggle) => toggle.labelKey === labelKey)?.field;
    if (!field) return;
    const { bots, nations, defaultNationCount } = this.options;
    if (field !== "compactMap") this.change({ [field]: checked });
    else {
      // Bots and nations move with the map size only if they still have the default for the old
      // size. With a default of 41, switching on turns 41 nations into 10 and switching off turns
      // 10 back into 41, while 17 stays 17 both ways.
      this.change({
        compactMap: checked,
        bots: botsForCompactMap(bots, checked),
        nations: nationsForCompactMap(nations, defaultNationCount, checked),
      });
    }
  }

  private get settings(): GameConfigSettingsData {
    // Difficulty is disabled when there are no nations, but not during loading, when a 0 may only
    // mean that the number is not known yet. The loading text is spread last so that it replaces
    // the usual `disabledKey`.
    const { options, textSection, awaitsNationCount } = this;
    const texts = (name: "bots" | "nations") =>
      ({
        labelKey: `${textSection}.${name}`,
        disabledKey: `${textSection}.${name}_disabled`,
      }) as const;
    return {
      map: { selected: options.selectedMap, useRandom: options.useRandomMap, ...this.mapChoice },
      difficulty: {
        selected: options.selectedDifficulty,
        disabled: options.nations === 0 && !awaitsNationCount,
      },
      gameMode: { selected: options.gameMode },
      teamCount: { selected: options.teamCount },
      options: {
        titleKey: `${textSection}.options_title`,
        bots: { value: options.bots, ...texts("bots") },
        nations: {
          value: options.nations,
          defaultValue: options.defaultNationCount,
          ...texts("nations"),
          ...(awaitsNationCount && { disabledKey: "map_component.loading" }),
        },
        toggles: this.toggles.map(({ labelKey, field }) => ({ labelKey, checked: options[field] })),
        inputCards: this.numberCards.map((card) =>
          renderNumberCard(card, options, (changes) => this.change(changes)),
        ),
      },
      unitTypes: {
        titleKey: `${textSection}.enables_title`,
        disabledUnits: options.disabledUnits,
      },
    };
  }

  /** How the panel shows the maps. */
  protected abstract get mapChoice(): Omit<GameConfigSettingsData["map"], "selected" | "useRandom">;

  protected renderSettings() {
    // The random pick draws from the same range of maps that the picker offers. Its result is
    // stored as `selectedMap` like any other choice, so it can be loaded and its nations counted
    // before the match.
    const includeSoloOnly = this.mapChoice.includeSoloOnlyMaps;
    return html`
      <game-config-settings
        .settings=${this.settings}
        @map-selected=${({ detail }: GameConfigSettingsEvent<"map-selected">) =>
          this.chooseMap(detail.map, false)}
        @random-map-selected=${() => this.chooseMap(pickRandomMap({ includeSoloOnly }), true)}
        @difficulty-selected=${({ detail }: GameConfigSettingsEvent<"difficulty-selected">) =>
          this.change({ selectedDifficulty: detail.difficulty })}
        @game-mode-selected=${({ detail }: GameConfigSettingsEvent<"game-mode-selected">) =>
          this.chooseMode(detail.mode)}
        @team-count-selected=${({ detail }: GameConfigSettingsEvent<"team-count-selected">) =>
          this.change({ teamCount: detail.count })}
        @option-toggle-changed=${({ detail }: GameConfigSettingsEvent<"option-toggle-changed">) =>
          this.switchOption(detail.labelKey, detail.checked)}
        @unit-toggle-changed=${({ detail }: GameConfigSettingsEvent<"unit-toggle-changed">) =>
          this.change({
            disabledUnits: toggleDisabledUnit(
              this.options.disabledUnits,
              detail.unit,
              detail.checked,
            ),
          })}
        @bots-changed=${({ detail }: GameConfigSettingsEvent<"bots-changed">) =>
          this.changeCount("bots", detail.value)}
        @nations-changed=${({ detail }: GameConfigSettingsEvent<"nations-changed">) =>
          this.changeCount("nations", detail.value)}
      ></game-config-settings>
    `;
  }
}
