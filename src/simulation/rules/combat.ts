/*
 * Calculates what an attack pays to conquer a tile, and how much it can conquer in a tick.
 * `attackLogic` takes a base magnitude (losses) and speed (tile cost) from the terrain, scales
 * both for defense posts and fallout, and then returns early for unowned land. For land of a
 * player it goes on to weigh troops, land sizes and treason. `attackTilesPerTick` gives the budget
 * that the tile costs are measured against, so a higher `speed` means a slower advance. Nothing
 * here changes the game; callers apply the results.
 */
import { PlayerType, TerrainType, UnitType } from "../../protocol/vocabulary";
import { pow } from "../basics/exactMath";
import { clamp, sigmoid } from "../basics/numbers";
import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { TerraNullius } from "../model/TerraNullius";

export interface TileBattle {
  attackerTroopLoss: number;
  defenderTroopLoss: number;
  /** The tile's share of the attack's budget for the tick, which is `attackTilesPerTick`. */
  tilesPerTickUsed: number;
}

const LARGE_DEFENDER_TILES = 150_000;
/**
 * The steepness of the sigmoid around 150000 tiles: its odds double with every 50000 tiles more.
 */
const LARGE_DEFENDER_STEEPNESS = Math.LN2 / 50_000;
const LARGE_ATTACKER_TILES = 100_000;

// Keep the order of these calculations: another order gives different rounding errors.

export function attackLogic(
  game: Game,
  attackTroops: number,
  attacker: Player,
  defender: Player | TerraNullius,
  tile: TileRef,
): TileBattle {
  const rules = game.config();
  let magnitude: number;
  let speed: number;
  const terrain = game.terrainType(tile);
  switch (terrain) {
    case TerrainType.Plains:
      magnitude = 80;
      speed = 16.5;
      break;
    case TerrainType.Highland:
      magnitude = 100;
      speed = 20;
      break;
    case TerrainType.Mountain:
      magnitude = 120;
      speed = 25;
      break;
    default:
      throw new Error(`terrain type ${terrain} not supported`);
  }

  // Posts multiply the terrain values before fallout does, so both effects combine on one tile.
  if (defender.isPlayer() && isProtectedByPost(game, defender, tile)) {
    magnitude *= rules.defensePostDefenseBonus();
    speed *= rules.defensePostSpeedBonus();
  }
  if (game.hasFallout(tile)) {
    const modifier = rules.falloutDefenseModifier(game.numTilesWithFallout() / game.numLandTiles());
    magnitude *= modifier;
    speed *= modifier;
  }

  if (!defender.isPlayer()) {
    // Nobody defends, so terrain, fallout and the attacker's type decide the loss. More troops
    // lower the tile cost, within 5 to 100: on plains 1000 troops pay 33, and 10000 pay the
    // minimum of 5.
    return {
      attackerTroopLoss: attacker.type() === PlayerType.Bot ? magnitude / 10 : magnitude / 5,
      defenderTroopLoss: 0,
      tilesPerTickUsed: clamp((2000 * Math.max(10, speed)) / attackTroops, 5, 100),
    };
  }

  // A magnitude of 0 removes the attacker's whole loss. The defender's loss and the tile cost
  // don't use it and stay as they are.
  if (defender.isDisconnected() && attacker.isOnSameTeam(defender)) magnitude = 0;
  if (defender.type() === PlayerType.Bot && attacker.type() !== PlayerType.Bot) magnitude *= 0.8;

  // Falls from nearly 1 for small defenders towards 0.7 for huge ones, and is 0.85 at 150000
  // tiles. It lowers both the attacker's loss and the tile cost.
  const largeDefender =
    0.7 +
    0.3 * (1 - sigmoid(defender.numTilesOwned(), LARGE_DEFENDER_STEEPNESS, LARGE_DEFENDER_TILES));
  let largeAttackerLoss = 1;
  let largeAttackerSpeed = 1;
  if (attacker.numTilesOwned() > LARGE_ATTACKER_TILES) {
    // The factors start at 1 at the threshold and fall smoothly. At 200000 tiles the share is 0.5,
    // which gives 0.785 for losses and 0.66 for the tile cost.
    const share = LARGE_ATTACKER_TILES / attacker.numTilesOwned();
    largeAttackerLoss = pow(Math.sqrt(share), 0.7);
    largeAttackerSpeed = pow(share, 0.6);
  }

  const defenderTroops = defender.troops();
  // The defender must own at least one tile here. This is also its loss per tile, so 50000 troops
  // on 500 tiles lose 100.
  const density = defenderTroops / defender.numTilesOwned();
  const traitor = defender.isTraitor();
  const traitorDefense = traitor ? rules.traitorDefenseDebuff() : 1;
  // The clamp limits the effect of the troop ratio: outnumbering the defender more than 5 to 3
  // saves no further troops.
  const byBalance =
    clamp(defenderTroops / attackTroops, 0.6, 2) *
    magnitude *
    0.8 *
    largeDefender *
    largeAttackerLoss *
    traitorDefense;
  const byDensity = 1.3 * density * (magnitude / 100) * traitorDefense;
  return {
    attackerTroopLoss: 0.5 * byBalance + 0.5 * byDensity,
    defenderTroopLoss: density,
    tilesPerTickUsed:
      clamp(defenderTroops / (5 * attackTroops), 0.2, 1.5) *
      speed *
      largeDefender *
      largeAttackerSpeed *
      (traitor ? rules.traitorSpeedDebuff() : 1),
  };
}

/** Whether one of the defender's posts protects the tile. */
function isProtectedByPost(game: Game, defender: Player, tile: TileRef): boolean {
  // The squared range avoids a square root, and a tile exactly at the range is protected. The
  // first finished post in range decides, so further posts add nothing.
  const range = game.config().defensePostRange();
  for (const post of defender.units(UnitType.DefensePost)) {
    if (post.isUnderConstruction()) continue;
    if (game.euclideanDistSquared(post.tile(), tile) <= range * range) return true;
  }
  return false;
}

/**
 * The budget per border tile is 2 on unowned land, and from 0.03 to 1.5 against a player. Equal
 * troops already reach the upper limit, because 5 * 2 is far above 0.5.
 */
export function attackTilesPerTick(
  attackTroops: number,
  defender: Player | TerraNullius,
  borderTiles: number,
): number {
  if (!defender.isPlayer()) return borderTiles * 2;
  return clamp(((5 * attackTroops) / defender.troops()) * 2, 0.01, 0.5) * borderTiles * 3;
}

/** The troops of an attack for which the attacker chose no number. */
export function attackAmount(attacker: Player): number {
  return attacker.type() === PlayerType.Bot ? attacker.troops() / 20 : attacker.troops() / 5;
}

/** The share of an attack's troops that is lost when the attack retreats. */
export function retreatLoss(isAgainstPlayer: boolean): number {
  return isAgainstPlayer ? 0.25 : 0;
}
