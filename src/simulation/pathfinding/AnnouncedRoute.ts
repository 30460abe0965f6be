import type { GameMap, TileRef } from "../board/GameMap";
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
  private path: Uint32Array = new Uint32Array();
  private position = 0;
  private destination: TileRef | null = null;
  /** The ship's plan of which the path was a part. */
  private planNumber = -1;
  /** Where on the path the ship next passes a shore, as long as no land sinks. */
  private nextShore = -1;
  private numLandTiles = -1;

  constructor(
    private readonly game: Game,
    private readonly ship: Unit,
    private readonly pathFinder: WaterPathFinder,
  ) {}

  /** To be called at the start and after every move, of which there is one a tick. */
  follow(destination: TileRef): void {
    this.position++;
    const isOnPlan = this.planNumber === this.pathFinder.planNumber();
    if (isOnPlan && destination === this.destination) return;
    const isKnown = this.path[this.position] === this.ship.tile();
    if (!isKnown || destination !== this.destination) this.announce(destination);
  }

  /**
   * Whether there is land beside the ship. The map is asked once for all the way to the next
   * shore: hundreds of ships that each ask for one place a tick mostly wait for the memory.
   */
  isAtShore(): boolean {
    const numLandTiles = this.game.numLandTiles();
    if (this.position > this.nextShore || numLandTiles !== this.numLandTiles) {
      this.numLandTiles = numLandTiles;
      this.nextShore = this.findShore();
    }
    return this.position === this.nextShore;
  }

  private findShore(): number {
    const { path } = this;
    const map = this.game.map();
    let position = this.position;
    while (position < path.length && !isBesideLand(map, path[position])) position++;
    return position;
  }

  private announce(destination: TileRef): void {
    const { game, ship, pathFinder } = this;
    this.path = pathFinder.route(ship.tile(), destination) ?? Uint32Array.of(ship.tile());
    this.planNumber = pathFinder.planNumber();
    this.position = 0;
    this.nextShore = -1;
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

function isBesideLand(map: GameMap, tile: TileRef): boolean {
  return map.isWater(tile) && map.isShoreline(tile);
}
