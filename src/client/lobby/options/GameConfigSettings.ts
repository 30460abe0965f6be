/*
 * Draws the option panel of a match from one `settings` object: map, difficulty, mode, teams,
 * options and units. Data flows down into cards, sliders and the map picker, and each choice goes
 * back up through `raise` as a typed event. Nothing changes on the panel until the parent answers
 * with new settings. Most choices share the button from `renderChoice`, so they look and behave
 * alike.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, property } from "lit/decorators.js";
import { MAX_COMPUTER_PLAYERS } from "../../../protocol/match/gameConfig";
import {
  Difficulty,
  Duos,
  GameMode,
  HumansVsNations,
  Quads,
  type TeamCountConfig,
  Trios,
  type UnitType,
} from "../../../protocol/vocabulary";
import { unitTypeOptions } from "../../foundation/buildCatalogue";
import { difficultyName } from "../../foundation/text/matchLabels";
import { localNumber } from "../../foundation/text/numberTexts";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { unitName } from "../../foundation/text/unitName";
import { type IconName, icon } from "../../kit/icons";
import type {
  GameConfigSettingsData,
  GameConfigSettingsEvents,
  ToggleOption,
} from "./GameConfigSettingsData";
import "../../kit/widgets/DifficultyDisplay";
import "./FluentSlider";
import "./MapPicker";
import "./ToggleInputCard";

/**
 * The cards appear in this order.
 */
const difficulties = [
  Difficulty.Easy,
  Difficulty.Medium,
  Difficulty.Hard,
  Difficulty.Impossible,
] as const;

/**
 * Each mode with the key of its label. `as const` keeps the keys as exact strings instead of
 * widening them to `string`.
 */
const gameModes = [
  [GameMode.FFA, "game_mode.ffa"],
  [GameMode.Team, "game_mode.teams"],
] as const;

/**
 * Fixed numbers of teams come first, then the named configurations. `teamCountLabel` must have a
 * text for every entry.
 */
const teamCountOptions: readonly TeamCountConfig[] = [
  2,
  3,
  4,
  5,
  6,
  7,
  Quads,
  Trios,
  Duos,
  HumansVsNations,
];

/**
 * The panel with all options of a match. Its parent element stores the options. The panel only
 * shows them, and sends an event for each change by the player.
 */
@customElement("game-config-settings")
export class GameConfigSettings extends LitElement {
  /**
   * Lit compares by identity, so the parent must assign a new object. Changing a field inside the
   * old one does not render the panel again.
   */
  @property({ attribute: false }) settings?: GameConfigSettingsData;

  /**
   * Without a shadow root, the page's styles reach the panel, and its events bubble straight to
   * the parent element.
   */
  override createRenderRoot(): this {
    return this;
  }

  /**
   * The type parameter ties the detail to the event name, so a wrong pair does not compile.
   */
  private raise<Name extends keyof GameConfigSettingsEvents>(
    name: Name,
    detail: GameConfigSettingsEvents[Name],
  ): void {
    this.dispatchEvent(new CustomEvent(name, { detail, bubbles: true }));
  }

  override render() {
    // Stays empty until the parent has supplied the settings.
    if (!this.settings) return nothing;
    const { map, difficulty, gameMode, teamCount, options, unitTypes } = this.settings;
    // The imports without names at the top define the custom elements used in these templates. The
    // map picker reports through callback properties, which are turned into events here. The team
    // counts are left out in free-for-all, but the chosen count stays in the settings.
    return html`
      <div class="flex flex-col gap-8">
        ${renderSection(
          "map",
          "map.map",
          html`
            <map-picker
              .selectedMap=${map.selected}
              .useRandomMap=${map.useRandom}
              .randomMapDivider=${map.randomMapDivider ?? false}
              .showMedals=${map.showMedals ?? false}
              .includeSoloOnlyMaps=${map.includeSoloOnlyMaps ?? false}
              .mapWins=${map.mapWins ?? new Map()}
              .onSelectMap=${(chosen: typeof map.selected) => this.raise("map-selected", { map: chosen })}
              .onSelectRandom=${() => this.raise("random-map-selected", {})}
            ></map-picker>
          `,
        )}
        ${renderSection("skull", "difficulty.difficulty", this.renderDifficulties(difficulty))}
        ${renderSection("flag", "host_modal.mode", this.renderModes(gameMode.selected))}
        ${gameMode.selected === GameMode.FFA ? nothing : this.renderTeamCounts(teamCount.selected)}
        ${renderSection("sliders", options.titleKey, this.renderOptionCards(options))}
        ${renderSection("factory", unitTypes.titleKey, this.renderUnits(unitTypes.disabledUnits))}
      </div>
    `;
  }

  /**
   * `disabled` locks all difficulties together, and the selected one stays marked.
   */
  private renderDifficulties({ selected, disabled }: GameConfigSettingsData["difficulty"]) {
    return html`
      <div class="option-grid">
        ${difficulties.map((difficulty) =>
          renderChoice({
            isChosen: difficulty === selected,
            disabled,
            onClick: () => this.raise("difficulty-selected", { difficulty }),
            content: html`
              <difficulty-display .difficultyKey=${difficulty}></difficulty-display>
              <span>${difficultyName(difficulty)}</span>
            `,
          }),
        )}
      </div>
    `;
  }

