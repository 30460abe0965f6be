/*
 * Checks which water a railroad can cross, and that the search accepts detours to stay on land and
 * to avoid turns.
 */
import { expect, test } from "vitest";
import { drawnMap } from "../../testing/drawnMaps";
import { AStarRail } from "./AStarRail";

// In a channel of three tiles, the middle one touches a shore tile on both sides. With four, a
// step between two open water tiles would be needed.
test.each([
  { name: "bridges a channel of three tiles", row: "...~~~...", reaches: true },
  { name: "does not cross the open sea", row: "...~~~~...", reaches: false },
])("$name", ({ row, reaches }) => {
  const map = drawnMap(row);
  const path = new AStarRail(map).findPath(0, row.length - 1);
  expect(path?.length ?? null).toBe(reaches ? row.length : null);
});

test("prefers land to water, and few turns to many", () => {
  const map = drawnMap(
    "......", //
    ".~~~~.",
    "......",
    "......",
    "......",
    "......",
  );
  const around = new AStarRail(map).findPath(map.ref(0, 1), map.ref(5, 1))!;
  expect(around.every((tile) => map.isLand(tile))).toBe(true);

  const corner = new AStarRail(map).findPath(map.ref(0, 5), map.ref(5, 3))!;
  // Differences of tile numbers stand for directions, so a turn is a change between two successive
  // differences.
  const steps = corner.slice(1).map((tile, i) => tile - corner[i]);
  expect(steps.filter((step, i) => i > 0 && step !== steps[i - 1])).toHaveLength(1);
});
