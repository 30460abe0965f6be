/*
 * Draws dashed, moving outlines around the joined ranges of each player's SAM launchers, while a
 * relevant structure is highlighted or placed. `tick` only notes that a launcher has changed.
 * `renderLayer` traces the paths again when they are next shown and reuses them until another
 * change, so nothing is traced while the ranges are hidden.
 */
import { UnitType } from "../../../protocol/vocabulary";
import { StructureHighlightEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";
import type { Layer } from "../Layer";
import { type Circle, uncoveredArcs } from "./uncoveredArcs";

/** The ranges are shown while the player places one of these. */
const ghostsWithRanges: readonly (UnitType | null)[] = [
  UnitType.MissileSilo,
  UnitType.SAMLauncher,
  UnitType.City,
  UnitType.AtomBomb,
  UnitType.HydrogenBomb,
];
/** In tiles per second. */
const ROTATION_SPEED = 14;
/** In radians. Shorter arcs would be drawn as single dots. */
const MIN_ARC = 0.001;

/** Outlines the area that the SAM launchers of each player protect. */
export class SamRangeLayer implements Layer {
  private isHovered = false;
  private outlines: readonly { owner: PlayerView; path: Path2D }[] = [];
  /**
   * True at first, so that launchers that exist before the first tick are traced.
   */
  private needsRedraw = true;

  constructor(private readonly match: MatchContext) {}

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(StructureHighlightEvent, this.onHighlight, signal);
  }

  private readonly onHighlight = ({ structureTypes }: StructureHighlightEvent): void => {
    this.isHovered = [UnitType.SAMLauncher, UnitType.City].some((type) =>
      structureTypes?.includes(type),
    );
  };

  tick(): void {
    // Once set, it stays set until the next drawing, even if later ticks bring no launcher.
    this.needsRedraw ||= this.match.game
      .pendingUnitRenderRecords()
      .some(({ unitType }) => unitType === UnitType.SAMLauncher);
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    const { game, uiState } = this.match;
    if (!this.isHovered && !ghostsWithRanges.includes(uiState.ghostStructure)) return;
    if (this.needsRedraw) {
      this.needsRedraw = false;
      this.outlines = this.traceOutlines();
    }
    const dashOffset = (ROTATION_SPEED * performance.now()) / 1000;
    context.save();
    // The context has its origin at the centre of the map, but the paths count tiles from its top
    // left corner.
    context.translate(-game.width() / 2, -game.height() / 2);
    for (const { owner, path } of this.outlines) {
      context.strokeStyle = "black";
      context.lineWidth = 4;
      context.setLineDash([13, 5]);
      // Both patterns repeat after 18 tiles, so they stay in step. The black dash is one tile
      // longer and starts half a tile earlier, which gives the coloured one a dark edge at both
      // ends.
      context.lineDashOffset = dashOffset + 0.5;
      context.stroke(path);
      // Looked up at each drawing, so a new alliance shows without tracing again.
      context.strokeStyle = this.colorOf(owner);
      context.lineWidth = 3;
      context.setLineDash([12, 6]);
      context.lineDashOffset = dashOffset;
      context.stroke(path);
    }
    context.restore();
  }

  private colorOf(owner: PlayerView): string {
    if (owner.isMe()) return "lime";
    return this.match.game.myPlayer()?.isFriendly(owner) ? "yellow" : "red";
  }

  private traceOutlines() {
    const { game } = this.match;
    const ranges = new Map<PlayerView, Circle[]>();
    for (const launcher of game.units(UnitType.SAMLauncher)) {
      const { x, y } = game.cell(launcher.tile());
      const circle = { x, y, r: game.config().samRange(launcher.level()) };
      const owner = launcher.owner();
      // Circles are grouped by owner, so launchers of different players don't cut each other's
      // outlines.
      ranges.set(owner, [...(ranges.get(owner) ?? []), circle]);
    }
    return Array.from(ranges, ([owner, circles]) => ({ owner, path: outlineOf(circles) }));
  }
}

function outlineOf(circles: readonly Circle[]): Path2D {
  const path = new Path2D();
  for (const circle of circles) {
    const { x, y, r } = circle;
    for (const [start, end] of uncoveredArcs(circle, circles)) {
      if (end - start < MIN_ARC) continue;
      // Without the move, `arc` would join the arcs by straight lines.
      path.moveTo(x + r * Math.cos(start), y + r * Math.sin(start));
      path.arc(x, y, r, start, end);
    }
  }
  return path;
}
