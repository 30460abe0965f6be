/*
 * Compares the map tables with one another, so that a map added to only one of them makes a test
 * fail.
 */
import { expect, test } from "vitest";
import {
  GameMapType,
  gameMaps,
  isSoloOnlyMap,
  mapCategories,
  mapDirectory,
  multiplayerMaps,
} from "./maps";

test("every map has exactly one category", () => {
  // `flat` keeps duplicates, so a map in two categories fails here just like a missing one.
  expect(Object.values(mapCategories).flat().sort()).toEqual([...gameMaps].sort());
  expect(multiplayerMaps().sort()).toEqual(gameMaps.filter((map) => !isSoloOnlyMap(map)).sort());
});

test("no two maps share a directory", () => {
  expect(new Set(gameMaps.map(mapDirectory)).size).toBe(gameMaps.length);
  expect(mapDirectory(GameMapType.GulfOfStLawrence)).toBe("gulfofstlawrence");
  expect(mapDirectory(GameMapType.Tourney4)).toBe("tourney4");
});
