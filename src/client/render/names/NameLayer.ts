import type { NameViewData } from "../../../protocol/match/gameUpdates";
import { SeededRandom } from "../../../simulation/basics/SeededRandom";
import { AlternateViewEvent, GhostStructureChangedEvent } from "../../session/events/inputEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";
import type { Layer } from "../Layer";
import { labelSize, NameLabel } from "./NameLabel";
import { createNameRoot } from "./nameRoot";
import { findLargestPlayer } from "./playerIcons";

const CHECK_MS = 100;

/**
 * How long the camera scale must stay the same before names are drawn for it. Until then the
 * browser stretches the names, because drawing all of them again in each frame is slow.
 */
const REST_MS = 150;
const MAX_STRETCHED = 1.5;
const MIN_STRETCHED = 0.6;

/** In pixels. Smaller names can't be read. */
const MIN_SIZE = 7;
/** Above this camera scale, large names are hidden, because they would cover the map. */
const GROUND_ZOOM = 17;
const MAX_GROUND_SIZE = 100;
/** The opacity of all names while the player is placing a structure or a bomb. */
const PLACING_OPACITY = "0.3";

/** Shows the names of the players on their land. */
export class NameLayer implements Layer {
  /** The labels of all living players whose names have been visible at least once. */
  private readonly labels = new Map<PlayerView, NameLabel>();
  private readonly random = new SeededRandom(10);
  private root: HTMLElement | null = null;
  private firstPlace: PlayerView | null = null;
  private lastChecked = 0;
  private drawnZoom = 0;
  private zoom = 0;
  private lastZoomed = 0;

  constructor(private readonly match: MatchContext) {}

  init(): void {
    this.root = createNameRoot();
    const { eventBus, signal } = this.match;
    eventBus.on(AlternateViewEvent, this.onAlternateView, signal);
    eventBus.on(GhostStructureChangedEvent, this.onGhostChanged, signal);
  }

  destroy(): void {
    this.root?.remove();
    this.root = null;
    this.labels.clear();
  }

  private readonly onAlternateView = ({ alternateView }: AlternateViewEvent): void => {
    if (this.root) this.root.hidden = alternateView;
  };

  private readonly onGhostChanged = ({ ghostStructure }: GhostStructureChangedEvent): void => {
    if (this.root) this.root.style.opacity = ghostStructure === null ? "" : PLACING_OPACITY;
  };

  getTickIntervalMs(): number {
    return 1000;
  }

  tick(): void {
    this.firstPlace = findLargestPlayer(this.match.game);
  }

  renderLayer(): void {
    const { root } = this;
    if (!root || root.hidden) return;
    const now = Date.now();
    this.followCamera(root, now);
    if (now - this.lastChecked <= CHECK_MS) return;
    this.lastChecked = now;
    this.updateLabels(root, now);
  }

  private followCamera(root: HTMLElement, now: number): void {
    const { transformHandler } = this.match;
    const stretch = this.followZoom(transformHandler.scale, now);
    let { x, y } = transformHandler.worldToScreenCoordinates({ x: 0, y: 0 });
    if (stretch === 1) {
      // Letters between two pixels would be blurred.
      x = Math.round(x);
      y = Math.round(y);
    }
    const left = x - innerWidth / 2;
    const top = y - innerHeight / 2;
    root.style.transform = `translate3d(${left}px, ${top}px, 0) scale(${stretch})`;
  }

  /** Returns the factor by which the drawn names have to be stretched. */
  private followZoom(zoom: number, now: number): number {
    if (zoom !== this.zoom) {
      this.zoom = zoom;
      this.lastZoomed = now;
    }
    const stretch = zoom / this.drawnZoom;
    const isNear = stretch <= MAX_STRETCHED && stretch >= MIN_STRETCHED;
    if (isNear && now - this.lastZoomed < REST_MS) return stretch;
    if (stretch !== 1) this.drawFor(zoom);
    return 1;
  }

  private drawFor(zoom: number): void {
    this.drawnZoom = zoom;
    for (const { element } of this.labels.values()) element.style.scale = String(zoom);
  }

  private updateLabels(root: HTMLElement, now: number): void {
    for (const player of this.match.game.playerViews()) {
      const label = this.labels.get(player);
      const place = player.nameLocation();
      if (!place || !player.isAlive()) {
        label?.element.remove();
        this.labels.delete(player);
      } else if (this.isVisible(place)) {
        (label ?? this.addLabel(player, root)).show(place, this.firstPlace, now);
      } else if (label) {
        label.element.hidden = true;
      }
    }
  }

  private addLabel(player: PlayerView, root: HTMLElement): NameLabel {
    const label = new NameLabel(this.match, player, this.random);
    label.element.style.scale = String(this.drawnZoom);
    root.append(label.element);
    this.labels.set(player, label);
    return label;
  }

  private isVisible(place: NameViewData): boolean {
    const { transformHandler } = this.match;
    const size = transformHandler.scale * labelSize(place);
    if (size < MIN_SIZE) return false;
    if (transformHandler.scale > GROUND_ZOOM && size > MAX_GROUND_SIZE) return false;
    return transformHandler.isOnScreen(place);
  }
}
