import { randomUUID } from "node:crypto";
import type { DuelChallengeStatus } from "../../protocol/services/duels";
import { type Database, isDuplicateError } from "../data/openDatabase";
import { Quota } from "../sharing/Quota";
import {
  type Duel,
  DuelSchema,
  end,
  isOpen,
  liveStatuses,
  newDuel,
  openStatuses,
  type Step,
} from "./Duel";

/**
 * How long a player counts as online after a heartbeat. Pages send one every 15 s, but only one a
 * minute after they have been hidden for a while.
 */
const presenceMs = 75_000;

/** Per challenger and minute. Each stays in the database for weeks. */
const maxNewDuels = 10;

/** All duels, in the database. Any process may change them. */
export class Duels {
  /** Called after each change by this process, so that players are notified at once. */
  onChange: () => void = () => {};
  private readonly newDuels = new Quota(maxNewDuels);

  constructor(private readonly database: Database) {}

  /** Undefined when the players have an open duel, or an open rematch of the same match. */
  async create(players: Duel["players"], rematchOf?: string): Promise<Duel | undefined> {
    this.newDuels.spend(players.challenger);
    const duel = newDuel(randomUUID(), players, rematchOf);
    try {
      await this.database
        .insertInto("duels")
        .values({ ...rowOf(duel), id: duel.id, revision: 0 })
        .execute();
    } catch (error) {
      if (isDuplicateError(error)) return undefined;
      throw error;
    }
    this.onChange();
    return duel;
  }

  async find(id: string): Promise<Duel | undefined> {
    return (await this.read(id))?.duel;
  }

  /** Undefined for an unknown duel, or when its status does not allow the step. */
  async change(id: string, step: Step): Promise<Duel | undefined> {
    for (;;) {
      const found = await this.read(id);
      const change = found && step(found.duel);
      if (!change) return undefined;
      const { revision } = found;
      const duel = { ...found.duel, ...change };
      const { numUpdatedRows } = await this.database
        .updateTable("duels")
        .set({ ...rowOf(duel), revision: revision + 1 })
        .where("id", "=", id)
        .where("revision", "=", revision)
        .executeTakeFirst();
      // Another change came first, so the step is tried again.
      if (numUpdatedRows === 0n) continue;
      this.onChange();
      return duel;
    }
  }

  /** The player's open duels, the latest first. */
  async openOf(playerId: string): Promise<Duel[]> {
    return this.select((duels) =>
      duels
        .where("status", "in", openStatuses)
        .where(({ eb, or }) =>
          or([eb("challengerId", "=", playerId), eb("challengeeId", "=", playerId)]),
        ),
    );
  }

  /** The duel that the player is starting or playing. It blocks all other matches. */
  async liveOf(playerId: string): Promise<Duel | undefined> {
    return (await this.openOf(playerId)).find(({ status }) => liveStatuses.includes(status));
  }

  async rematchOf(gameId: string): Promise<Duel | undefined> {
    const [latest] = await this.select((duels) => duels.where("rematchOf", "=", gameId));
    return latest;
  }

  /** Does nothing unless the player still waits for the opponent's answer. */
  async withdrawRematch({ id, rematchOf, players }: Duel, playerId: string): Promise<void> {
    if (!rematchOf || players.challenger !== playerId) return;
    await this.change(id, end(["pending"], "aborted", "cancelled"));
  }

  in(...statuses: DuelChallengeStatus[]): Promise<Duel[]> {
    return this.select((duels) => duels.where("status", "in", statuses));
  }

  expired(now: number): Promise<Duel[]> {
    return this.select((duels) =>
      duels.where("status", "in", ["pending", "accepted"]).where("expiresAt", "<=", now),
    );
  }

  changedSince(time: number): Promise<Duel[]> {
    return this.select((duels) => duels.where("updatedAt", ">=", time));
  }

  /** Accepted duels whose players are both online. */
  readyToPrompt(): Promise<Duel[]> {
    const since = Date.now() - presenceMs;
    const present = this.database
      .selectFrom("duelists")
      .select("playerId")
      .where("seenAt", ">", since);
    return this.select((duels) =>
      duels
        .where("status", "=", "accepted")
        .where("challengerId", "in", present)
        .where("challengeeId", "in", present),
    );
  }

  async areBothPresent({ players }: Duel): Promise<boolean> {
    const here = await this.database
      .selectFrom("duelists")
      .select("playerId")
      .where("playerId", "in", Object.values(players))
      .where("seenAt", ">", Date.now() - presenceMs)
      .execute();
    return here.length === 2;
  }

  async setPresence(playerId: string, isPresent: boolean): Promise<void> {
    const seenAt = isPresent ? Date.now() : 0;
    await this.database
      .insertInto("duelists")
      .values({ playerId, seenAt })
      .onConflict((conflict) => conflict.column("playerId").doUpdateSet({ seenAt }))
      .execute();
  }

  private async read(id: string): Promise<{ duel: Duel; revision: number } | undefined> {
    const row = await this.database
      .selectFrom("duels")
      .select(["state", "revision"])
      .where("id", "=", id)
      .executeTakeFirst();
    return row && { duel: parse(row), revision: row.revision };
  }

  private async select(narrow: (duels: DuelQuery) => DuelQuery): Promise<Duel[]> {
    const duels = narrow(allDuels(this.database));
    return (await duels.orderBy("updatedAt", "desc").execute()).map(parse);
  }
}

const allDuels = (database: Database) => database.selectFrom("duels").select("state");
type DuelQuery = ReturnType<typeof allDuels>;

const parse = ({ state }: { state: string }): Duel => DuelSchema.parse(JSON.parse(state));

function rowOf(duel: Duel) {
  const { players, status, rematchOf = null, expiresAt } = duel;
  const pair = Object.values(players).sort().join(" ");
  return {
    challengerId: players.challenger,
    challengeeId: players.challengee,
    status,
    openKey: isOpen(duel) ? (rematchOf ?? pair) : null,
    rematchOf,
    expiresAt,
    updatedAt: Date.now(),
    state: JSON.stringify(duel),
  };
}
