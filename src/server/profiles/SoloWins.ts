import { isDeepStrictEqual } from "node:util";
import type { Transaction } from "kysely";
import type { GameConfig } from "../../protocol/match/gameConfig";
import { stringHash } from "../../protocol/textHash";
import { GameMapSize, GameMode, GameType } from "../../protocol/vocabulary";
import { Accounts } from "../accounts/Accounts";
import type { Archive } from "../archive/Archive";
import type { ArchivedMatch } from "../archive/packedRecord";
import type { Database } from "../data/openDatabase";
import type { Tables } from "../data/Tables";
import type { Log } from "../Log";
import type { Replays } from "../replay/Replays";

/** Four hours. Longer matches were left running without a player. */
const maxTurns = 4 * 36_000;
/** Further victories do not count, which leaves time to check those of other players. */
const maxWaitingPerPlayer = 5;
/** The wait before the next try, when the database has failed. */
const retryMs = 60_000;

/**
 * The only rules with which victories count. Map and difficulty are free, and `playerTeams` has no
 * effect in this mode.
 */
const usualRules: Omit<GameConfig, "gameMap" | "difficulty"> = {
  gameMapSize: GameMapSize.Normal,
  gameType: GameType.Singleplayer,
  gameMode: GameMode.FFA,
  bots: 400,
  nations: "default",
  infiniteGold: false,
  infiniteTroops: false,
  instantBuild: false,
  randomSpawn: false,
  autoSpawnUnplacedHumans: true,
  donateGold: false,
  donateTroops: false,
  disabledUnits: [],
};

type Claim = Pick<Tables["soloWins"], "gameId" | "gameMap" | "playerId">;

/** Single-player victories count after a replay on the server has confirmed them. */
export class SoloWins {
  constructor(
    private readonly database: Database,
    private readonly archive: Archive,
    private readonly replays: Replays,
    private readonly log: Log,
  ) {}

  /**
   * Call this in the transaction that stores a new record in the archive. Returns the claim that has to
   * be checked after it, if there is one.
   */
  async claim(
    transaction: Transaction<Tables>,
    info: ArchivedMatch["info"],
  ): Promise<Claim | undefined> {
    const [player] = info.players;
    const [kind, winner] = info.winner ?? [];
    if (!player || kind !== "player" || winner !== player.clientID) return undefined;
    const isNew = await addSeed(transaction, info);
    const playerId = player.persistentID?.toLowerCase();
    if (!isNew || !playerId) return undefined;
    if (!hasUsualRules(info.config) || info.num_turns > maxTurns) return undefined;
    if (!(await new Accounts(transaction).find(playerId))) return undefined;
    const { waiting } = await transaction
      .selectFrom("soloWins")
      .select(({ fn }) => fn.countAll().as("waiting"))
      .where("playerId", "=", playerId)
      .where("provenAt", "is", null)
      .executeTakeFirstOrThrow();
    if (Number(waiting) >= maxWaitingPerPlayer) return undefined;
    const { gameMap, difficulty } = info.config;
    const claim = { gameId: info.gameID, playerId, gameMap };
    await transaction
      .insertInto("soloWins")
      .values({ ...claim, difficulty, provenAt: null })
      .onConflict((conflict) => conflict.column("gameId").doNothing())
      .execute();
    return claim;
  }

  /** Checks the claims from before a restart. */
  async checkAll(): Promise<void> {
    try {
      const claims = await this.waiting().execute();
      await Promise.all(claims.map((claim) => this.check(claim)));
    } catch (error) {
      this.log.error("victories not checked", {}, error);
    }
  }

  async check(claim: Claim): Promise<void> {
    const { gameId } = claim;
    try {
      if (await this.isWon(claim)) {
        await this.database
          .updateTable("soloWins")
          .set({ provenAt: Date.now() })
          .where("gameId", "=", gameId)
          .execute();
      } else {
        await this.database
          .deleteFrom("soloWins")
          .where("gameId", "=", gameId)
          .where("provenAt", "is", null)
          .execute();
      }
    } catch (error) {
      this.log.error("victory not checked", { game: gameId }, error);
      setTimeout(() => void this.check(claim), retryMs).unref();
    }
  }

  private async isWon({ gameId, gameMap, playerId }: Claim): Promise<boolean> {
    let hasRecord = false;
    const findRecord = async () => {
      // Another process may have checked the claim meanwhile.
      const [waiting] = await this.waiting().where("gameId", "=", gameId).execute();
      const record = waiting && (await this.archive.find(gameId));
      hasRecord = record !== undefined;
      return record;
    };
    try {
      return await this.replays.isWonAlone(findRecord, gameMap, playerId);
    } catch (error) {
      if (!hasRecord) throw error;
      // A record that cannot be replayed proves nothing.
      this.log.error("victory not replayed", { game: gameId }, error);
      return false;
    }
  }

  private waiting() {
    return this.database
      .selectFrom("soloWins")
      .select(["gameId", "gameMap", "playerId"])
      .where("provenAt", "is", null);
  }
}

/**
 * False when a victory with this seed and map is known. The simulation uses only the hash of a
 * match's id, so the same record could be sent again under another id with that hash.
 */
async function addSeed(
  transaction: Transaction<Tables>,
  { gameID, config }: ArchivedMatch["info"],
): Promise<boolean> {
  const { numInsertedOrUpdatedRows } = await transaction
    .insertInto("soloSeeds")
    .values({ seed: stringHash(gameID), gameMap: config.gameMap })
    .onConflict((conflict) => conflict.doNothing())
    .executeTakeFirst();
  return Boolean(numInsertedOrUpdatedRows);
}

function hasUsualRules({ gameMap, difficulty, playerTeams, ...rules }: GameConfig): boolean {
  return isDeepStrictEqual(rules, usualRules);
}
