/*
 * Plays tutorial matches between a learner, steered by the tests, and a trainer, run by the
 * computer. `startTutorial` draws the map, spawns both and lets them grow for 1500 turns. The
 * tests then repeat the learner's attack and check what the trainer still holds.
 */
import { expect, it, vi } from "vitest";
import type { TurnIntent } from "../../protocol/match/intents";
import { UnitType } from "../../protocol/vocabulary";
import { drawRows } from "../testing/drawnMaps";
import { testMatch, testStartInfo } from "../testing/testMatch";
import { hasCoast } from "./frontier";

vi.spyOn(console, "warn").mockImplementation(() => {});

/** The learner starts in the west and the trainer in the east. Both then take free land. */
async function startTutorial(isLand: (x: number, y: number) => boolean) {
  const rows = drawRows(120, 120, (x, y) => (isLand(x, y) ? "." : "~"));
  const match = await testMatch(rows, {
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
  const attack = () => {
    match.turn({ type: "attack", clientID: "learner", targetID: trainer.id(), troops: 1e6 });
    match.idle(30);
  };
  return { match, game, learner, trainer, attack };
}

it("the trainer attacks no player, and can't be beaten until the learner has sent a boat", async () => {
  // An island around column 60 with a radius of 50. In row 60 it spans columns 11 to 109, so both
  // spawn tiles are on land.
  const { match, game, learner, trainer, attack } = await startTutorial(
    (x, y) => Math.hypot(x - 60, y - 60) < 50,
  );
  expect(learner.numTilesOwned()).toBeGreaterThan(40);
  expect(trainer.sharesBorderWith(learner)).toBe(true);
  // The trainer is cut to a third of the learner's troops every 10 ticks. The limit of a half
  // leaves room for growth in between.
  expect(trainer.troops()).toBeLessThan(learner.troops() / 2);

  const land = trainer.numTilesOwned();
  for (let i = 0; i < 20; i++) attack();
  expect(trainer.numTilesOwned()).toBeLessThan(land / 2);
  expect(trainer.isAlive()).toBe(true);

  const coast = [...learner.borderTiles()].find((tile) => game.isOceanShore(tile)) ?? 0;
  learner.buildUnit(UnitType.Port, coast);
  // Protection ends only if the learner owns a port and has a boat at the same time. The idle turn
  // lets the trainer notice.
  learner.buildUnit(UnitType.TransportShip, coast);
  match.idle(1);
  for (let i = 0; i < 20 && trainer.isAlive(); i++) attack();
  expect(trainer.isAlive()).toBe(false);
});

it("the trainer keeps a coast for the learner's first boat", async () => {
  // The only sea is a bay between the players, so the learner reaches it first.
  const { game, trainer, attack } = await startTutorial((x, y) => Math.hypot(x - 82, y - 60) > 6);
  // No boat is ever sent here, so the protection stays on throughout.
  for (let i = 0; i < 20; i++) attack();
  expect(hasCoast(game, trainer)).toBe(true);
});
