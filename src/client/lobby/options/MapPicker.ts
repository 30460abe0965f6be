/*
 * Lets a player pick a map from a short featured list or from all categories, or ask for a random
 * one. The parent passes in the current choice and the callbacks. A click only calls back, and the
 * highlight moves when the parent passes new properties. The one piece of state kept here is which
 * tab is open. Both tabs build their cards through `renderMaps` and `renderMap`, and the random
 * card stands below them in either tab.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { repeat } from "lit/directives/repeat.js";
import {
  GameMapType,
  isSoloOnlyMap,
  type MapCategory,
  mapCategories,
} from "../../../protocol/maps";
import type { Difficulty } from "../../../protocol/vocabulary";
import { translateMapName } from "../../foundation/text/matchLabels";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import type { MapWins } from "./GameConfigSettingsData";
import "./MapDisplay";

/**
 * Cards appear in this order. `shownFeaturedMaps` may put one more in front.
 */
const featuredMaps: readonly GameMapType[] = [
  GameMapType.World,
  GameMapType.Europe,
  GameMapType.NorthAmerica,
  GameMapType.SouthAmerica,
  GameMapType.Asia,
  GameMapType.Africa,
  GameMapType.Japan,
];

/**
 * Turns the enum around, from a map's value back to its key, because `map-display` is given the
 * key while the rest of the picker works with values.
 */
const mapKeys = new Map(Object.entries(GameMapType).map(([key, map]) => [map, key] as const));
/**
 * `Object.keys` is typed as plain strings, hence the cast. The order of the sections on the page
 * is the order of the keys in `mapCategories`.
 */
const categories = Object.keys(mapCategories) as MapCategory[];
/**
 * One shared set, so that a map without wins gets the same object at each render and Lit sees no
 * changed property.
 */
const noWins: ReadonlySet<Difficulty> = new Set();

/** Shows the maps to choose from. Its parent element stores the choice. */
@customElement("map-picker")
export class MapPicker extends LitElement {
  @property() selectedMap: GameMapType = GameMapType.World;
  @property({ type: Boolean }) useRandomMap = false;
  @property({ type: Boolean }) showMedals = false;
  @property({ type: Boolean }) randomMapDivider = false;
  @property({ type: Boolean }) includeSoloOnlyMaps = false;
  @property({ attribute: false }) mapWins: MapWins = new Map();
  @property({ attribute: false }) onSelectMap?: (map: GameMapType) => void;
  @property({ attribute: false }) onSelectRandom?: () => void;

  /**
   * Not a property, because the parent has no say in it. Each new picker starts on the featured
   * tab.
   */
  @state() private showAllMaps = false;

  /**
   * Renders into the element itself instead of a shadow root, so that the style sheets of the page
   * reach the classes used below.
   */
  override createRenderRoot(): this {
    return this;
  }

  /** Adds the chosen map in front if it is not a featured one. */
  private get shownFeaturedMaps(): readonly GameMapType[] {
    // Without the extra card, a choice made on the other tab would not be visible here. With a
    // random map nothing is added, as no single card is highlighted then. A selected solo-only map
    // is also left out while such maps are not offered.
    const isMissing =
      !this.useRandomMap &&
      !featuredMaps.includes(this.selectedMap) &&
      (this.includeSoloOnlyMaps || !isSoloOnlyMap(this.selectedMap));
    return isMissing ? [this.selectedMap, ...featuredMaps] : featuredMaps;
  }

  override render() {
    return html`
      <div class="mb-4 flex gap-2" role="tablist" aria-label=${translate("map.map")}>
        ${this.renderTab("map.featured", false)} ${this.renderTab("map.all", true)}
      </div>
      <div class="flex flex-col gap-6">
        ${
          this.showAllMaps
            ? repeat(
                categories,
                (category) => category,
                (category) =>
                  category === "solo_only" && !this.includeSoloOnlyMaps
                    ? nothing
                    : this.renderMaps(category, mapCategories[category]),
              )
            : this.renderMaps("featured", this.shownFeaturedMaps)
        }
        ${this.renderSpecial()}
      </div>
    `;
  }

  private renderTab(titleKey: TextKey, showAllMaps: boolean) {
    const isSelected = this.showAllMaps === showAllMaps;
    return html`
      <button
        type="button"
        role="tab"
        class="option-tab ${isSelected ? "chosen" : ""}"
        aria-selected=${isSelected}
        @click=${() => {
          this.showAllMaps = showAllMaps;
        }}
      >
        ${translate(titleKey)}
      </button>
    `;
  }

  /**
   * The category is also the last part of the translation key, so a new category needs a text
   * under `map_categories`.
   */
  private renderMaps(category: MapCategory | "featured", maps: readonly GameMapType[]) {
    return html`
      <section>
        <h4 class="option-heading">${translate(`map_categories.${category}`)}</h4>
        <div class="map-grid">
          ${repeat(
            maps,
            (map) => map,
            (map) => this.renderMap(map),
          )}
        </div>
      </section>
    `;
  }

  /**
   * While the random map is on, no card is highlighted, even though `selectedMap` still holds a
   * map.
   */
  private renderMap(map: GameMapType) {
    return html`
      <map-display
        .mapKey=${mapKeys.get(map) ?? ""}
        .translation=${translateMapName(map)}
        .selected=${!this.useRandomMap && this.selectedMap === map}
        .showMedals=${this.showMedals}
        .wins=${this.mapWins.get(map) ?? noWins}
        @click=${() => this.onSelectMap?.(map)}
      ></map-display>
    `;
  }

  private renderSpecial() {
    return html`
      <section class=${this.randomMapDivider ? "border-t border-white/10 pt-6" : ""}>
        <h4 class="option-heading">${translate("map_categories.special")}</h4>
        <div class="map-grid">
          <button
            type="button"
            class="map-card ${this.useRandomMap ? "chosen" : ""}"
            aria-pressed=${this.useRandomMap}
            @click=${() => this.onSelectRandom?.()}
          >
            <img class="map-card-picture" src="/images/RandomMap.webp" alt="" draggable="false" />
            <span class="map-card-name">${translate("map.random")}</span>
          </button>
        </div>
      </section>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "map-picker": MapPicker;
  }
}
