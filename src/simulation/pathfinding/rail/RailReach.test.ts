/*
 * Compares the quick check of `RailReach` with real railroad searches, for each tile of a map that
 * a sea ten tiles wide divides.
 */
import { expect, test } from "vitest";
import type { TileRef } from "../../board/GameMap";
import { drawRows } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { PathFinding } from "../PathFinding";
import { RailReach } from "./RailReach";

test("covers all short railroads, and no tile across the sea", () => {
  const maxSize = 20;
  const { game } = testGame({ map: drawRows(64, 64, (x) => (x > 33 && x < 44 ? "~" : ".")) });
  const reach = new RailReach(game, maxSize);
  const rails = PathFinding.Rail(game);
  const mistakes: [from: TileRef, to: TileRef][] = [];
  // The four starts combine even and odd coordinates, since the check works on the coarser mini
  // map.
  for (const from of [game.ref(30, 30), game.ref(31, 30), game.ref(30, 31), game.ref(31, 31)]) {
    game.forEachTile((to) => {
      const path = rails.findPath(from, to);
      const isCovered = reach.covers(from, to);
      const isShort = path !== null && path.length < maxSize;
      // A covered tile may have a path that is too long, but not none. An uncovered tile must not
      // have a short one.
      if (isCovered ? path === null : isShort) mistakes.push([from, to]);
    });
  }
  expect(mistakes).toEqual([]);
});
