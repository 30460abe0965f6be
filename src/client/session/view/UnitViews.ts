/*
 * Mirrors the units of a running match and finds them by id, by owner or by grid cell. In every
 * update, removeInactive runs first and forgets the units that the previous update ended. After
 * it, update starts a new tick on the known units, applies the records through add or change, and
 * lets the planned motion advance. Each step that alters a unit also tells renders what to draw.
 */
import type { UnitUpdate } from "../../../protocol/match/gameUpdates";
import type { TileRef } from "../../../protocol/match/terrain";
import type { UnitType } from "../../../protocol/vocabulary";
import { UnitGrid } from "../../../simulation/board/UnitGrid";
import type { GameView } from "./GameView";
import { PlannedMotion } from "./PlannedMotion";
import { UnitRenders } from "./UnitRenders";
import { UnitView } from "./UnitView";

/** All units of the mirrored match, with their positions, planned routes and changes to draw. */
export class UnitViews {
  readonly grid: UnitGrid<UnitView>;
  readonly motion = new PlannedMotion(this);
  readonly renders = new UnitRenders();
  private readonly byID = new Map<number, UnitView>();
  /**
   * The sets are filled by ownedBy on demand and stay in the map when their last unit leaves, so
   * an owner's set may be empty.
   */
  private readonly byOwner = new Map<number, Set<UnitView>>();
  /** The units that became inactive in the last update. The next one removes them. */
  private inactiveIds: number[] = [];

  constructor(private readonly game: GameView) {
    this.grid = new UnitGrid<UnitView>(game);
  }

  unit(id: number): UnitView | undefined {
    return this.byID.get(id);
  }

  /** All active units, or only those of the given types. */
  select(types: readonly UnitType[]): UnitView[] {
    return selectUnits(this.byID.values(), types);
  }

  selectOf(ownerID: number, types: readonly UnitType[]): UnitView[] {
    return selectUnits(this.byOwner.get(ownerID) ?? [], types);
  }

  /** Call this first in every update. */
  removeInactive(): void {
    for (const id of this.inactiveIds) {
      const unit = this.byID.get(id);
      if (unit) {
        this.renders.record(unit, { wasDeleted: true });
        this.ownedBy(unit.ownerID()).delete(unit);
        this.byID.delete(id);
      } else {
        // Two final records for one unit put its id in the list twice. The first pass deletes the
        // unit, and the second ends here.
        this.renders.markDeleted(id);
      }
    }
    this.inactiveIds = [];
  }

  update(records: readonly UnitUpdate[], tick: number): void {
    // This has to run before the records are applied. It cuts each unit's passed tiles down to the
    // last one, to which the updates then append.
    for (const unit of this.byID.values()) unit.beginTick();
    for (const data of records) {
      const unit = this.byID.get(data.id);
      if (unit) this.change(unit, data);
      else this.add(new UnitView(this.game, data), data.lastPos);
      if (!data.isActive) {
        // The unit stays in the map until the next removeInactive, so unit() still finds it in
        // this tick, while select already skips it.
        this.inactiveIds.push(data.id);
        this.motion.drop(data.id);
      }
    }
    // Routes advance after the records, so that a unit which has just ended no longer moves.
    this.motion.advance(tick);
  }

  /** Called for steps along a planned route, which the simulation doesn't report. */
  moveByPlan(unit: UnitView, tile: TileRef): void {
    // Read before the move replaces it, because the grid needs the old tile.
    const previousTile = unit.tile();
    unit.applyDerivedPosition(tile);
    this.grid.updateUnitCell(unit, previousTile);
    this.renders.record(unit, { previousTile });
  }

  private add(unit: UnitView, previousTile: TileRef): void {
    this.byID.set(unit.id(), unit);
    this.ownedBy(unit.ownerID()).add(unit);
    // A unit whose first record is already inactive gets an id and an owner, but no place in the
    // grid.
    if (unit.isActive()) this.grid.addUnit(unit);
    this.renders.record(unit, { previousTile, becameActive: true });
  }

  private change(unit: UnitView, data: UnitUpdate): void {
    // These four values must be read before unit.update, which replaces the data behind them.
    const wasActive = unit.isActive();
    const previousTile = unit.tile();
    const previousHealth = unit.hasHealth() ? unit.health() : undefined;
    const previousOwner = unit.ownerID();
    unit.update(data);
    if (previousOwner !== data.ownerID) {
      this.ownedBy(previousOwner).delete(unit);
      this.ownedBy(data.ownerID).add(unit);
    }
    // The grid holds active units only: one that stays active moves, one that ends leaves from its
    // previous tile, and one that becomes active enters.
    if (wasActive && data.isActive) this.grid.updateUnitCell(unit, previousTile);
    else if (wasActive) this.grid.removeUnit(unit, previousTile);
    else if (data.isActive) this.grid.addUnit(unit);
    this.renders.record(unit, {
      previousTile,
      previousHealth,
      becameActive: !wasActive,
      wasDeactivated: wasActive && !data.isActive,
    });
  }

  private ownedBy(smallID: number): Set<UnitView> {
    const units = this.byOwner.get(smallID) ?? new Set();
    this.byOwner.set(smallID, units);
    return units;
  }
}

function selectUnits(units: Iterable<UnitView>, types: readonly UnitType[]): UnitView[] {
  const selected: UnitView[] = [];
  for (const unit of units) {
    if (!unit.isActive()) continue;
    if (types.length === 0 || types.includes(unit.type())) selected.push(unit);
  }
  return selected;
}
