import { UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";

/** All SAM launchers that would fire at the player's bombs. */
export function hostileSams(game: Game, player: Player): Unit[] {
  return game
    .units(UnitType.SAMLauncher)
    .filter((sam) => !sam.isUnderConstruction())
    .filter((sam) => sam.owner() !== player && !player.isFriendly(sam.owner()));
}

export function reaches(game: Game, sam: Unit, tile: TileRef): boolean {
  const range = game.config().samRange(sam.level());
  return game.euclideanDistSquared(sam.tile(), tile) <= range * range;
}

/** Whether one of the launchers can hit a bomb on its way along a path. */
export function isTrajectoryInterceptable(
  game: Game,
  path: readonly TileRef[],
  sams: readonly Unit[],
): boolean {
  if (sams.length === 0) return false;
  const [start, end] = untargetablePart(game, path);
  return path.some(
    (tile, index) =>
      (index < start || index >= end) && sams.some((sam) => reaches(game, sam, tile)),
  );
}

/**
 * The part of the path where no launcher can hit the bomb. Starts at `path.length` if there is
 * none.
 */
function untargetablePart(game: Game, path: readonly TileRef[]): [start: number, end: number] {
  const range = game.config().defaultNukeTargetableRange();
  const silo = path[0];
  const target = path[path.length - 1];
  const none: [number, number] = [path.length, path.length];
  const isNear = (tile: TileRef) => game.euclideanDistSquared(tile, target) < range * range;
  const start = path.findIndex((tile) => game.euclideanDistSquared(silo, tile) > range * range);
  if (start === -1 || isNear(path[start])) return none;
  const end = path.findIndex((tile, index) => index > start && isNear(tile));
  return end === -1 ? none : [start, end];
}

/** The player's own launchers that reach a tile. */
export function coveringSams(game: Game, player: Player, tile: TileRef): Unit[] {
  return player.units(UnitType.SAMLauncher).filter((sam) => reaches(game, sam, tile));
}

/** The total level of the player's launchers that reach a tile. */
export function samCover(game: Game, player: Player, tile: TileRef): number {
  return coveringSams(game, player, tile).reduce((levels, sam) => levels + sam.level(), 0);
}
