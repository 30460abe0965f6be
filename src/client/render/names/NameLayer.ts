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
 * Names are drawn for one zoom. Until the camera rests at another, the browser may stretch what
 * it has drawn: some draw a layer but once, and drawing all names anew with every picture is slow.
 */
const REST_MS = 150;
const MAX_STRETCHED = 1.5;
const MIN_STRETCHED = 0.6;

/** In pixels: smaller letters cannot be read. */
const MIN_SIZE = 7;
/** So close to the ground, large names would only cover it. */
const GROUND_ZOOM = 17;
const MAX_GROUND_SIZE = 100;
/** Of the names over the place where something is about to stand. */
const PLACING_OPACITY = "0.3";

/** The names of the players, on their land. */
export class NameLayer implements Layer {
  /** Of all whose name was ever in sight. */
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
      // Between two pixels letters would be blurred.
      x = Math.round(x);
      y = Math.round(y);
    }
    const left = x - innerWidth / 2;
    const top = y - innerHeight / 2;
    root.style.transform = `translate3d(${left}px, ${top}px, 0) scale(${stretch})`;
  }

  /** Answers how much larger the names have to be than they were drawn. */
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
      } else if (this.isInSight(place)) {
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

  private isInSight(place: NameViewData): boolean {
    const { transformHandler } = this.match;
    const size = transformHandler.scale * labelSize(place);
    if (size < MIN_SIZE) return false;
    if (transformHandler.scale > GROUND_ZOOM && size > MAX_GROUND_SIZE) return false;
    return transformHandler.isOnScreen(place);
  }
}
