import {
  type AttackUpdate,
  type GameUpdate,
  GameUpdateType,
  type NameViewData,
  type PlayerUpdate,
} from "./gameUpdates";

/**
 * The changes of all players in one tick. Most players change only in a few numbers, and copying
 * full records between threads would take longer than many ticks.
 */
export interface EncodedPlayerUpdate {
  /** The number of players in the tick's list. */
  count: number;
  /** Players with other changes than numbers, by their index in the tick's list. */
  records: Map<number, PlayerUpdate>;
  /**
   * For each other changed player: index, tiles, troops, gold, ticks as a traitor, and the troops
   * of each attack.
   */
  numbers: Float64Array<ArrayBuffer>;
}

/** A `GameUpdate` as it is sent between threads, with only the changes of players and names. */
export type EncodedUpdate = GameUpdate & { playerChanges: EncodedPlayerUpdate };

/** Runs in the thread that sends. Remembers what it has sent, and sends only changes. */
export class PlayerUpdateEncoder {
  private readonly sentRecords: PlayerUpdate[] = [];
  private readonly names: Record<string, NameViewData> = {};
  /** The fields that are compared one by one. All records have the same. */
  private fields?: readonly string[];

  write(update: GameUpdate): EncodedUpdate {
    const { updates, playerNameViewData } = update;
    const players = updates[GameUpdateType.Player];
    return {
      ...update,
      updates: { ...updates, [GameUpdateType.Player]: [] },
      playerNameViewData: this.movedNames(playerNameViewData),
      playerChanges: this.changesOf(players),
    };
  }

  private changesOf(players: readonly PlayerUpdate[]): EncodedPlayerUpdate {
    const records: EncodedPlayerUpdate["records"] = new Map();
    const changed: number[] = [];
    this.fields ??= players[0] && otherFields(players[0]);
    players.forEach((record, index) => {
      const before = this.sentRecords[index];
      this.sentRecords[index] = record;
      if (!before || !isExact(record.gold) || !isEqualExceptNumbers(before, record, this.fields)) {
        records.set(index, record);
      } else if (!hasSameNumbers(before, record)) {
        changed.push(index, record.tilesOwned, record.troops, Number(record.gold));
        changed.push(record.traitorRemainingTicks);
        for (const { troops } of record.outgoingAttacks) changed.push(troops);
        for (const { troops } of record.incomingAttacks) changed.push(troops);
      }
    });
    return { count: players.length, records, numbers: new Float64Array(changed) };
  }

  private movedNames(now: Record<string, NameViewData>): Record<string, NameViewData> {
    const moved: Record<string, NameViewData> = {};
    for (const id in now) {
      if (this.names[id] !== now[id]) this.names[id] = moved[id] = now[id];
    }
    return moved;
  }
}

/** Runs in the thread that receives. */
export class PlayerUpdateDecoder {
  private readonly records: PlayerUpdate[] = [];
  private readonly names: Record<string, NameViewData> = {};

  /** Restores the original update. */
  read({ playerChanges, ...update }: EncodedUpdate): GameUpdate {
    const { count, records, numbers } = playerChanges;
    for (const [index, record] of records) this.records[index] = record;
    let position = 0;
    const withNewTroops = (attack: AttackUpdate) => ({ ...attack, troops: numbers[position++] });
    while (position < numbers.length) {
      const record = this.records[numbers[position++]];
      record.tilesOwned = numbers[position++];
      record.troops = numbers[position++];
      record.gold = BigInt(numbers[position++]);
      record.traitorRemainingTicks = numbers[position++];
      record.outgoingAttacks = record.outgoingAttacks.map(withNewTroops);
      record.incomingAttacks = record.incomingAttacks.map(withNewTroops);
    }
    update.updates[GameUpdateType.Player] = this.records.slice(0, count);
    update.playerNameViewData = Object.assign(this.names, update.playerNameViewData);
    return update;
  }
}

function hasSameNumbers(one: PlayerUpdate, other: PlayerUpdate): boolean {
  return (
    one.troops === other.troops &&
    one.tilesOwned === other.tilesOwned &&
    one.gold === other.gold &&
    one.traitorRemainingTicks === other.traitorRemainingTicks &&
    one.outgoingAttacks.every(({ troops }, i) => troops === other.outgoingAttacks[i].troops) &&
    one.incomingAttacks.every(({ troops }, i) => troops === other.incomingAttacks[i].troops)
  );
}

/** Fields of players and attacks that can change in every tick. */
const numberFields = new Set(["tilesOwned", "troops", "gold", "traitorRemainingTicks"]);
const otherFields = (record: object) =>
  Object.keys(record).filter((field) => !numberFields.has(field));

/** Whether two records are equal, except for the number fields. */
function isEqualExceptNumbers(one: unknown, other: unknown, fields?: readonly string[]): boolean {
  if (one === other) return true;
  if (!hasFields(one) || !hasFields(other)) return false;
  if (Array.isArray(one) && one.length !== other.length) return false;
  for (const field of fields ?? otherFields(one)) {
    if (one[field] !== other[field] && !isEqualExceptNumbers(one[field], other[field]))
      return false;
  }
  return true;
}

function hasFields(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !(value instanceof Set);
}

/** Infinite gold can exceed the range of exact numbers. */
const isExact = (gold: bigint) => gold <= Number.MAX_SAFE_INTEGER;
