import { expect, it, vi } from "vitest";
import type { TurnIntent } from "../../protocol/match/intents";
import { UnitType } from "../../protocol/vocabulary";
import { drawRows } from "../testing/drawnMaps";
import { testMatch, testStartInfo } from "../testing/testMatch";

vi.spyOn(console, "warn").mockImplementation(() => {});

it("the trainer attacks no player, and can't be beaten until the learner has sent a boat", async () => {
  const island = drawRows(120, 120, (x, y) => (Math.hypot(x - 60, y - 60) < 50 ? "." : "~"));
  const match = await testMatch(island, {
    ...testStartInfo(["learner", "trainer"], { startingGold: 1_000_000 }),
    aiControlledClientIDs: ["trainer"],
    tutorial: { key: "core_v1" },
  });
  const { game } = match.runner;
  const spawn = (clientID: string, x: number): TurnIntent => ({
    type: "spawn",
    clientID,
    tile: game.ref(x, 60),
  });
  match.turn(spawn("learner", 70), spawn("trainer", 92));
  match.idle(1500);
  const [learner, trainer] = game.allPlayers();
  expect(learner.numTilesOwned()).toBeGreaterThan(40);
  expect(trainer.sharesBorderWith(learner)).toBe(true);
  expect(trainer.troops()).toBeLessThan(learner.troops() / 2);

  const attack = () => {
    match.turn({ type: "attack", clientID: "learner", targetID: trainer.id(), troops: 1e6 });
    match.idle(30);
  };
  const land = trainer.numTilesOwned();
  for (let i = 0; i < 20; i++) attack();
  expect(trainer.numTilesOwned()).toBeLessThan(land / 2);
  expect(trainer.isAlive()).toBe(true);

  const coast = [...learner.borderTiles()].find((tile) => game.isOceanShore(tile)) ?? 0;
  learner.buildUnit(UnitType.Port, coast);
  learner.buildUnit(UnitType.TransportShip, coast);
  match.idle(1);
  for (let i = 0; i < 20 && trainer.isAlive(); i++) attack();
  expect(trainer.isAlive()).toBe(false);
});
