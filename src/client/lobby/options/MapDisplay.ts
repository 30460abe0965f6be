/*
 * Shows a map as a card with picture, name and medals, and fetches its data only when the card
 * comes near the visible area. Each card's observer puts its load into a queue shared by all
 * cards, and `beginLoads` runs at most two at a time. A card that leaves the area or the page
 * before its turn gives up its place. After a failure, the card can be observed again when the
 * browser is back online or the card is attached anew.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { GameMapType } from "../../../protocol/maps";
import { Difficulty } from "../../../protocol/vocabulary";
import { difficultyName } from "../../foundation/text/matchLabels";
import { translate } from "../../foundation/text/translate";
import { onWindow } from "../../kit/pageListeners";
import { cachedMapLoader } from "../../session/stores/cachedMapLoader";

const medals = [Difficulty.Easy, Difficulty.Medium, Difficulty.Hard, Difficulty.Impossible];

const isMapKey = (key: string): key is keyof typeof GameMapType => key in GameMapType;

const margin = "200px";
/** `rootMargin` has no effect inside the element that scrolls, but `scrollMargin` does. */
const observedArea = { rootMargin: margin, scrollMargin: margin };

/** Leaves other requests room in the browser's six connections. New servers are slow with maps. */
const maxLoads = 2;
/** The loads of visible cards that wait until fewer than `maxLoads` run. */
const waitingLoads = new Set<() => Promise<void>>();
/**
 * The number of loads now running, over all cards.
 */
let loadCount = 0;

/**
 * With three visible cards, two loads start and the third waits. When one ends, the count falls
 * from 2 to 1 and the third begins.
 */
function beginLoads(): void {
  for (const load of waitingLoads) {
    if (loadCount >= maxLoads) return;
    // Removed before it runs, so a load cannot start twice. A set may lose entries while it is
    // being iterated.
    waitingLoads.delete(load);
    loadCount++;
    // `loadMapData` catches its own errors, and `finally` frees the slot in either case.
    // Otherwise, failures would use up both slots and stop the queue.
    void load().finally(() => {
      loadCount--;
      beginLoads();
    });
  }
}

/** The card of one map. It loads its content when it is about to scroll into view. */
@customElement("map-display")
export class MapDisplay extends LitElement {
  /** The key of the map's name in `GameMapType`. */
  @property() mapKey = "";
  @property({ type: Boolean }) selected = false;
  /** The name of the map in the player's language. */
  @property() translation = "";
  @property({ type: Boolean }) showMedals = false;
  @property({ attribute: false }) wins: ReadonlySet<Difficulty> = new Set();

  @state() private mapWebpPath?: string;
  @state() private mapName?: string;
  @state() private isLoading = true;
  /**
   * Assumed until the manifest is read. Maps without nations show no medals.
   */
  @state() private hasNations = true;

  private readonly observer = new IntersectionObserver((entries) => {
    // Several changes can arrive together, and only the last one tells where the card is now. The
    // load is one fixed function per card, so the set holds it once and can find it again to
    // delete it.
    if (entries.at(-1)?.isIntersecting) waitingLoads.add(this.loadMapData);
    else waitingLoads.delete(this.loadMapData);
    beginLoads();
  }, observedArea);
  /** False again after a failure, so that the card is loaded once more. */
  private hasStartedLoading = false;

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    this.loadWhenVisible();
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    this.observer.disconnect();
    // Stops a load that is still waiting. One that already runs continues to its end.
    waitingLoads.delete(this.loadMapData);
  }

  @onWindow("online")
  loadWhenVisible(): void {
    // Without this check, coming back online would load finished cards again.
    if (!this.hasStartedLoading) this.observer.observe(this);
  }

  private readonly loadMapData = async (): Promise<void> => {
    this.hasStartedLoading = true;
    // One load is enough, so scrolling no longer matters from here on.
    this.observer.disconnect();
    if (!this.mapKey) return;
    try {
      // A key that is not in `GameMapType` is passed on unchanged as the map itself.
      const map = isMapKey(this.mapKey) ? GameMapType[this.mapKey] : this.mapKey;
      const mapData = cachedMapLoader.getMapData(map);
      // Set before the manifest is awaited, so the picture can still be shown if only the manifest
      // fails.
      this.mapWebpPath = mapData.webpPath;
      const manifest = await mapData.manifest();
      this.mapName = manifest.name;
      this.hasNations = Array.isArray(manifest.nations) && manifest.nations.length > 0;
    } catch (error) {
      console.error("Failed to load map data:", error);
      this.hasStartedLoading = false;
    } finally {
      this.isLoading = false;
    }
  };

  private readonly noteMissingPicture = (): void => {
    // Shows the error text in place of the image. A later load then creates a new image element,
    // which requests the picture again even if the path is the same.
    this.mapWebpPath = undefined;
    this.hasStartedLoading = false;
  };

  private readonly handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key !== "Enter" && event.key !== " ") return;
    // Keeps the space bar from scrolling the page. A `div` does not react to keys like a button,
    // so the key press becomes a click that bubbles to the same listeners as a mouse click.
    event.preventDefault();
    (event.currentTarget as HTMLElement).click();
  };

  override render() {
    // The translated name wins. The manifest's name fills in only if there is none.
    const name = this.translation || this.mapName;
    return html`
      <div
        class="map-card ${this.selected ? "chosen" : ""}"
        role="button"
        tabindex="0"
        aria-pressed=${this.selected}
        aria-label=${this.translation}
        @keydown=${this.handleKeyDown}
      >
        ${this.renderPicture(name)}
        ${this.showMedals && this.hasNations ? this.renderMedals() : nothing}
        <span class="map-card-name">${name}</span>
      </div>
    `;
  }

  private renderPicture(name = "") {
    // Loading is checked first, because a missing path means an error only after the load has
    // ended.
    if (this.isLoading) {
      return html`<div class="map-card-picture animate-pulse">
        ${translate("map_component.loading")}
      </div>`;
    }
    if (!this.mapWebpPath) {
      return html`<div class="map-card-picture text-danger">
        ${translate("map_component.error")}
      </div>`;
    }
    return html`
      <img
        class="map-card-picture"
        src=${this.mapWebpPath}
        alt=${name}
        draggable="false"
        @error=${this.noteMissingPicture}
      />
    `;
  }

  private renderMedals() {
    // All four medals are drawn, and those not yet won are faded.
    return html`
      <span class="map-card-medals">
        ${medals.map(
          (difficulty) => html`
            <span
              class="medal ${difficulty.toLowerCase()} ${this.wins.has(difficulty) ? "" : "opacity-25"}"
              title=${difficultyName(difficulty)}
            ></span>
          `,
        )}
      </span>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "map-display": MapDisplay;
  }
}