  private renderModes(selected: GameMode) {
    return html`
      <div class="option-grid">
        ${gameModes.map(([mode, labelKey]) =>
          renderChoice({
            isChosen: mode === selected,
            onClick: () => this.raise("game-mode-selected", { mode }),
            content: translate(labelKey),
          }),
        )}
      </div>
    `;
  }

  /**
   * Only shown when the mode is not free-for-all. The selection is compared with `===`, so `4` and
   * a named configuration are distinct choices.
   */
  private renderTeamCounts(selected: TeamCountConfig) {
    return html`
      <section>
        <h4 class="option-heading">${translate("host_modal.team_count")}</h4>
        <div class="option-grid">
          ${teamCountOptions.map((count) =>
            renderChoice({
              isChosen: count === selected,
              onClick: () => this.raise("team-count-selected", { count }),
              content: teamCountLabel(count),
            }),
          )}
        </div>
      </section>
    `;
  }

  private renderOptionCards({
    bots,
    nations,
    toggles,
    inputCards,
  }: GameConfigSettingsData["options"]) {
    // A slider's card counts as chosen above 0. Both sliders send the same `value-changed` event,
    // so it is raised again under its own name to tell bots from nations. Only the nations have a
    // default to label. The cards in `inputCards` are inserted as they are, after the visible
    // toggles.
    return html`
      <div class="option-grid">
        <div class="option-card ${bots.value > 0 ? "chosen" : ""}">
          <fluent-slider
            .min=${0}
            .max=${MAX_COMPUTER_PLAYERS}
            .step=${1}
            .value=${bots.value}
            .labelKey=${bots.labelKey}
            .disabledKey=${bots.disabledKey}
            @value-changed=${({ detail }: CustomEvent<{ value: number }>) => this.raise("bots-changed", detail)}
          ></fluent-slider>
        </div>
        ${
          nations && !nations.hidden
            ? html`
              <div class="option-card ${nations.value > 0 ? "chosen" : ""}">
                <fluent-slider
                  .min=${0}
                  .max=${MAX_COMPUTER_PLAYERS}
                  .step=${1}
                  .value=${nations.value}
                  .defaultValue=${nations.defaultValue}
                  .defaultLabelKey=${"common.map_default"}
                  .labelKey=${nations.labelKey}
                  .disabledKey=${nations.disabledKey}
                  @value-changed=${({ detail }: CustomEvent<{ value: number }>) => this.raise("nations-changed", detail)}
                ></fluent-slider>
              </div>
            `
            : nothing
        }
        ${toggles.filter(({ hidden }) => !hidden).map((toggle) => this.renderToggle(toggle))}
        ${inputCards}
      </div>
    `;
  }

  private renderToggle({ labelKey, checked }: ToggleOption) {
    return renderChoice({
      isChosen: checked,
      // The detail holds the new state: pressing an option that is on sends `checked: false`.
      onClick: () => this.raise("option-toggle-changed", { labelKey, checked: !checked }),
      content: translate(labelKey),
    });
  }

  /**
   * The settings list the disabled units, so a unit is marked as chosen if it is not in that list.
   * Unlike the option toggles, `checked` here is the state before the press: pressing an enabled
   * unit sends true.
   */
  private renderUnits(disabledUnits: readonly UnitType[]) {
    return html`
      <div class="option-grid">
        ${unitTypeOptions.map((unit) => {
          const isEnabled = !disabledUnits.includes(unit);
          return renderChoice({
            isChosen: isEnabled,
            onClick: () => this.raise("unit-toggle-changed", { unit, checked: isEnabled }),
            content: unitName(unit),
          });
        })}
      </div>
    `;
  }
}

function teamCountLabel(count: TeamCountConfig): string {
  // A number fills a general text, so 4 needs no text of its own.
  if (typeof count === "number")
    return translate("public_lobby.teams", { num: localNumber(count) });
  // Named configurations become part of the text key, so each one needs a matching
  // `host_modal.teams_` text. Humans against nations instead shares the text of the public
  // lobbies.
  return translate(
    count === HumansVsNations ? "public_lobby.teams_hvn" : `host_modal.teams_${count}`,
  );
}

function renderSection(iconName: IconName, titleKey: TextKey, content: unknown) {
  return html`
    <section>
      <h3 class="option-title">${icon(iconName, "size-5")} ${translate(titleKey)}</h3>
      ${content}
    </section>
  `;
}

/**
 * What `renderChoice` needs for one card. `content` can be plain text or a template.
 */
interface Choice {
  isChosen: boolean;
  disabled?: boolean;
  onClick: () => void;
  content: unknown;
}

function renderChoice({ isChosen, disabled = false, onClick, content }: Choice) {
  // `aria-pressed` must be written out as "true" or "false", so it is a normal attribute.
  // `disabled` works by its mere presence, so `?` removes it when false.
  return html`
    <button
      type="button"
      class="option-card option-choice ${isChosen ? "chosen" : ""}"
      aria-pressed=${isChosen}
      ?disabled=${disabled}
      @click=${onClick}
    >
      ${content}
    </button>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "game-config-settings": GameConfigSettings;
  }
}
