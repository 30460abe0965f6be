import {
  type AttackUpdate,
  type GameUpdate,
  GameUpdateType,
  type NameViewData,
  type PlayerUpdate,
} from "./gameUpdates";

/**
 * What is new of the players after a tick. Every tick names them all, but most of them have
 * changed in a few numbers or not at all, and copying whole records from one thread to the
 * other costs both more than many a tick does.
 */
export interface PlayerNews {
  /** Of how many players the tick tells. */
  count: number;
  /** The records, by their place in the tick's list, that have changed in more than numbers. */
  records: Map<number, PlayerUpdate>;
  /**
   * Of the others that have changed: the place, the tiles, troops, gold and ticks as a traitor,
   * and the troops of each attack.
   */
  numbers: Float64Array<ArrayBuffer>;
}

/** A `GameUpdate` between two threads: without the players, and only with names that moved. */
export type TravellingUpdate = GameUpdate & { playerNews: PlayerNews };

/** The end that sends. What it has told once, the other end knows. */
export class PlayerNewsWriter {
  private readonly told: PlayerUpdate[] = [];
  private readonly names: Record<string, NameViewData> = {};
  /** All records have the same. */
  private fields?: readonly string[];

  write(update: GameUpdate): TravellingUpdate {
    const { updates, playerNameViewData } = update;
    const players = updates[GameUpdateType.Player];
    return {
      ...update,
      updates: { ...updates, [GameUpdateType.Player]: [] },
      playerNameViewData: this.movedNames(playerNameViewData),
      playerNews: this.news(players),
    };
  }

  private news(players: readonly PlayerUpdate[]): PlayerNews {
    const records: PlayerNews["records"] = new Map();
    const changed: number[] = [];
    this.fields ??= players[0] && steadyFields(players[0]);
    players.forEach((record, place) => {
      const before = this.told[place];
      this.told[place] = record;
      if (!before || !isExact(record.gold) || !isAlike(before, record, this.fields)) {
        records.set(place, record);
      } else if (!hasSameNumbers(before, record)) {
        changed.push(place, record.tilesOwned, record.troops, Number(record.gold));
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

/** The end that reads. */
export class PlayerNewsReader {
  private readonly known: PlayerUpdate[] = [];
  private readonly names: Record<string, NameViewData> = {};

  /** Gives the update as the simulation made it. */
  read({ playerNews, ...update }: TravellingUpdate): GameUpdate {
    const { count, records, numbers } = playerNews;
    for (const [place, record] of records) this.known[place] = record;
    let at = 0;
    const marching = (attack: AttackUpdate) => ({ ...attack, troops: numbers[at++] });
    while (at < numbers.length) {
      const record = this.known[numbers[at++]];
      record.tilesOwned = numbers[at++];
      record.troops = numbers[at++];
      record.gold = BigInt(numbers[at++]);
      record.traitorRemainingTicks = numbers[at++];
      record.outgoingAttacks = record.outgoingAttacks.map(marching);
      record.incomingAttacks = record.incomingAttacks.map(marching);
    }
    update.updates[GameUpdateType.Player] = this.known.slice(0, count);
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

/** What may change in every tick, of players and of attacks. */
const numberFields = new Set(["tilesOwned", "troops", "gold", "traitorRemainingTicks"]);
const steadyFields = (record: object) =>
  Object.keys(record).filter((field) => !numberFields.has(field));

/** Whether two records say the same, but for the numbers that travel apart. */
function isAlike(one: unknown, other: unknown, fields?: readonly string[]): boolean {
  if (one === other) return true;
  if (!hasFields(one) || !hasFields(other)) return false;
  if (Array.isArray(one) && one.length !== other.length) return false;
  for (const field of fields ?? steadyFields(one)) {
    if (one[field] !== other[field] && !isAlike(one[field], other[field])) return false;
  }
  return true;
}

function hasFields(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !(value instanceof Set);
}

/** Infinite gold may be more than a plain number holds. */
const isExact = (gold: bigint) => gold <= Number.MAX_SAFE_INTEGER;
