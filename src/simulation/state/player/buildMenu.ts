/*
 * Builds one menu entry per requested type, in the given order. Each entry starts as a refusal
 * with a price and is filled in only if the tile, the phase and the player allow it. A new
 * building and an upgrade are checked separately, so one entry may offer both.
 */
import type { BuildableUnit } from "../../../protocol/match/workerMessages";
import { structureTypes, type UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** What the player can build at a tile. Without a tile, the entries only have prices. */
export function buildMenu(
  game: Game,
  player: Player,
  tile: TileRef | null,
  types: readonly UnitType[],
): BuildableUnit[] {
  // Searched once and shared by all types, and skipped if no structure is asked for.
  const validTiles =
    tile !== null && types.some((type) => structureTypes.has(type))
      ? player.validStructureSpawnTiles(tile)
      : [];
  return types.map((type) => {
    const cost = player.costOf(type);
    const entry: BuildableUnit = {
      type,
      canBuild: false,
      canUpgrade: false,
      cost,
      overlappingRailroads: [],
      ghostRailPaths: [],
    };
    if (tile === null || game.inSpawnPhase() || !player.canBuildUnitType(type, cost)) return entry;

    const existing =
      player.canUpgradeUnitType(type) && player.findExistingUnitToUpgrade(type, tile);
    if (existing && player.isUnitValidToUpgrade(existing)) entry.canUpgrade = existing.id();
    entry.canBuild = player.canSpawnUnitType(type, tile, validTiles);
    // Compares with false because tile 0 is a valid place. Rail previews are left out when an
    // upgrade is on offer.
    if (entry.canBuild !== false && entry.canUpgrade === false) {
      entry.overlappingRailroads = game.railNetwork().overlappingRailroads(entry.canBuild);
      entry.ghostRailPaths = game.railNetwork().computeGhostRailPaths(type, entry.canBuild);
    }
    return entry;
  });
}
