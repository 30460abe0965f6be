import type { UserMeResponse } from "../../../protocol/services/account";
import type { RankedLeaderboardRow } from "../../../protocol/services/leaderboards";
import {
  fetchPlayerLeaderboard,
  fetchPublicLobbyLeaderboard,
} from "../../api/services/leaderboards";

/** By the rating of public lobbies, or by that of duels. */
export type LeaderboardSource = "public" | "ranked";

export interface LeaderboardEntry {
  /** 0 for a player who stands behind the rows that are loaded. */
  rank: number;
  playerId: string;
  /** May begin with the tag of the clan, in brackets. */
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

/** One ranking, page by page. Another look at it starts another one of these. */
export class LeaderboardPages {
  playerData: readonly LeaderboardEntry[] = [];
  playerHasMore = true;
  isLoading = false;
  hasFailed = false;
  /** The service has answered, if only that there is nobody. */
  hasLoadedPlayers = false;
  private currentPage = 1;

  constructor(readonly source: LeaderboardSource) {}

  /** False when there is nothing new. */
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
      const reply = orFail(await fetchPublicLobbyLeaderboard(page));
      return reply === "reached_limit" ? reply : reply.publicLobby;
    }
    const reply = orFail(await fetchPlayerLeaderboard(page));
    return reply === "reached_limit" ? reply : reply["1v1"];
  }

  /** Whoever has moved down since the last page is not shown twice. */
  private add(rows: readonly RankedLeaderboardRow[]): void {
    const known = new Set(this.playerData.map(({ playerId }) => playerId));
    const added = rows.filter(({ public_id }) => !known.has(public_id)).map(toEntry);
    this.playerData = [...this.playerData, ...added];
  }
}

function orFail<Reply>(reply: Reply | false): Reply {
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
 * Where this player stands. One who is not on the pages yet has a rating of their own, but only
 * that of public lobbies is counted in matches.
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

/** The name without the tag, which has a badge of its own. */
export function nameWithoutTag({ username, clanTag }: LeaderboardEntry): string {
  return clanTag ? username.replace(/^\[.*?\]\s*/, "") : username;
}
