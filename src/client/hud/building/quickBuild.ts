import type { BuildableUnit } from "../../../protocol/match/workerMessages";
import { nukeAndWarshipTypes, UnitType, type WeaponType } from "../../../protocol/vocabulary";
import type { TextKey } from "../../foundation/text/textKeys";
import type { GameView } from "../../session/view/GameView";

// Whether the player can choose a type at all. The simulation decides where it can be built.

type Buildables = readonly BuildableUnit[] | null;

/** The structure that each weapon needs. It may still be under construction. */
const origins: Readonly<Record<WeaponType, { type: UnitType; missing: TextKey }>> = {
  [UnitType.AtomBomb]: {
    type: UnitType.MissileSilo,
    missing: "mobile_quick_build.need_missile_silo",
  },
  [UnitType.HydrogenBomb]: {
    type: UnitType.MissileSilo,
    missing: "mobile_quick_build.need_missile_silo",
  },
  [UnitType.MIRV]: { type: UnitType.MissileSilo, missing: "mobile_quick_build.need_missile_silo" },
  [UnitType.Warship]: { type: UnitType.Port, missing: "mobile_quick_build.need_port" },
};

export function quickBuildCost(type: UnitType, buildables: Buildables): bigint {
  return buildables?.find((buildable) => buildable.type === type)?.cost ?? 0n;
}

/** Whether the player can't build a type, even with enough gold. */
export function isQuickBuildBlocked(game: GameView, type: UnitType): boolean {
  return blockingReason(game, type) !== null;
}

export function canQuickBuild(game: GameView, type: UnitType, buildables: Buildables): boolean {
  return quickBuildDisabledReason(game, type, buildables) === null;
}

/** Null for a type that can be chosen. */
export function quickBuildDisabledReason(
  game: GameView,
  type: UnitType,
  buildables: Buildables,
): TextKey | null {
  const reason = blockingReason(game, type);
  if (reason !== null) return reason;
  const gold = game.myPlayer()?.gold() ?? 0n;
  return quickBuildCost(type, buildables) > gold ? "build_menu.not_enough_money" : null;
}

function blockingReason(game: GameView, type: UnitType): TextKey | null {
  const me = game.myPlayer();
  // In the spawn phase, clicks choose the place to begin, and must not place a structure.
  if (!me?.isAlive() || game.inSpawnPhase() || game.config().isUnitDisabled(type)) {
    return "mobile_quick_build.disabled_generic";
  }
  if (!nukeAndWarshipTypes.has(type)) return null;
  const origin = origins[type];
  return me.units(origin.type).length === 0 ? origin.missing : null;
}
