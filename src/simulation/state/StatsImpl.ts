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

const bombKinds: Partial<Record<UnitType, BombKind>> = {
  [UnitType.AtomBomb]: "abomb",
  [UnitType.HydrogenBomb]: "hbomb",
  [UnitType.MIRV]: "mirv",
  [UnitType.MIRVWarhead]: "mirvw",
};

/** Other types of unit come and go uncounted. */
const unitKinds: Record<StructureType, UnitKind> & Partial<Record<UnitType, UnitKind>> = {
  [UnitType.City]: "city",
  [UnitType.DefensePost]: "defp",
  [UnitType.Port]: "port",
  [UnitType.Warship]: "wshp",
  [UnitType.MissileSilo]: "silo",
  [UnitType.SAMLauncher]: "saml",
  [UnitType.Factory]: "fact",
};

// What the places of each list stand for. The order is part of archived games.
const attackPlaces = { sent: 0, received: 1, cancelled: 2 };
const conquestPlaces = { [PlayerType.Human]: 0, [PlayerType.Nation]: 1, [PlayerType.Bot]: 2 };
const boatPlaces = { sent: 0, arrived: 1, captured: 2, destroyed: 3 };
const bombPlaces = { launched: 0, landed: 1, intercepted: 2 };
const goldPlaces = { work: 0, war: 1, trade: 2, piracy: 3, ownTrains: 4, otherTrains: 5 };
const unitPlaces = { built: 0, destroyed: 1, captured: 2, lost: 3 };

/** Only players with a client have a record. */
export class StatsImpl implements Stats {
  // Without a prototype, since "toString" is a possible client id.
  private readonly records: AllPlayersStats = Object.create(null);
  private mirvsLaunched = 0n;

  numMirvsLaunched(): bigint {
    return this.mirvsLaunched;
  }

  getPlayerStats(player: Player): PlayerStatsRecord | undefined {
    const clientID = player.clientID();
    return clientID === null ? undefined : this.records[clientID];
  }

  stats(): AllPlayersStats {
    return this.records;
  }

  attack(player: Player, target: Player | TerraNullius, troops: number): void {
    const amount = toBigIntSafe(troops);
    this.add(player, "attacks", attackPlaces.sent, amount);
    if (target.isPlayer()) this.add(target, "attacks", attackPlaces.received, amount);
  }

  attackCancel(player: Player, target: Player | TerraNullius, troops: number): void {
    const amount = toBigIntSafe(troops);
    this.add(player, "attacks", attackPlaces.cancelled, amount);
    this.add(player, "attacks", attackPlaces.sent, -amount);
    if (target.isPlayer()) this.add(target, "attacks", attackPlaces.received, -amount);
  }

  betray(player: Player): void {
    const record = this.recordOf(player);
    if (record) record.betrayals = (record.betrayals ?? 0n) + 1n;
  }

  playerKilled(player: Player, tick: number): void {
    const record = this.recordOf(player);
    if (record) record.killedAt = BigInt(tick);
  }

  boatSendTrade(player: Player): void {
    this.addBoat(player, "trade", boatPlaces.sent);
  }

  boatArriveTrade(player: Player, other: Player, gold: bigint): void {
    this.addBoat(player, "trade", boatPlaces.arrived);
    this.add(player, "gold", goldPlaces.trade, gold);
    this.add(other, "gold", goldPlaces.trade, gold);
  }

  boatCapturedTrade(player: Player, gold: bigint): void {
    this.addBoat(player, "trade", boatPlaces.captured);
    this.add(player, "gold", goldPlaces.piracy, gold);
  }

  boatDestroyTrade(player: Player): void {
    this.addBoat(player, "trade", boatPlaces.destroyed);
  }

  boatSendTroops(player: Player): void {
    this.addBoat(player, "trans", boatPlaces.sent);
  }

  boatArriveTroops(player: Player): void {
    this.addBoat(player, "trans", boatPlaces.arrived);
  }

  boatDestroyTroops(player: Player): void {
    this.addBoat(player, "trans", boatPlaces.destroyed);
  }

  bombLaunch(player: Player, type: UnitType): void {
    if (type === UnitType.MIRV) this.mirvsLaunched++;
    this.addBombs(player, type, bombPlaces.launched);
  }

  bombLand(player: Player, type: UnitType): void {
    this.addBombs(player, type, bombPlaces.landed);
  }

  bombIntercept(player: Player, type: UnitType, count: number): void {
    this.addBombs(player, type, bombPlaces.intercepted, toBigIntSafe(count));
  }

  goldWork(player: Player, gold: bigint): void {
    this.add(player, "gold", goldPlaces.work, gold);
  }

  goldWar(player: Player, conquered: Player, gold: bigint): void {
    this.add(player, "gold", goldPlaces.war, gold);
    this.add(player, "conquests", conquestPlaces[conquered.type()]);
  }

  trainSelfTrade(player: Player, gold: bigint): void {
    this.add(player, "gold", goldPlaces.ownTrains, gold);
  }

  trainExternalTrade(player: Player, gold: bigint): void {
    this.add(player, "gold", goldPlaces.otherTrains, gold);
  }

  unitBuild(player: Player, type: UnitType): void {
    this.addUnit(player, type, unitPlaces.built);
  }

  unitDestroy(player: Player, type: UnitType): void {
    this.addUnit(player, type, unitPlaces.destroyed);
  }

  unitCapture(player: Player, type: UnitType): void {
    this.addUnit(player, type, unitPlaces.captured);
  }

  unitLose(player: Player, type: UnitType): void {
    this.addUnit(player, type, unitPlaces.lost);
  }

  private add(
    player: Player,
    list: "attacks" | "conquests" | "gold",
    place: number,
    amount = 1n,
  ): void {
    const record = this.recordOf(player);
    if (record) count(record, list, place, amount);
  }

  private addBoat(player: Player, kind: BoatKind, place: number): void {
    const record = this.recordOf(player);
    if (!record) return;
    record.boats ??= {};
    count(record.boats, kind, place, 1n);
  }

  private addBombs(player: Player, type: UnitType, place: number, amount = 1n): void {
    const kind = bombKinds[type];
    const record = this.recordOf(player);
    if (!kind || !record) return;
    record.bombs ??= {};
    count(record.bombs, kind, place, amount);
  }

  private addUnit(player: Player, type: UnitType, place: number): void {
    const kind = unitKinds[type];
    const record = this.recordOf(player);
    if (!kind || !record) return;
    record.units ??= {};
    count(record.units, kind, place, 1n);
  }

  private recordOf(player: Player): PlayerStatsRecord | null {
    const clientID = player.clientID();
    if (clientID === null) return null;
    this.records[clientID] ??= {};
    return this.records[clientID];
  }
}

/** Lists grow as far as something was counted. */
function count<K extends string>(
  lists: Partial<Record<K, Counters>>,
  kind: K,
  place: number,
  amount: bigint,
): void {
  const counters: Counters = lists[kind] ?? [];
  while (counters.length <= place) counters.push(0n);
  counters[place] += amount;
  lists[kind] = counters;
}
