/*
 * Checks the predicted flight of an atom bomb between two tiles of the same row, 400 tiles apart
 * unless a test says otherwise. A helper builds a match with one SAM launcher, plans the flight
 * from red's view and returns the indexes with a way to measure distances. The tests then compare
 * the points just before and at each index with the expected ranges.
 */
import { expect, it } from "vitest";
import { UnitType } from "../../../../protocol/vocabulary";
import { plains } from "../../../../simulation/testing/drawnMaps";
import { pageMatch } from "../../testing/pageMatch";
import { planTrajectory } from "./planTrajectory";

const FROM = 20;
const Y = 120;

/** Plans the flight of red's bomb along a row of the map that has a SAM launcher on it. */
function shoot({
  distance = 400,
  launcherAt = 0,
  owner = "blue" as "red" | "blue",
  isAlly = false,
  hitsOwner = false,
}) {
  const { game, players, match, advance } = pageMatch(
    { map: plains(460, 130), players: { red: {}, blue: {} } },
    "red",
  );
  // The planner reads the page's view and not the simulation, so the units must be built inside a
  // tick that also updates the view.
  advance(() => {
    if (isAlly) players.red.createAllianceRequest(players.blue)?.accept();
    players[owner].buildUnit(UnitType.SAMLauncher, game.ref(FROM + launcherAt, Y));
    // A city at the target makes the launcher's owner a victim of the bomb, which matters when
    // that owner is an ally.
    if (hitsOwner) players[owner].buildUnit(UnitType.City, game.ref(FROM + distance, Y));
  });
  const me = match.game.myPlayer();
  if (!me) throw new Error("red does not play");
  const { points, untargetable, targetedIndex } = planTrajectory(match.game, me, {
    type: UnitType.AtomBomb,
    silo: game.ref(FROM, Y),
    target: game.ref(FROM + distance, Y),
    directionUp: true,
  });
  return {
    untargetable,
    isTargeted: targetedIndex < points.length,
    // Straight distance from a point of the path to the tile `x` columns right of the silo, so 0
    // is the silo and 400 the default target.
    distanceTo: (index: number, x: number) =>
      Math.sqrt(game.euclideanDistSquared(points[index], game.ref(FROM + x, Y))),
    targetedIndex,
  };
}

it("finds the part of a long flight in which the bomb can't be shot down", () => {
  const { untargetable, distanceTo } = shoot({});
  const [first, last] = untargetable;
  expect(distanceTo(first - 1, 0)).toBeLessThanOrEqual(150);
  expect(distanceTo(first, 0)).toBeGreaterThan(150);
  expect(distanceTo(last - 1, 400)).toBeGreaterThanOrEqual(150);
  expect(distanceTo(last, 400)).toBeLessThan(150);
  // With only 200 tiles between the ends, the first point beyond 150 from the silo is already
  // within 150 of the target, so no untargetable part remains.
  expect(shoot({ distance: 200 }).untargetable).toEqual([-1, -1]);
});

it("finds the first point within the range of a launcher", () => {
  const { targetedIndex, distanceTo } = shoot({ launcherAt: 400 });
  expect(distanceTo(targetedIndex - 1, 400)).toBeGreaterThan(70);
  expect(distanceTo(targetedIndex, 400)).toBeLessThanOrEqual(70);
});

// The ally's launcher is 50 tiles short of the target, where the bomb doesn't make its owner a
// victim; only the added city does. The launcher at 200 is far from both ends, and the bomb passes
// it while it can't be shot down.
it.each([
  ["an enemy", { launcherAt: 400 }, true],
  ["the player", { launcherAt: 400, owner: "red" as const }, false],
  ["an ally", { launcherAt: 350, isAlly: true }, false],
  ["an ally whom the bomb hits", { launcherAt: 350, isAlly: true, hitsOwner: true }, true],
  ["an enemy in the middle of a long flight", { launcherAt: 200 }, false],
])("knows whether a launcher of %s fires at the bomb", (_, situation, isTargeted) => {
  expect(shoot(situation).isTargeted).toBe(isTargeted);
});
