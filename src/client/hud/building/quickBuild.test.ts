/*
 * Walks one small match through the checks that come before a build: the general block, the
 * structure that a weapon needs, and the gold. The match moves on with each advance, so the order
 * of the expectations matters.
 */
import { expect, it, vi } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import { pageMatch } from "../../render/testing/pageMatch";
import { isQuickBuildBlocked, quickBuildDisabledReason } from "./quickBuild";

it("returns why a type can't be built: first the structure that it needs, then gold", () => {
  const { game, players, match, advance } = pageMatch(
    {
      map: ["rrr~"],
      players: { red: { gold: 100n } },
      config: { disabledUnits: [UnitType.Factory] },
    },
    "red",
  );
  // The entry says `canBuild: false` in every case, so the results also show that this flag plays
  // no part in the reason.
  const reason = (type: UnitType, cost = 0n) =>
    quickBuildDisabledReason(match.game, type, [
      {
        type,
        cost,
        canBuild: false,
        canUpgrade: false,
        overlappingRailroads: [],
        ghostRailPaths: [],
      },
    ]);
  expect(reason(UnitType.City)).toBe("mobile_quick_build.disabled_generic");
  advance();
  expect(reason(UnitType.City, 100n)).toBeNull();
  // Gold of 100 pays for a cost of exactly 100, but not for 101.
  expect(reason(UnitType.City, 101n)).toBe("build_menu.not_enough_money");
  expect(reason(UnitType.Factory)).toBe("mobile_quick_build.disabled_generic");
  expect(reason(UnitType.MIRV, 101n)).toBe("mobile_quick_build.need_missile_silo");
  expect(reason(UnitType.Warship)).toBe("mobile_quick_build.need_port");

  advance(() => {
    players.red.buildUnit(UnitType.MissileSilo, game.ref(0, 0)).setUnderConstruction(true);
  });
  // A silo under construction is enough, so the same call as before now fails on gold.
  expect(reason(UnitType.MIRV, 101n)).toBe("build_menu.not_enough_money");
  expect(isQuickBuildBlocked(match.game, UnitType.MIRV)).toBe(false);

  // In the spawn phase, a ghost structure would keep the player from choosing a place.
  vi.spyOn(match.game, "inSpawnPhase").mockReturnValue(true);
  expect(isQuickBuildBlocked(match.game, UnitType.City)).toBe(true);
});
