import { UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";

/** The launchers that would fire at the player's bombs. */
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
  const [leaves, returns] = outOfReach(game, path);
  return path.some(
    (tile, index) =>
      (index < leaves || index >= returns) && sams.some((sam) => reaches(game, sam, tile)),
  );
}

/** Where on its path a bomb flies too high for everybody, if it flies far enough for that. */
function outOfReach(game: Game, path: readonly TileRef[]): [leaves: number, returns: number] {
  const range = game.config().defaultNukeTargetableRange();
  const silo = path[0];
  const target = path[path.length - 1];
  const never: [number, number] = [path.length, path.length];
  const isNear = (tile: TileRef) => game.euclideanDistSquared(tile, target) < range * range;
  const leaves = path.findIndex((tile) => game.euclideanDistSquared(silo, tile) > range * range);
  if (leaves === -1 || isNear(path[leaves])) return never;
  const returns = path.findIndex((tile, index) => index > leaves && isNear(tile));
  return returns === -1 ? never : [leaves, returns];
}

/** The player's own launchers that reach a tile. */
export function coveringSams(game: Game, player: Player, tile: TileRef): Unit[] {
  return player.units(UnitType.SAMLauncher).filter((sam) => reaches(game, sam, tile));
}

/** The levels of all of them together. */
export function samCover(game: Game, player: Player, tile: TileRef): number {
  return coveringSams(game, player, tile).reduce((levels, sam) => levels + sam.level(), 0);
}
