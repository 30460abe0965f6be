import { TrainType, UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit, UnitParams } from "../../model/Unit";
import { RailNetworkImpl } from "./RailNetworkImpl";
import type { TrainStationImpl } from "./TrainStationImpl";
import { tradeAtStation } from "./tradeAtStation";

const CARRIAGES = 5;
/** In tiles a tick. */
const SPEED = 2;
/** From one car to the next, in tiles. */
const SPACING = 2;

/** A train on its way, which trades at every station that it comes through. */
export class TrainExecution implements Execution {
  private active = true;
  private game!: Game;
  private engine!: Unit;
  /** The tail engine first, which runs last, then the carriages from back to front. */
  private readonly cars: Unit[] = [];
  /** The stations still to come, after the one that the train left last. */
  private route: TrainStationImpl[] = [];
  /** The rails between the first two of them, and how far the engine has come on them. */
  private leg: readonly TileRef[] = [];
  private position = 0;
  /** The tiles behind the engine, the newest last. */
  private readonly trail: TileRef[] = [];

  constructor(
    private readonly player: Player,
    private readonly source: TrainStationImpl,
    private readonly destination: TrainStationImpl,
  ) {}

  init(game: Game, ticks: number): void {
    this.game = game;
    const { source, destination, player } = this;
    this.route = game.companion(RailNetworkImpl).findStationsPath(source, destination);
    const legs = this.route.slice(1).map((station, i) => railsBetween(this.route[i], station));
    if (legs.length === 0) {
      this.active = false;
      return;
    }
    const spawn = player.canBuild(UnitType.Train, source.tile());
    if (spawn === false) {
      console.warn("cannot build train");
      this.active = false;
      return;
    }
    this.leg = legs[0];
    this.buildTrain(spawn);

    const path = legs.flat();
    if (path[0] !== spawn) path.unshift(spawn);
    game.recordMotionPlan({
      kind: "train",
      engineUnitId: this.engine.id(),
      carUnitIds: this.cars.map((car) => car.id()),
      planId: 1,
      startTick: ticks + 1,
      speed: SPEED,
      spacing: SPACING,
      path,
    });
  }

  private buildTrain(tile: TileRef): void {
    const targetUnit = this.destination.unit;
    const build = (params: UnitParams) => this.player.buildUnit(UnitType.Train, tile, params);
    this.engine = build({ trainType: TrainType.Engine, targetUnit });
    this.cars.push(build({ trainType: TrainType.TailEngine, targetUnit }));
    for (let i = 0; i < CARRIAGES; i++) {
      this.cars.push(build({ trainType: TrainType.Carriage, loaded: false }));
    }
  }

  tick(): void {
    const [last, next] = this.route;
    if (!this.engine.isActive() || !last.isActive() || !next.isActive()) {
      this.removeTrain();
      return;
    }
    const tile = this.advance();
    if (tile === null) {
      for (const unit of [this.engine, ...this.cars]) unit.setReachedTarget();
      this.removeTrain();
      return;
    }
    this.moveCars();
    this.engine.move(tile);
  }

  isActive(): boolean {
    return this.active;
  }

  /** Where the engine comes to stand, or null at the end of the journey. */
  private advance(): TileRef | null {
    // Not who sent it: trains change hands together with everything else of a nation.
    const owner = this.engine.owner();
    if (!this.route[1].tradeAvailable(owner)) return null;
    this.leaveBehind(this.position, this.position + SPEED);
    this.position += SPEED;
    while (this.position >= this.leg.length) {
      tradeAtStation(this.game, this.route[1], owner);
      if (this.route.length === 2) return null;
      this.position -= this.leg.length;
      this.route.shift();
      this.leg = railsBetween(this.route[0], this.route[1]);
      if (this.leg.length === 0) return null;
      this.leaveBehind(0, this.position);
    }
    return this.leg[this.position];
  }

  private leaveBehind(from: number, to: number): void {
    const longest = this.cars.length * SPACING + 3;
    for (const tile of this.leg.slice(from, to)) {
      this.trail.push(tile);
      if (this.trail.length > longest) this.trail.shift();
    }
  }

  /** Cars wait at the station until the trail is long enough for them. */
  private moveCars(): void {
    for (let i = this.cars.length - 1; i >= 0; i--) {
      const place = (i + 1) * SPACING + 2;
      if (place < this.trail.length && this.cars[i].isActive())
        this.cars[i].move(this.trail[place]);
    }
  }

  private removeTrain(): void {
    this.active = false;
    for (const unit of [this.engine, ...this.cars]) if (unit.isActive()) unit.delete(false);
  }
}

/** Empty when they are joined no longer. */
function railsBetween(from: TrainStationImpl, to: TrainStationImpl): readonly TileRef[] {
  return from.getRailroadTo(to)?.tilesToward(to) ?? [];
}
