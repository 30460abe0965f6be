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

/** Pages send a heartbeat every 15 s, but only one a minute after they were hidden for a while. */
const maxSilenceMs = 75_000;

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

  /**
   * Accepted duels whose players are both online, and in no match. The pages are looked up for each
   * player, since PostgreSQL can take half a second to join the duels with all pages.
   */
  readyToPrompt(): Promise<Duel[]> {
    return this.select((duels) =>
      duels.where("status", "=", "accepted").where(({ and, eb, selectFrom }) => {
        const isFree = (player: "challengerId" | "challengeeId") => {
          const pages = selectFrom("duelPages").whereRef("playerId", "=", player);
          const busiest = pages.select(({ fn }) => fn.max("isInMatch").as("isInMatch"));
          return eb(busiest, "=", 0);
        };
        return and([isFree("challengerId"), isFree("challengeeId")]);
      }),
    );
  }

  /**
   * Whether both players can answer a prompt. Another page of a player may still show a match,
   * which can be long over.
   */
  async areBothPresent({ players }: Duel): Promise<boolean> {
    const present = await this.database
      .selectFrom("duelPages")
      .select("playerId")
      .distinct()
      .where("playerId", "in", Object.values(players))
      .where("isInMatch", "=", 0)
      .execute();
    return present.length === 2;
  }

  /** Whether a page of the player shows a match or its result. */
  async isInMatch(playerId: string): Promise<boolean> {
    const page = await this.database
      .selectFrom("duelPages")
      .select("pageId")
      .where("playerId", "=", playerId)
      .where("isInMatch", "=", 1)
      .executeTakeFirst();
    return page !== undefined;
  }

  async savePage(playerId: string, pageId: string, isInMatch: boolean): Promise<void> {
    const state = { isInMatch: Number(isInMatch), seenAt: Date.now() };
    await this.database
      .insertInto("duelPages")
      .values({ playerId, pageId, ...state })
      .onConflict((conflict) => conflict.columns(["playerId", "pageId"]).doUpdateSet(state))
      .execute();
  }

  async removePage(playerId: string, pageId: string): Promise<void> {
    await this.database
      .deleteFrom("duelPages")
      .where("playerId", "=", playerId)
      .where("pageId", "=", pageId)
      .execute();
  }

  /** A process that crashes does not remove its pages. */
  async removeSilentPages(): Promise<void> {
    await this.database
      .deleteFrom("duelPages")
      .where("seenAt", "<", Date.now() - maxSilenceMs)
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
