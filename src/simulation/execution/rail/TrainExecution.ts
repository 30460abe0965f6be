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
/** In tiles per tick. */
const SPEED = 2;
/** The distance between two cars, in tiles. */
const SPACING = 2;

/** The train trades at every station on its route. */
export class TrainExecution implements Execution {
  private active = true;
  private game!: Game;
  private engine!: Unit;
  /** From the last car to the first: the tail engine, then the carriages. */
  private readonly cars: Unit[] = [];
  /** The station that the train left last, followed by all stations ahead. */
  private route: TrainStationImpl[] = [];
  /** The tiles between the first two stations of `route`, and the engine's index. */
  private section: readonly TileRef[] = [];
  private position = 0;
  /** The last tiles of the engine, the newest last. */
  private readonly trail: TileRef[] = [];

  constructor(
    private readonly player: Player,
    private readonly source: TrainStationImpl,
    private readonly destination: TrainStationImpl,
  ) {}

  init(game: Game, ticks: number): void {
    this.game = game;
    const { source, destination, player } = this;
    this.route = game.singleton(RailNetworkImpl).findStationsPath(source, destination);
    const sections = this.route.slice(1).map((station, i) => tilesBetween(this.route[i], station));
    if (sections.length === 0) {
      this.active = false;
      return;
    }
    const spawn = player.canBuild(UnitType.Train, source.tile());
    if (spawn === false) {
      console.warn("cannot build train");
      this.active = false;
      return;
    }
    this.section = sections[0];
    this.buildTrain(spawn);

    const path = sections.flat();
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

  /** Returns the engine's next tile, or null if the journey is over. */
  private advance(): TileRef | null {
    // Not always `this.player`, because trains can be captured.
    const owner = this.engine.owner();
    if (!this.route[1].tradeAvailable(owner)) return null;
    this.extendTrail(this.position, this.position + SPEED);
    this.position += SPEED;
    while (this.position >= this.section.length) {
      tradeAtStation(this.game, this.route[1], owner);
      if (this.route.length === 2) return null;
      this.position -= this.section.length;
      this.route.shift();
      this.section = tilesBetween(this.route[0], this.route[1]);
      if (this.section.length === 0) return null;
      this.extendTrail(0, this.position);
    }
    return this.section[this.position];
  }

  private extendTrail(from: number, to: number): void {
    const maxLength = this.cars.length * SPACING + 3;
    for (const tile of this.section.slice(from, to)) {
      this.trail.push(tile);
      if (this.trail.length > maxLength) this.trail.shift();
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

/** Returns an empty list if the stations are not connected any more. */
function tilesBetween(from: TrainStationImpl, to: TrainStationImpl): readonly TileRef[] {
  return from.getRailroadTo(to)?.tilesToward(to) ?? [];
}
