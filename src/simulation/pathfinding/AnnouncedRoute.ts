import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Unit } from "../model/Unit";
import type { WaterPathFinder } from "./WaterPathFinder";

/**
 * The way of a ship as the page knows it, which moves the ship along it by itself. After
 * every change of the waters all ships plan anew, but most go on as before: the page hears
 * only of those that leave their way.
 */
export class AnnouncedRoute {
  private planID = 0;
  private path: readonly TileRef[] = [];
  private position = 0;
  private destination: TileRef | null = null;

  constructor(
    private readonly game: Game,
    private readonly ship: Unit,
    private readonly pathFinder: WaterPathFinder,
  ) {}

  /** To be called at the start and after every move, of which there is one a tick. */
  follow(destination: TileRef): void {
    this.position++;
    const isKnown = this.path[this.position] === this.ship.tile();
    if (!isKnown || destination !== this.destination) this.announce(destination);
  }

  private announce(destination: TileRef): void {
    const { game, ship, pathFinder } = this;
    this.path = pathFinder.route(ship.tile(), destination) ?? [ship.tile()];
    this.position = 0;
    this.destination = destination;
    game.recordMotionPlan({
      kind: "grid",
      unitId: ship.id(),
      planId: ++this.planID,
      startTick: game.ticks() + 1,
      ticksPerStep: 1,
      path: this.path,
    });
  }
}
