/*
 * Turns routes that were announced once into a move for each tick. `addPlans` stores them,
 * `advance` works out where each unit should be and hands the changes to `moveByPlan`, and
 * finished routes are deleted. A ship's place follows directly from the tick, whereas a train
 * keeps a cursor and a buffer of passed tiles between calls. The list of moving ids is cached, so
 * a change to the two maps must mark it as outdated.
 */
import type { MotionPlan } from "../../../protocol/match/gameUpdates";
import type { TileRef } from "../../../protocol/match/terrain";
import type { UnitView } from "./UnitView";

export interface GridPlan {
  readonly planId: number;
  readonly startTick: number;
  readonly ticksPerStep: number;
  readonly path: Uint32Array;
}

interface TrainPlan {
  readonly planId: number;
  readonly speed: number;
  readonly spacing: number;
  /** 0 for a car that no longer exists. */
  readonly carUnitIds: readonly number[];
  readonly path: Uint32Array;
  /** The index of the engine's tile in `path`. */
  cursor: number;
  /** A ring buffer of the last tiles that the engine has passed. The cars follow on them. */
  readonly passed: Uint32Array;
  oldest: number;
  length: number;
  lastTick: number;
}

interface PlannedUnits {
  unit(id: number): UnitView | undefined;
  moveByPlan(unit: UnitView, tile: TileRef): void;
}

/** Moves ships and trains along their routes, so the simulation doesn't have to report each step. */
export class PlannedMotion {
  private readonly ships = new Map<number, GridPlan>();
  private readonly trains = new Map<number, TrainPlan>();
  /** The id of the engine, by the ids of the engine and its cars. */
  private readonly engineOf = new Map<number, number>();
  /**
   * Null means outdated. `unitIds` then builds a new array, so a list that was returned earlier
   * doesn't change.
   */
  private ids: readonly number[] | null = [];

  constructor(private readonly game: PlannedUnits) {}

  /** The routes of ships, by unit id. */
  shipPlans(): ReadonlyMap<number, GridPlan> {
    return this.ships;
  }

  /** The ids of all units that move along a planned route. */
  unitIds(): readonly number[] {
    this.ids ??= [
      ...this.ships.keys(),
      ...[...this.trains].flatMap(([engine, { carUnitIds }]) => [engine, ...realCars(carUnitIds)]),
    ];
    return this.ids;
  }

  markUnitIdsDirty(): void {
    this.ids = null;
  }

  addPlans(plans: readonly MotionPlan[]): void {
    for (const plan of plans) {
      if (plan.path.length === 0) continue;
      if (plan.kind === "grid") this.addShip(plan);
      else this.addTrain(plan);
    }
  }

  advance(tick: number): void {
    for (const [id, plan] of this.ships) this.advanceShip(id, plan, tick);
    for (const [engine, plan] of this.trains) {
      if (!this.advanceTrain(engine, plan, tick)) this.dropTrain(engine);
    }
  }

  /** Called for a removed unit. Without one of its parts, a train loses its whole plan. */
  drop(unitId: number): void {
    if (this.ships.delete(unitId)) this.markUnitIdsDirty();
    this.dropTrain(this.engineOf.get(unitId) ?? unitId);
    this.engineOf.delete(unitId);
  }

  private addShip(plan: Extract<MotionPlan, { kind: "grid" }>): void {
    const { unitId, planId, startTick, ticksPerStep } = plan;
    // A plan whose id isn't higher than the stored one is ignored: with plan 5 stored, 4 and 5 do
    // nothing and 6 replaces it. The check of `ticksPerStep` also prevents a division by zero in
    // `advanceShip`.
    if (ticksPerStep < 1 || isKnown(this.ships.get(unitId), planId)) return;
    this.ships.set(unitId, { planId, startTick, ticksPerStep, path: asWords(plan.path) });
    this.markUnitIdsDirty();
  }

  private addTrain(plan: Extract<MotionPlan, { kind: "train" }>): void {
    const { engineUnitId, carUnitIds, planId, startTick, speed, spacing } = plan;
    if (speed < 1 || isKnown(this.trains.get(engineUnitId), planId)) return;
    // The new plan may lack some cars of the previous one, so their entries in `engineOf` must go
    // first.
    this.dropTrain(engineUnitId);
    this.trains.set(engineUnitId, {
      planId,
      speed,
      spacing,
      carUnitIds,
      path: asWords(plan.path),
      cursor: 0,
      passed: new Uint32Array(carUnitIds.length * spacing + 3),
      oldest: 0,
      length: 0,
      lastTick: startTick,
    });
    for (const id of [engineUnitId, ...realCars(carUnitIds)]) this.engineOf.set(id, engineUnitId);
    this.markUnitIdsDirty();
  }

