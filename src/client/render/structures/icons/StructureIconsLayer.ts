/*
 * Connects input events and the frame loop to the markers and the ghost, which share one icon
 * factory and one font. Clicks, taps and confirmations end in the ghost's confirm, while
 * highlights go to the markers. A tick refreshes the markers' records. A frame updates the ghost
 * first, hands its upgrade target to the markers, and then paints the ghost over them.
 */
import {
  ConfirmGhostStructureEvent,
  MouseUpEvent,
  TapEvent,
} from "../../../session/events/inputEvents";
import { StructureHighlightEvent } from "../../../session/events/screenEvents";
import type { MatchContext } from "../../../session/MatchContext";
import type { Layer } from "../../Layer";
import { BuildGhost } from "../placing/BuildGhost";
import { GhostPicture } from "../placing/GhostPicture";
import { PlacementAim } from "../placing/PlacementAim";
import { BitmapFont } from "./BitmapFont";
import { StructureIconFactory } from "./StructureIconFactory";
import { StructureMarkers } from "./StructureMarkers";

/** Draws a marker for every structure, and the ghost of what the player is about to place. */
export class StructureIconsLayer implements Layer {
  private readonly icons = new StructureIconFactory();
  private readonly font = new BitmapFont();
  private readonly markers: StructureMarkers;
  private readonly aim: PlacementAim;
  private readonly ghost: BuildGhost;
  private readonly ghostPicture: GhostPicture;

  constructor(private readonly match: MatchContext) {
    this.markers = new StructureMarkers(match, this.icons, this.font);
    this.aim = new PlacementAim(match);
    this.ghost = new BuildGhost(match, this.aim);
    this.ghostPicture = new GhostPicture(match, this.icons, this.font);
  }

  shouldTransform(): boolean {
    return false;
  }

  init(): void {
    const { eventBus, signal } = this.match;
    this.aim.init();
    eventBus.on(StructureHighlightEvent, this.onHighlight, signal);
    eventBus.on(MouseUpEvent, this.onClick, signal);
    eventBus.on(TapEvent, this.onClick, signal);
    eventBus.on(ConfirmGhostStructureEvent, this.onConfirm, signal);
    // A loaded symbol empties the factory's cache, so the markers must fetch their pictures again.
    this.icons.load(() => this.markers.redraw());
    void this.font.load().then(() => this.markers.redraw());
  }

  private readonly onHighlight = ({ structureTypes }: StructureHighlightEvent): void => {
    this.markers.highlight(structureTypes);
  };

  private readonly onClick = (event: MouseUpEvent | TapEvent): void => {
    void this.ghost.confirm(event);
  };

  private readonly onConfirm = (): void => {
    void this.ghost.confirm(this.aim.point());
  };

  redraw(): void {
    // Clearing comes first, because the markers fetch from this cache and would otherwise get the
    // old pictures back.
    this.icons.clear();
    this.markers.redraw();
  }

  tick(): void {
    this.markers.tick();
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    this.ghost.update();
    const ghost = this.ghost.current;
    // Must precede drawTo: a changed upgrade makes the markers repaint, and the outline would
    // otherwise come a frame late.
    this.markers.markUpgrade(ghost?.upgrade ?? null);
    this.markers.drawTo(context);
    if (!ghost) return;
    const { x, y } = this.aim.point();
    // The canvas's own offset is taken off the aimed point: with left at 50, an x of 250 is drawn
    // at 200.
    const { left, top } = this.match.transformHandler.boundingRect();
    this.ghostPicture.draw(context, ghost, x - left, y - top);
  }
}
