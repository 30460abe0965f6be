import type { TileRef } from "../../../../protocol/match/terrain";
import { UnitType } from "../../../../protocol/vocabulary";
import { ParabolaUniversalPathFinder } from "../../../../simulation/pathfinding/air/ParabolaUniversalPathFinder";
import type { GameView } from "../../../session/view/GameView";
import type { PlayerView } from "../../../session/view/PlayerView";
import type { UnitView } from "../../../session/view/UnitView";
import { bombVictims } from "./bombVictims";

export interface Launch {
  readonly type: UnitType;
  readonly silo: TileRef;
  readonly target: TileRef;
  readonly directionUp: boolean;
}

/** The flight of a bomb, tile by tile. */
export interface Trajectory {
  readonly points: readonly TileRef[];
  /** Between these indexes, the bomb can't be shot down. Both are -1 on a short flight. */
  readonly untargetable: readonly [first: number, last: number];
  /** The index of the first point in range of a hostile SAM launcher, or `points.length`. */
  readonly targetedIndex: number;
}

/** Predicts the flight of a bomb from the current state of the match. */
export function planTrajectory(game: GameView, me: PlayerView, launch: Launch): Trajectory {
  const { silo, target, directionUp } = launch;
  const increment = game.config().defaultNukeSpeed();
  const finder = new ParabolaUniversalPathFinder(game, { increment, directionUp });
  const points = finder.findPath(silo, target);
  const untargetable = untargetablePart(game, points, launch);
  const sams = hostileSams(game, me, launch);
  const [first, last] = untargetable;
  const found = points.findIndex(
    (point, index) =>
      (index <= first || index >= last) && sams.some((sam) => reaches(game, sam, point)),
  );
  return { points, untargetable, targetedIndex: found === -1 ? points.length : found };
}

function untargetablePart(
  game: GameView,
  points: readonly TileRef[],
  { silo, target }: Launch,
): [first: number, last: number] {
  const range = game.config().defaultNukeTargetableRange() ** 2;
  const isNearTarget = (point: TileRef) => game.euclideanDistSquared(point, target) < range;
  const first = points.findIndex((point) => game.euclideanDistSquared(point, silo) > range);
  if (first === -1 || isNearTarget(points[first])) return [-1, -1];
  return [first, points.findIndex((point, index) => index > first && isNearTarget(point))];
}

/** Launchers of friendly players fire only at a bomb that hits these players. */
function hostileSams(game: GameView, me: PlayerView, { type, target }: Launch): UnitView[] {
  const victims = bombVictims(game, type, target);
  return game.units(UnitType.SAMLauncher).filter((sam) => {
    const owner = sam.owner();
    if (sam.isUnderConstruction() || owner === me) return false;
    return !me.isFriendly(owner) || victims.has(owner.smallID());
  });
}

function reaches(game: GameView, sam: UnitView, point: TileRef): boolean {
  return game.euclideanDistSquared(sam.tile(), point) <= game.config().samRange(sam.level()) ** 2;
}
