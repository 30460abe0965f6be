/*
 * Adds up what players do in a match, as lists of bigint counters in one record per client id. An
 * event method picks a list and an index and hands them to an `add` helper. The helper gets the
 * record from `recordOf`, which creates it on demand, and passes it to `count`, which extends the
 * list and adds the amount. Events of players without a client id stop at `recordOf` and leave no
 * trace in the records. Betrayals and the time of death are plain fields, and MIRV launches also
 * have a total outside the records.
 */
import type { AllPlayersStats, PlayerStatsRecord } from "../../protocol/match/playerStats";
import { PlayerType, type StructureType, UnitType } from "../../protocol/vocabulary";
import { toBigIntSafe } from "../basics/numbers";
import type { Player } from "../model/Player";
import type { Stats } from "../model/Stats";
import type { TerraNullius } from "../model/TerraNullius";

type Counters = bigint[];
type BoatKind = keyof NonNullable<PlayerStatsRecord["boats"]>;
type BombKind = keyof NonNullable<PlayerStatsRecord["bombs"]>;
type UnitKind = keyof NonNullable<PlayerStatsRecord["units"]>;

/**
 * A bomb type without an entry here makes `addBombs` return before it counts.
 */
const bombKinds: Partial<Record<UnitType, BombKind>> = {
  [UnitType.AtomBomb]: "abomb",
  [UnitType.HydrogenBomb]: "hbomb",
  [UnitType.MIRV]: "mirv",
  [UnitType.MIRVWarhead]: "mirvw",
};

/** Units of all other types are not counted. */
const unitKinds: Record<StructureType, UnitKind> & Partial<Record<UnitType, UnitKind>> = {
  [UnitType.City]: "city",
  [UnitType.DefensePost]: "defp",
  [UnitType.Port]: "port",
  [UnitType.Warship]: "wshp",
  [UnitType.MissileSilo]: "silo",
  [UnitType.SAMLauncher]: "saml",
  [UnitType.Factory]: "fact",
};

// The index of each counter in its list. Archived games use the same order, so it must not change.
const attackIndex = { sent: 0, received: 1, cancelled: 2 };
/**
 * The conquered player's type picks the counter. Conquering two bots and then a nation gives [0n,
 * 1n, 2n].
 */
const conquestIndex = { [PlayerType.Human]: 0, [PlayerType.Nation]: 1, [PlayerType.Bot]: 2 };
const boatIndex = { sent: 0, arrived: 1, captured: 2, destroyed: 3 };
const bombIndex = { launched: 0, landed: 1, intercepted: 2 };
const goldIndex = { work: 0, war: 1, trade: 2, piracy: 3, trains: 4, trainsToOthers: 5 };
const unitIndex = { built: 0, destroyed: 1, captured: 2, lost: 3 };

/** Only players with a client have a record. */
export class StatsImpl implements Stats {
  // Has no prototype, because "toString" is a valid client id.
  private readonly records: AllPlayersStats = Object.create(null);
  /**
   * Kept apart from the records, so launches by players without a client count here, too.
   */
  private mirvsLaunched = 0n;

  numMirvsLaunched(): bigint {
    return this.mirvsLaunched;
  }

  /**
   * A lookup that creates nothing, unlike `recordOf`, so it gives undefined for a client without
   * events so far.
   */
  getPlayerStats(player: Player): PlayerStatsRecord | undefined {
    const clientID = player.clientID();
    return clientID === null ? undefined : this.records[clientID];
  }

  /**
   * Hands out the live records, so later events show up in the result.
   */
  stats(): AllPlayersStats {
    return this.records;
  }

  attack(player: Player, target: Player | TerraNullius, troops: number): void {
    const amount = toBigIntSafe(troops);
    this.add(player, "attacks", attackIndex.sent, amount);
    // Unowned land has no record, so an attack on it counts for the sender alone.
    if (target.isPlayer()) this.add(target, "attacks", attackIndex.received, amount);
  }

  /**
   * Moves the troops from `sent` to `cancelled` and takes them off what the target received. If
   * 100 troops attack a player and 40 are cancelled, the attacker has [60n, 0n, 40n] and the
   * target [0n, 60n].
   */
  attackCancel(player: Player, target: Player | TerraNullius, troops: number): void {
    const amount = toBigIntSafe(troops);
    this.add(player, "attacks", attackIndex.cancelled, amount);
    this.add(player, "attacks", attackIndex.sent, -amount);
    if (target.isPlayer()) this.add(target, "attacks", attackIndex.received, -amount);
  }

  betray(player: Player): void {
    const record = this.recordOf(player);
    if (record) record.betrayals = (record.betrayals ?? 0n) + 1n;
  }

