/*
 * Checks which orders the ghost sends after a click and whether it stays chosen afterwards. The
 * helper sets up a match in which the player's build queries stay open until the test answers
 * them, so a test decides whether a click comes before or after an answer. Orders are collected
 * from the event bus, and the chosen structure is read from the UI state.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import type { BuildableUnit } from "../../../../protocol/match/workerMessages";
import { type BuildableType, UnitType } from "../../../../protocol/vocabulary";
import { wait } from "../../../foundation/wait";
import {
  BuildUnitIntentEvent,
  SendUpgradeStructureIntentEvent,
} from "../../../session/events/intentEvents";
import { setGhostStructure } from "../../../session/UiState";
import { pageMatch } from "../../testing/pageMatch";
import { BuildGhost } from "./BuildGhost";
import { PlacementAim } from "./PlacementAim";

/**
 * Here 0 is a valid tile or unit id and means yes. Only a comparison with false tells it from a
 * refusal.
 */
const buildable = { canBuild: 0, canUpgrade: false } as const;
const upgradable = { canBuild: false, canUpgrade: 0 } as const;
const refused = { canBuild: false, canUpgrade: false } as const;
type Answer = Pick<BuildableUnit, "canBuild" | "canUpgrade">;

afterEach(() => {
  // The touch stubs would otherwise leak into later tests, which expect a mouse.
  vi.unstubAllGlobals();
});

/**
 * Gives red all land of the map, selects the type and updates the ghost once, so that a query can
 * be open before the test acts. The spy must be in place before that update.
 */
function choose(type: BuildableType, map = ["rr", "rr"]) {
  const { match, game, players, advance } = pageMatch({ map, players: { red: {} } }, "red");
  advance(() => {
    game.forEachTile((tile) => {
      if (game.isLand(tile)) players.red.conquer(tile);
    });
  });
  const me = match.game.myPlayer();
  if (!me) throw new Error("red does not play");
  const answers: ((answer: Answer) => void)[] = [];
  vi.spyOn(me, "buildables").mockImplementation(
    (_, [asked] = []) =>
      new Promise((resolve) => {
        // Each resolver keeps the type that its own query asked for, so a late answer still names
        // the old structure.
        answers.push((answer) =>
          resolve([
            { type: asked, cost: 5n, overlappingRailroads: [], ghostRailPaths: [], ...answer },
          ]),
        );
      }),
  );
  const orders: object[] = [];
  match.eventBus.on(BuildUnitIntentEvent, (order) => orders.push(order));
  match.eventBus.on(SendUpgradeStructureIntentEvent, (order) => orders.push(order));
  const ghost = new BuildGhost(match, new PlacementAim(match));
  setGhostStructure(match.uiState, match.eventBus, type);
  ghost.update();
  return {
    ...match,
    ghost,
    orders,
    /** Answers all open requests of the ghost. */
    async answer(answer: Answer) {
      // Taking all resolvers out first leaves queries that follow from these answers for the next
      // call. The wait lets the promise callbacks run before the test goes on.
      for (const give of answers.splice(0)) give(answer);
      await wait(0);
    },
  };
}

const place = { x: 1, y: 1 };

describe("a click", () => {
  // On the map of width 2, the click at (1, 1) hits tile 1 * 2 + 1 = 3. The answer says 0, so the
  // order's tile comes from the click.
  const build = (type: UnitType, up?: boolean) => new BuildUnitIntentEvent(type, 3, up);
  const upgrade = new SendUpgradeStructureIntentEvent(0, UnitType.City);

  // The columns are the type, the answer after the click, whether the screen is a touch screen,
  // the expected orders, and the structure still chosen at the end.
  it.each([
    ["builds and removes the ghost", UnitType.City, buildable, false, [build(UnitType.City)], null],
    ["upgrades and removes the ghost", UnitType.City, upgradable, false, [upgrade], null],
    [
      "builds and keeps the ghost on a touch screen",
      UnitType.City,
      buildable,
      true,
      [build(UnitType.City)],
      "City",
    ],
    [
      "launches a bomb and keeps the ghost",
      UnitType.AtomBomb,
      buildable,
      false,
      [build(UnitType.AtomBomb, true)],
      "Atom Bomb",
    ],
    ["removes a refused ghost", UnitType.City, refused, false, [], null],
    ["keeps a refused ghost on a touch screen", UnitType.City, refused, true, [], "City"],
  ] as const)("%s", async (_, type, answer, isTouch, orders, ghostAfter) => {
    if (isTouch) {
      vi.stubGlobal("matchMedia", () => ({ matches: true }));
      vi.stubGlobal("innerHeight", 500);
    }
    const match = choose(type);
    await match.answer(buildable);
    // Not awaited, because confirm waits for an answer that only the next line gives.
    void match.ghost.confirm(place);
    await match.answer(answer);
    expect(match.orders).toEqual(orders);
    expect(match.uiState.ghostStructure).toBe(ghostAfter);
  });

  it.each([
    ["waits for the first answer", buildable, [build(UnitType.City)]],
    ["is ignored when the first answer is a refusal", refused, []],
  ] as const)("%s", async (_, answer, orders) => {
    const match = choose(UnitType.City);
    void match.ghost.confirm(place);
    expect(match.orders).toEqual([]);
    await match.answer(answer);
    // This second answer would allow building. After a first refusal there is still no order,
    // which shows that the click was dropped and not just delayed.
    await match.answer(buildable);
    expect(match.orders).toEqual(orders);
  });
});

it("builds a port on the nearest coast when a finger hits the water", async () => {
  vi.stubGlobal("matchMedia", () => ({ matches: true }));
  vi.stubGlobal("innerHeight", 500);
  const match = choose(UnitType.Port, ["rr~~", "~~~~"]);
  await match.answer(buildable);
  // The point (2, 0) is water. The nearest land is (1, 0), which is tile 1 on the map of width 4.
  void match.ghost.confirm({ x: 2, y: 0 });
  await match.answer(buildable);
  expect(match.orders).toEqual([new BuildUnitIntentEvent(UnitType.Port, 1)]);
});

it("keeps the ghost and sends no order while a single-player match is paused", async () => {
  const { game, ghost, orders, answer, uiState } = choose(UnitType.City);
  await answer(buildable);
  // Paused only after the first answer, so the pause is what holds back the order, not a ghost
  // that is still waiting.
  vi.spyOn(game, "isPaused").mockReturnValue(true);
  void ghost.confirm(place);
  await answer(buildable);
  expect([orders, uiState.ghostStructure]).toEqual([[], UnitType.City]);
});

it("ignores an answer for a structure that the player no longer places", async () => {
  const { ghost, answer, uiState, eventBus } = choose(UnitType.City);
  setGhostStructure(uiState, eventBus, UnitType.Port);
  ghost.update();
  await answer(buildable);
  // Taking the city's answer for the port would set the cost to 5n, so 0n shows that it was
  // dropped.
  expect(ghost.current).toMatchObject({ type: UnitType.Port, isReady: false, cost: 0n });
});
