import type { UserMeResponse } from "../../../protocol/services/account";
import type { RankedLeaderboardRow } from "../../../protocol/services/leaderboards";
import {
  fetchPlayerLeaderboard,
  fetchPublicLobbyLeaderboard,
} from "../../api/services/leaderboards";

/** "public" ranks players by their rating in public lobbies, "ranked" by that in 1v1 matches. */
export type LeaderboardSource = "public" | "ranked";

export interface LeaderboardEntry {
  /** 0 if the player isn't on the loaded pages. */
  rank: number;
  playerId: string;
  /** May begin with the clan tag in brackets. */
  username: string;
  clanTag?: string;
  elo: number;
  games: number;
  wins: number;
  losses: number;
  /** From 0 to 1. */
  winRate: number;
}

const playerPageSize = 50;

/** Loads a ranking page by page. To load it again from the start, create a new object. */
export class LeaderboardPages {
  playerData: readonly LeaderboardEntry[] = [];
  playerHasMore = true;
  isLoading = false;
  hasFailed = false;
  /** Whether the service has answered, even without any players. */
  hasLoadedPlayers = false;
  private currentPage = 1;

  constructor(readonly source: LeaderboardSource) {}

  /** Returns false if no new page was loaded. */
  async loadNext(): Promise<boolean> {
    if (this.isLoading || !this.playerHasMore) return false;
    this.isLoading = true;
    this.hasFailed = false;
    try {
      const rows = await this.fetchRows(this.currentPage);
      this.hasLoadedPlayers = true;
      this.playerHasMore = rows !== "reached_limit" && rows.length >= playerPageSize;
      if (rows === "reached_limit") return false;
      if (rows.length > 0) this.currentPage++;
      this.add(rows);
      return true;
    } catch (error) {
      console.error("loadPlayerLeaderboard: request failed", error);
      this.hasFailed = true;
      return false;
    } finally {
      this.isLoading = false;
    }
  }

  private async fetchRows(page: number): Promise<RankedLeaderboardRow[] | "reached_limit"> {
    if (this.source === "public") {
      const reply = throwIfFailed(await fetchPublicLobbyLeaderboard(page));
      return reply === "reached_limit" ? reply : reply.publicLobby;
    }
    const reply = throwIfFailed(await fetchPlayerLeaderboard(page));
    return reply === "reached_limit" ? reply : reply["1v1"];
  }

  /** Omits players who were on an earlier page, and have moved down since it was loaded. */
  private add(rows: readonly RankedLeaderboardRow[]): void {
    const known = new Set(this.playerData.map(({ playerId }) => playerId));
    const added = rows.filter(({ public_id }) => !known.has(public_id)).map(toEntry);
    this.playerData = [...this.playerData, ...added];
  }
}

function throwIfFailed<Reply>(reply: Reply | false): Reply {
  if (reply === false) throw new Error("no page");
  return reply;
}

function toEntry(row: RankedLeaderboardRow): LeaderboardEntry {
  const { rank, public_id: playerId, username, clanTag, elo, total: games, wins, losses } = row;
  const winRate = winRateOf(wins, games);
  return {
    rank,
    playerId,
    username,
    clanTag: clanTag ?? undefined,
    elo,
    games,
    wins,
    losses,
    winRate,
  };
}

/**
 * The player's own entry. If it isn't loaded yet, it is made from the account's data, which has the
 * statistics of public lobbies only.
 */
export function entryOfPlayer(
  { playerData, source }: LeaderboardPages,
  userMe: UserMeResponse | false,
): LeaderboardEntry | undefined {
  if (!userMe) return undefined;
  const { publicId: playerId, displayName, leaderboard } = userMe.player;
  const loaded = playerData.find((entry) => entry.playerId === playerId);
  const standing = leaderboard?.publicLobby;
  if (loaded || source !== "public" || !standing) return loaded;
  const { rating: elo, games, wins, losses } = standing;
  const username = displayName?.trim() || playerId;
  return { rank: 0, playerId, username, elo, games, wins, losses, winRate: winRateOf(wins, games) };
}

function winRateOf(wins: number, games: number): number {
  return games === 0 ? 0 : wins / games;
}

/** The name without the clan tag, which is shown separately. */
export function nameWithoutTag({ username, clanTag }: LeaderboardEntry): string {
  return clanTag ? username.replace(/^\[.*?\]\s*/, "") : username;
}
