/*
 * Checks which spawn area a team gets, and that it gets none if the map has no list for that
 * number of teams or the team isn't among them.
 */
import { expect, it } from "vitest";
import type { TeamCountConfig } from "../../../protocol/vocabulary";
import { teamSpawnAreaFor } from "./spawnAreas";

/**
 * Here x is the area's index and y the length of its list, so { x: 2, y: 3 } reads as "3rd of 3".
 */
const areas = (count: number) =>
  Array.from({ length: count }, (_, x) => ({ x, y: count, width: 1, height: 1 }));
const terrain = { teamGameSpawnAreas: { "2": areas(2), "3": areas(3), "8": areas(8) } };

it.each<[TeamCountConfig, string, string | null]>([
  [3, "Yellow", "3rd of 3"],
  [3, "Green", null],
  [4, "Red", null],
  [8, "Team 1", "1st of 8"],
  [8, "Red", null],
  ["Humans Vs Nations", "Nations", "2nd of 2"],
  ["Duos", "Blue", "2nd of 2"],
  ["Duos", "Yellow", null],
])("with teams of %s, %s begins in area %s", (playerTeams, team, expected) => {
  const area = teamSpawnAreaFor({ playerTeams: () => playerTeams }, terrain, team);
  const found = area ? `${["1st", "2nd", "3rd"][area.x]} of ${area.y}` : null;
  expect(found).toBe(expected);
});
