/*
 * Builds the rules of a unit type: its price, and where they apply its health, damage, building
 * time and upgrades. `createUnitInfo` picks the entry by type and assembles the price from small
 * helpers. Each price is a function, so it follows the player's units and the match at the moment
 * of the call. All of them pass through `cost`, which makes everything free for humans with
 * infinite gold.
 */
import { PlayerType, UnitType } from "../../protocol/vocabulary";
import { assertNever } from "../basics/assertNever";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { Config } from "./Config";
import type { UnitInfo } from "./UnitInfo";

type Cost = UnitInfo["cost"];

export function createUnitInfo(type: UnitType, rules: Config): UnitInfo {
  // The setting is read when the entry is created, unlike infinite gold, which is read at each
  // price call.
  const ticks = (duration: number) => (rules.instantBuild() ? 0 : duration);

  const cost =
    (price: Cost): Cost =>
    (game, player) =>
      player.type() === PlayerType.Human && rules.infiniteGold() ? 0n : price(game, player);
  const fixed = (price: bigint) => cost(() => price);
  // `price` must return a whole number, because `BigInt` throws on fractions. `counted` names the
  // types whose units raise the price.
  const rising = (price: (owned: number) => number, ...counted: UnitType[]) =>
    cost((_game, player) => BigInt(price(builtAndOwned(player, counted))));

  switch (type) {
    case UnitType.TransportShip:
    case UnitType.TradeShip:
    case UnitType.Train:
    case UnitType.SAMMissile:
    case UnitType.MIRVWarhead:
      return { cost: fixed(0n) };
    case UnitType.Shell:
      return { cost: fixed(0n), damage: 250 };
    case UnitType.Warship:
      // The price climbs from 250000 by 250000 for each warship and stays at 1000000 from the
      // fourth on.
      return { cost: rising((n) => Math.min(1_000_000, (n + 1) * 250_000), type), maxHealth: 1000 };
    case UnitType.AtomBomb:
      return { cost: fixed(750_000n) };
    case UnitType.HydrogenBomb:
      return { cost: fixed(5_000_000n) };
    case UnitType.MIRV:
      return { cost: cost(mirvPrice) };
    case UnitType.City:
      return {
        cost: rising(doublingPrice, type),
        constructionDuration: ticks(20),
        upgradable: true,
      };
    case UnitType.Port:
    case UnitType.Factory:
      // Ports and factories share one count, so a player with one of each pays 500000 for the next
      // of either type.
      return {
        cost: rising(doublingPrice, UnitType.Port, UnitType.Factory),
        constructionDuration: ticks(20),
        upgradable: true,
      };
    case UnitType.DefensePost:
      // From 50000 for the first post to 250000 for the fifth and later ones.
      return {
        cost: rising((n) => Math.min(250_000, (n + 1) * 50_000), type),
        constructionDuration: ticks(50),
      };
    case UnitType.MissileSilo:
      return { cost: fixed(1_000_000n), constructionDuration: ticks(100), upgradable: true };
    case UnitType.SAMLauncher:
      return {
        cost: rising((n) => Math.min(3_000_000, (n + 1) * 1_500_000), type),
        constructionDuration: ticks(300),
        upgradable: true,
      };
    default:
      return assertNever(type);
  }
}

/** Counts neither captured nor lost units, so that they don't raise the price. */
function builtAndOwned(player: Player, types: readonly UnitType[]): number {
  let levels = 0;
  for (const type of types) {
    // The smaller number is taken for each type separately. A player who built 2 and holds 3
    // counts 2; one who built 3 and holds 1 counts 1.
    levels += Math.min(player.unitsOwned(type), player.unitsConstructed(type));
  }
  return levels;
}

function doublingPrice(owned: number): number {
  // Each shift doubles the price: 125000, 250000, 500000, then 1000000 from the fourth unit on.
  // The cap also keeps the shift well within 32 bits.
  return 125_000 << Math.min(owned, 3);
}

/** Rises with the MIRV launches of all players. */
function mirvPrice(game: Game): bigint {
  // After two launches by anyone, the next MIRV costs 55 million for everyone.
  return 25_000_000n + 15_000_000n * game.stats().numMirvsLaunched();
}
