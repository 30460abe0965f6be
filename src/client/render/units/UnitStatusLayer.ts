/*
 * Computes the bars once per tick and draws them in each frame at the smoothed positions of their
 * units. `tick` passes the steps of warships to the motion and replaces the list of bars, which
 * `renderLayer` then reads until the next tick. The selected unit comes separately, through events
 * on the bus.
 */
import { structureTypes, UnitType } from "../../../protocol/vocabulary";
import { UnitSelectionEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { UnitView } from "../../session/view/UnitView";
import type { Layer } from "../Layer";
import { ProgressBar } from "./ProgressBar";
import { SelectionBox } from "./SelectionBox";
import { UnitMotion } from "./UnitMotion";

/**
 * Draws the health of warships, the progress of structures, and a frame around the selected
 * warship. All are drawn again in each frame, so that nothing is left of units that are gone.
 */
export class UnitStatusLayer implements Layer {
  private bars: readonly (readonly [UnitView, ProgressBar])[] = [];
  private readonly motion: UnitMotion;
  private readonly selectionBox: SelectionBox;
  /**
   * May still hold a unit that is gone, so `renderLayer` checks that it is active.
   */
  private selectedUnit: UnitView | null = null;

  constructor(private readonly match: MatchContext) {
    this.selectionBox = new SelectionBox(match.game);
    this.motion = new UnitMotion(match.game);
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(UnitSelectionEvent, this.onUnitSelection, signal);
  }

  private readonly onUnitSelection = ({ unit, isSelected }: UnitSelectionEvent): void => {
    if (isSelected) this.selectedUnit = unit;
    else if (unit === this.selectedUnit) this.selectedUnit = null;
  };

  tick(): void {
    const { game } = this.match;
    this.selectionBox.tick();
    // Structures need no steps here, because `place` falls back to the tile of a unit without one.
    this.motion.follow(
      game.pendingUnitRenderRecords().filter(({ unitType }) => unitType === UnitType.Warship),
    );
    this.bars = game.units(...structureTypes.types, UnitType.Warship).flatMap((unit) => {
      const bar = this.barOf(unit);
      return bar ? [[unit, bar] as const] : [];
    });
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    const { game, transformHandler } = this.match;
    const now = performance.now();
    // Marks draw around (0, 0), so the origin is moved to the unit and back again.
    const drawAt = (unit: UnitView, mark: ProgressBar | SelectionBox) => {
      const { x, y } = this.motion.place(unit, transformHandler.scale, now);
      context.translate(x, y);
      mark.draw(context, unit);
      context.translate(-x, -y);
    };
    context.save();
    context.translate(-game.width() / 2, -game.height() / 2);
    const unit = this.selectedUnit;
    if (unit?.type() === UnitType.Warship && unit.isActive()) drawAt(unit, this.selectionBox);
    for (const [unit, bar] of this.bars) drawAt(unit, bar);
    context.restore();
  }

  private barOf(unit: UnitView): ProgressBar | undefined {
    if (unit.type() === UnitType.Warship) {
      // Without a maximum, the division gives Infinity or NaN, and neither passes the test below,
      // so no bar appears.
      const health = unit.health() / (this.match.game.unitInfo(unit.type()).maxHealth ?? 0);
      return health > 0 && health < 1 ? new ProgressBar(-4, -6, 11, 3, health) : undefined;
    }
    const progress = this.progressOf(unit);
    return progress < 1 ? new ProgressBar(-6, 6, 14, 3, progress) : undefined;
  }

  /** The progress of construction or reloading, or the time left before removal. 1 otherwise. */
  private progressOf(unit: UnitView): number {
    const { game } = this.match;
    // Construction comes before removal, and removal before reloading, so a unit in several of
    // these states shows the first.
    if (unit.isUnderConstruction()) {
      const { constructionDuration } = game.unitInfo(unit.type());
      if (constructionDuration === undefined)
        throw new Error("unit does not have constructionTime");
      // A duration of 0 counts as 1 tick, which avoids 0 / 0 in the tick of creation.
      return (game.ticks() - unit.createdAt()) / Math.max(1, constructionDuration);
    }
    const deletionTick = unit.markedForDeletion();
    // Compared with false itself, because tick 0 would be falsy too.
    if (deletionTick === false) return unit.missileReadinesss();
    // This bar shrinks. With 30 of 120 ticks left the result is 0.25, which fills 3 of 12 tiles.
    // Once the tick has passed it stays at 0.
    return Math.max(0, deletionTick - game.ticks()) / game.config().deletionMarkDuration();
  }
}