  private dropTrain(engine: number): void {
    const plan = this.trains.get(engine);
    if (!plan) return;
    this.trains.delete(engine);
    for (const id of [engine, ...realCars(plan.carUnitIds)]) this.engineOf.delete(id);
    this.markUnitIdsDirty();
  }

  private advanceShip(id: number, plan: GridPlan, tick: number): void {
    const ship = this.activeUnit(id);
    const last = plan.path.length - 1;
    const elapsed = tick - plan.startTick;
    // With start tick 100 and 3 ticks per step, tick 107 gives step 2. Before the start, the
    // target is the first tile.
    const step = Math.max(0, Math.floor(elapsed / plan.ticksPerStep));
    const target = plan.path[Math.min(step, last)];
    if (ship && ship.tile() !== target) {
      this.game.moveByPlan(ship, target);
    } else if (!ship || (elapsed > 0 && step >= last)) {
      // A ship that still had to move keeps its plan, so a route outlives the arrival by one call.
      // `elapsed > 0` keeps a route of a single tile until its start tick has passed.
      this.ships.delete(id);
      this.markUnitIdsDirty();
    }
  }

  /** Returns false if the plan is finished. */
  private advanceTrain(engineId: number, plan: TrainPlan, tick: number): boolean {
    const engine = this.activeUnit(engineId);
    if (!engine) return false;
    if (tick <= plan.lastTick) return true;
    const last = plan.path.length - 1;
    let hasMoved = false;
    const move = (unit: UnitView, tile: TileRef) => {
      if (unit.tile() === tile) return;
      this.game.moveByPlan(unit, tile);
      hasMoved = true;
    };
    for (; plan.lastTick < tick && plan.cursor < last; plan.lastTick++) {
      const next = Math.min(last, plan.cursor + plan.speed);
      // A step beyond the end also stores the last tile: with 10 tiles, speed 4 and the cursor at
      // 8, tiles 8 and 9 are remembered and the cursor becomes 9.
      const end = Math.min(plan.path.length, plan.cursor + plan.speed);
      for (let i = plan.cursor; i < end; i++) remember(plan, plan.path[i]);
      plan.cursor = next;
      for (let i = plan.carUnitIds.length - 1; i >= 0; i--) {
        // The last car in the list is nearest to the engine. For 2 cars with spacing 2, `passed`
        // has 7 places, and the cars use places 4 and 6, counted from the oldest tile. A car isn't
        // moved until the buffer has filled up to its place.
        const place = (i + 1) * plan.spacing + 2;
        const car = place < plan.length && this.activeUnit(plan.carUnitIds[i]);
        if (car) move(car, plan.passed[(plan.oldest + place) % plan.passed.length]);
      }
      move(engine, plan.path[plan.cursor]);
    }
    plan.lastTick = tick;
    // The call in which the engine arrives still counts as movement, so the plan ends at a later
    // call without any.
    return hasMoved || plan.cursor < last;
  }

  private activeUnit(id: number): UnitView | undefined {
    const unit = this.game.unit(id);
    return unit?.isActive() ? unit : undefined;
  }
}

function isKnown(plan: { planId: number } | undefined, planId: number): boolean {
  return plan !== undefined && plan.planId >= planId;
}

/**
 * Only lists of ids leave out the zeros. The plan keeps them, because a car's index determines its
 * distance to the engine.
 */
function realCars(ids: readonly number[]): number[] {
  return ids.filter((id) => id !== 0);
}

function asWords(path: readonly TileRef[] | Uint32Array): Uint32Array {
  return path instanceof Uint32Array ? path : Uint32Array.from(path);
}

/**
 * In a full buffer, the write position equals `oldest`, so the new tile replaces the oldest one
 * and `oldest` moves on.
 */
function remember(plan: TrainPlan, tile: TileRef): void {
  const capacity = plan.passed.length;
  plan.passed[(plan.oldest + plan.length) % capacity] = tile;
  if (plan.length < capacity) plan.length++;
  else plan.oldest = (plan.oldest + 1) % capacity;
}