  playerKilled(player: Player, tick: number): void {
    const record = this.recordOf(player);
    // A second call overwrites the first tick. `BigInt` throws a RangeError if the tick isn't a
    // whole number.
    if (record) record.killedAt = BigInt(tick);
  }

  boatSendTrade(player: Player): void {
    this.addBoat(player, "trade", boatIndex.sent);
  }

  /**
   * Both partners are credited with the full gold, but the arrival counts for `player` alone.
   */
  boatArriveTrade(player: Player, other: Player, gold: bigint): void {
    this.addBoat(player, "trade", boatIndex.arrived);
    this.add(player, "gold", goldIndex.trade, gold);
    this.add(other, "gold", goldIndex.trade, gold);
  }

  boatCapturedTrade(player: Player, gold: bigint): void {
    this.addBoat(player, "trade", boatIndex.captured);
    this.add(player, "gold", goldIndex.piracy, gold);
  }

  boatDestroyTrade(player: Player): void {
    this.addBoat(player, "trade", boatIndex.destroyed);
  }

  boatSendTroops(player: Player): void {
    this.addBoat(player, "trans", boatIndex.sent);
  }

  boatArriveTroops(player: Player): void {
    this.addBoat(player, "trans", boatIndex.arrived);
  }

  boatDestroyTroops(player: Player): void {
    this.addBoat(player, "trans", boatIndex.destroyed);
  }

  bombLaunch(player: Player, type: UnitType): void {
    if (type === UnitType.MIRV) this.mirvsLaunched++;
    this.addBombs(player, type, bombIndex.launched);
  }

  bombLand(player: Player, type: UnitType): void {
    this.addBombs(player, type, bombIndex.landed);
  }

  /**
   * One call can stand for several bombs, so the amount is passed on instead of the default of
   * one.
   */
  bombIntercept(player: Player, type: UnitType, count: number): void {
    this.addBombs(player, type, bombIndex.intercepted, toBigIntSafe(count));
  }

  goldWork(player: Player, gold: bigint): void {
    this.add(player, "gold", goldIndex.work, gold);
  }

  goldWar(player: Player, conquered: Player, gold: bigint): void {
    this.add(player, "gold", goldIndex.war, gold);
    this.add(player, "conquests", conquestIndex[conquered.type()]);
  }

  trainSelfTrade(player: Player, gold: bigint): void {
    this.add(player, "gold", goldIndex.trains, gold);
  }

  trainExternalTrade(player: Player, gold: bigint): void {
    this.add(player, "gold", goldIndex.trainsToOthers, gold);
  }

  unitBuild(player: Player, type: UnitType): void {
    this.addUnit(player, type, unitIndex.built);
  }

  unitDestroy(player: Player, type: UnitType): void {
    this.addUnit(player, type, unitIndex.destroyed);
  }

  unitCapture(player: Player, type: UnitType): void {
    this.addUnit(player, type, unitIndex.captured);
  }

  unitLose(player: Player, type: UnitType): void {
    this.addUnit(player, type, unitIndex.lost);
  }

  private add(
    player: Player,
    list: "attacks" | "conquests" | "gold",
    index: number,
    amount = 1n,
  ): void {
    const record = this.recordOf(player);
    if (record) count(record, list, index, amount);
  }

  private addBoat(player: Player, kind: BoatKind, index: number): void {
    const record = this.recordOf(player);
    if (!record) return;
    record.boats ??= {};
    count(record.boats, kind, index, 1n);
  }

  private addBombs(player: Player, type: UnitType, index: number, amount = 1n): void {
    const kind = bombKinds[type];
    // Runs before the type check, so even a bomb type that isn't counted gives the client a
    // record, if an empty one.
    const record = this.recordOf(player);
    if (!kind || !record) return;
    record.bombs ??= {};
    count(record.bombs, kind, index, amount);
  }

  private addUnit(player: Player, type: UnitType, index: number): void {
    const kind = unitKinds[type];
    const record = this.recordOf(player);
    if (!kind || !record) return;
    record.units ??= {};
    count(record.units, kind, index, 1n);
  }

  private recordOf(player: Player): PlayerStatsRecord | null {
    const clientID = player.clientID();
    if (clientID === null) return null;
    this.records[clientID] ??= {};
    return this.records[clientID];
  }
}

/** Makes the list long enough before it counts. */
function count<K extends string>(
  lists: Partial<Record<K, Counters>>,
  kind: K,
  index: number,
  amount: bigint,
): void {
  const counters: Counters = lists[kind] ?? [];
  // A list reaches just as far as the highest index used so far, and a reader must take missing
  // counters at the end as zero. A first count at index 3 gives [0n, 0n, 0n, 1n], one at index 0
  // gives [1n].
  while (counters.length <= index) counters.push(0n);
  counters[index] += amount;
  lists[kind] = counters;
}
