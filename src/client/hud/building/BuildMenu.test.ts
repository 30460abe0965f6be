/*
 * Tests the build menu with a small match, whose worker is replaced by a mock that offers an
 * upgrade of a city. The tests send events or call the menu directly, and then check its
 * visibility, its questions to the worker and the intents on the event bus. Each test gets a new
 * match and a new menu.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { BuildableUnit } from "../../../protocol/match/workerMessages";
import { buildableTypes, UnitType } from "../../../protocol/vocabulary";
import { wait } from "../../foundation/wait";
import { pageMatch } from "../../render/testing/pageMatch";
import {
  CloseMenusEvent,
  GhostStructureChangedEvent,
  MouseDownEvent,
  OpenBuildMenuEvent,
} from "../../session/events/inputEvents";
import {
  BuildUnitIntentEvent,
  SendUpgradeStructureIntentEvent,
} from "../../session/events/intentEvents";
import { BuildMenu } from "./BuildMenu";
import { buildEntriesOf } from "./buildTable";

const [city] = buildEntriesOf([UnitType.City]);

/**
 * Neither builds nor upgrades by default. `places` is spread last, so a test names only what
 * differs.
 */
function buildable(type: UnitType, places: Partial<BuildableUnit> = {}): BuildableUnit {
  const nowhere = { canBuild: false, canUpgrade: false } as const;
  return { type, cost: 5n, overlappingRailroads: [], ghostRailPaths: [], ...nowhere, ...places };
}

function openPage() {
  const { match, advance } = pageMatch({ map: ["rrr"], players: { red: {} } }, "red");
  // `canUpgrade: 0` is a real target and not a "no", so this also catches a check for truthiness.
  const playerBuildables = vi.fn(async () => [buildable(UnitType.City, { canUpgrade: 0 })]);
  Object.assign(match.game.worker, { playerBuildables });
  advance();
  return { match, playerBuildables };
}

let page: ReturnType<typeof openPage>;
let menu: BuildMenu;
beforeEach(() => {
  page = openPage();
  menu = new BuildMenu();
  menu.enterMatch(page.match);
});

it("opens for one tile, and closes when the player does something else", async () => {
  const { match, playerBuildables } = page;
  const open = (x: number) => match.eventBus.emit(new OpenBuildMenuEvent(x, 0));
  // Lies outside the map of three tiles.
  open(99);
  expect(menu.isVisible).toBe(false);
  open(1);
  // Is ignored while the menu is open: both questions below, from opening and from the tick, are
  // for tile 1.
  open(2);
  menu.tick();
  const asked = ["red", 1, 0, buildableTypes.types];
  expect(playerBuildables.mock.calls).toEqual([asked, asked]);
  await vi.waitFor(() => expect(menu.canBuildOrUpgrade(city)).toBe(true));

  // Null means that no structure is chosen, which must not close the menu.
  match.eventBus.emit(new GhostStructureChangedEvent(null));
  expect(menu.isVisible).toBe(true);
  const closers = [
    new MouseDownEvent(0, 0),
    new CloseMenusEvent(),
    new GhostStructureChangedEvent(UnitType.City),
  ];
  for (const event of closers) {
    // Each event closes the menu, so it has to be opened again for the next one.
    open(1);
    match.eventBus.emit(event);
    expect(menu.isVisible).toBe(false);
  }
});

it("forgets the last match, and ignores late answers for it", async () => {
  menu.showMenu(0);
  // The answer for the first match is still pending here. It arrives during the wait and must be
  // dropped.
  menu.enterMatch(openPage().match);
  await wait(0);
  expect([menu.isVisible, menu.canBuildOrUpgrade(city)]).toEqual([false, false]);
});

it("upgrades a structure if possible, and otherwise builds where the player clicked", () => {
  const { eventBus } = page.match;
  const sent: object[] = [];
  eventBus.on(SendUpgradeStructureIntentEvent, (event) => sent.push(event));
  eventBus.on(BuildUnitIntentEvent, (event) => sent.push(event));
  // Both are possible here, and the upgrade of 0 wins over building.
  menu.sendBuildOrUpgrade(buildable(UnitType.City, { canBuild: 1, canUpgrade: 0 }), 2);
  // `canBuild` is 0 but the click was on 2, and the intent must carry 2.
  menu.sendBuildOrUpgrade(buildable(UnitType.AtomBomb, { canBuild: 0 }), 2);
  menu.sendBuildOrUpgrade(buildable(UnitType.MIRV, { canBuild: 0 }), 2);
  // Can do neither, so it sends nothing, and three intents remain of four calls.
  menu.sendBuildOrUpgrade(buildable(UnitType.Port), 2);
  expect(sent).toEqual([
    new SendUpgradeStructureIntentEvent(0, UnitType.City),
    new BuildUnitIntentEvent(UnitType.AtomBomb, 2, true),
    new BuildUnitIntentEvent(UnitType.MIRV, 2, undefined),
  ]);
});
