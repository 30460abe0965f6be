/*
 * Checks where an attack is located, that its troops can't go below zero, and that deleting it
 * clears it from both players' lists.
 */
import { expect, it } from "vitest";
import { TileSet } from "../board/TileSet";
import { testGame } from "../testing/testGame";

it("the position of an attack is the centre of its front, or its landing tile", () => {
  const { game, players } = testGame({
    map: ["rrrr", "bbbb"],
    players: { red: {}, blue: {} },
  });
  const { red, blue } = players;
  const border = new TileSet();
  const front = red.createAttack(blue, 100, null, border);
  expect(front.averagePosition()).toBeNull();
  // Tile 0 is at (0, 0) and tile 7 at (3, 1), so the centre is (1.5, 0.5). The repeated 7 must not
  // pull it aside.
  for (const tile of [0, 7, 7]) border.add(tile);
  expect(front.borderSize()).toBe(2);
  expect(front.averagePosition()).toEqual(expect.objectContaining({ x: 1.5, y: 0.5 }));
  const landing = red.createAttack(blue, 100, game.ref(2, 1), new TileSet());
  expect(landing.averagePosition()).toEqual(expect.objectContaining({ x: 2, y: 1 }));

  front.setTroops(-10);
  expect(front.troops()).toBe(0);
  front.delete();
  expect(front.isActive()).toBe(false);
  expect(red.outgoingAttacks()).toEqual([landing]);
  expect(blue.incomingAttacks()).toEqual([landing]);
});
