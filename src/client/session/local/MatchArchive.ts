import { z } from "zod";
import type { ClientWinnerMessage } from "../../../protocol/connection/clientMessages";
import { bigintReplacer, buildGameRecord } from "../../../protocol/match/gameRecord";
import { GameRecordSchema } from "../../../protocol/match/gameRecordSchema";
import type { GameStartInfo } from "../../../protocol/match/gameStart";
import type { Turn } from "../../../protocol/match/intents";
import { readAllPlayersStats } from "../../../protocol/match/playerStats";
import { clanTagOf } from "../../../protocol/names/clanTag";
import { workerApiUrl } from "../../api/routing/serviceUrls";
import { retryWhile } from "../../api/services/retryWhile";
import { getPersistentId } from "../../api/session/persistentId";
import type { LobbyConfig } from "../LobbyConfig";

/** Browsers finish the requests of a closed page only if they have at most 64 KiB in total. */
const maxKeepaliveBytes = 60_000;
/** The waits before the next attempts, if the server is overloaded or restarts. */
const waitsMs = [60_000, 120_000, 240_000];

/** Sends the record of a single-player match to the archive, once. */
export class MatchArchive {
  private readonly startedAt = Date.now();
  private outcome: ClientWinnerMessage | null = null;
  private isSent = false;

  constructor(
    private readonly lobbyConfig: LobbyConfig,
    private readonly startInfo: GameStartInfo,
    /** New turns are added to this array during the match. */
    private readonly turns: readonly Turn[],
  ) {}

  /** Sends a long record immediately, because its upload would fail if the page is closed. */
  setOutcome(outcome: ClientWinnerMessage): void {
    this.outcome = outcome;
    const record = this.recordToSend();
    if (record && record.length >= maxKeepaliveBytes) this.send(record);
  }

  close(): void {
    const record = this.recordToSend();
    if (record) this.send(record);
  }

  private recordToSend(): Uint8Array<ArrayBuffer> | null {
    // A match without turns is not archived.
    if (this.isSent || this.turns.length === 0) return null;
    const { gameID, config, players, nationDifficultyTiers, aiControlledClientIDs } =
      this.startInfo;
    const [{ clientID, cosmetics }] = players;
    const username = this.lobbyConfig.playerName;
    const record = GameRecordSchema.safeParse(
      buildGameRecord({
        gameID,
        config,
        players: [
          {
            persistentID: getPersistentId(),
            username,
            clientID,
            stats: readAllPlayersStats(this.outcome?.allPlayersStats)?.[clientID],
            cosmetics,
            clanTag: clanTagOf(username) ?? undefined,
          },
        ],
        turns: this.turns,
        start: this.startedAt,
        end: Date.now(),
        winner: this.outcome?.winner,
        nationDifficultyTiers,
        aiControlledClientIDs,
      }),
    );
    if (!record.success) {
      console.error("Error parsing game record", z.prettifyError(record.error));
      return null;
    }
    return new TextEncoder().encode(JSON.stringify(record.data, bigintReplacer));
  }

  private send(record: Uint8Array<ArrayBuffer>): void {
    this.isSent = true;
    const { serverConfig, gameID } = this.lobbyConfig;
    const url = workerApiUrl(serverConfig, gameID, "/api/archive_singleplayer_game");
    retryWhile(
      ({ status }) => status >= 500,
      waitsMs,
      () =>
        fetch(url, {
          method: "POST",
          headers: { "Content-Type": "application/json" },
          body: record,
          keepalive: record.length < maxKeepaliveBytes,
        }),
    )
      .then((reply) => {
        if (!reply.ok) throw new Error(`status ${reply.status}`);
      })
      .catch((error) => console.error("Failed to archive singleplayer game:", error));
  }
}
