import { structureTypes, UnitType } from "../../../protocol/vocabulary";
import { UnitSelectionEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { UnitView } from "../../session/view/UnitView";
import type { Layer } from "../Layer";
import { ProgressBar } from "./ProgressBar";
import { SelectionBox } from "./SelectionBox";

/**
 * How warships and structures are doing, and which warship is selected. The few marks are
 * drawn anew for each picture: none can outlive its unit or cut into its neighbour.
 */
export class UnitStatusLayer implements Layer {
  private bars: readonly ProgressBar[] = [];
  private readonly selectionBox: SelectionBox;
  private selectedUnit: UnitView | null = null;

  constructor(private readonly match: MatchContext) {
    this.selectionBox = new SelectionBox(match.game);
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    this.match.eventBus.on(UnitSelectionEvent, this.onUnitSelection);
  }

  destroy(): void {
    this.match.eventBus.off(UnitSelectionEvent, this.onUnitSelection);
  }

  private readonly onUnitSelection = ({ unit, isSelected }: UnitSelectionEvent): void => {
    if (isSelected) this.selectedUnit = unit;
    else if (unit === this.selectedUnit) this.selectedUnit = null;
  };

  tick(): void {
    this.selectionBox.tick();
    this.bars = this.match.game
      .units(...structureTypes.types, UnitType.Warship)
      .flatMap((unit) => this.barOf(unit) ?? []);
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    const { game } = this.match;
    context.save();
    context.translate(-game.width() / 2, -game.height() / 2);
    const unit = this.selectedUnit;
    if (unit?.type() === UnitType.Warship && unit.isActive()) this.selectionBox.draw(context, unit);
    for (const bar of this.bars) bar.draw(context);
    context.restore();
  }

  private barOf(unit: UnitView): ProgressBar | undefined {
    const { game } = this.match;
    const x = game.x(unit.tile());
    const y = game.y(unit.tile());
    if (unit.type() === UnitType.Warship) {
      const health = unit.health() / (game.unitInfo(unit.type()).maxHealth ?? 0);
      return health > 0 && health < 1 ? new ProgressBar(x - 4, y - 6, 11, 3, health) : undefined;
    }
    const progress = this.progressOf(unit);
    return progress < 1 ? new ProgressBar(x - 6, y + 6, 14, 3, progress) : undefined;
  }

  /** Of its construction, its removal or its missiles. 1 when there is nothing to wait for. */
  private progressOf(unit: UnitView): number {
    const { game } = this.match;
    if (unit.isUnderConstruction()) {
      const { constructionDuration } = game.unitInfo(unit.type());
      if (constructionDuration === undefined)
        throw new Error("unit does not have constructionTime");
      return (game.ticks() - unit.createdAt()) / Math.max(1, constructionDuration);
    }
    const deletionTick = unit.markedForDeletion();
    if (deletionTick === false) return unit.missileReadinesss();
    return Math.max(0, deletionTick - game.ticks()) / game.config().deletionMarkDuration();
  }
}
