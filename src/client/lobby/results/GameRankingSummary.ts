import type {
  GameRecord,
  GameRecordInfo,
  GameRecordPlayer,
} from "../../../protocol/match/gameRecordSchema";
import type { Winner } from "../../../protocol/match/winner";
import { hasPlayerStats } from "./hasPlayerStats";
import type { RankType } from "./rankTypes";

/** The result of one player in a finished match. */
export interface PlayerSummary {
  id: string;
  /** The name in the match, with the clan tag in front. */
  rawUsername: string;
  username: string;
  tag?: string;
  /** The numbers of conquered humans, nations and bots. */
  conquests: readonly bigint[];
  /** Gold from work, war, trade ships, captured trade ships, own trains and others' trains. */
  gold: readonly bigint[];
  flag?: string;
  /** The tick of the player's death. Undefined for players who survived. */
  killedAt?: number;
  /** How many atom bombs the player launched. */
  atoms: number;
  hydros: number;
  mirv: number;
  winner: boolean;
}

/** Ranks the players of a finished match by a rank type. */
export class GameRankingSummary {
  readonly allPlayers: readonly PlayerSummary[];
  /** In seconds. */
  private readonly duration: number;

  constructor({ info }: GameRecord) {
    this.duration = info.duration;
    this.allPlayers = summarizePlayers(info);
  }

  /** The best player comes first. Winners come before other players with the same score. */
  sortedBy(rankType: RankType): PlayerSummary[] {
    const rating = (player: PlayerSummary) =>
      this.score(player, rankType) + (player.winner ? 0.1 : 0);
    return [...this.allPlayers].sort((a, b) => rating(b) - rating(a));
  }

  score(player: PlayerSummary, rankType: RankType): number {
    const { conquests, gold, killedAt } = player;
    switch (rankType) {
      case "Lifetime":
        // The percentage of the match. A second has ten ticks.
        return killedAt ? (killedAt / Math.max(this.duration, 1)) * 10 : 100;
      case "ConquestHumans":
        return sum(conquests[0]);
      case "ConquestBots":
        return sum(conquests[1], conquests[2]);
      case "Atoms":
        return player.atoms;
      case "Hydros":
        return player.hydros;
      case "MIRV":
        return player.mirv;
      case "TotalGold":
        return sum(...gold);
      case "ConqueredGold":
        return sum(gold[1]);
      case "NavalTrade":
        return sum(gold[2]);
      case "StolenGold":
        return sum(gold[3]);
      case "TrainTrade":
        return sum(gold[4], gold[5]);
    }
  }
}

/** Missing amounts are 0: a record leaves out zeros at the end of a list. */
function sum(...amounts: readonly (bigint | undefined)[]): number {
  return Number(amounts.reduce((total: bigint, amount = 0n) => total + amount, 0n));
}

function summarizePlayers({ players, winner }: GameRecordInfo): PlayerSummary[] {
  const winners = winningClients(winner);
  const summaries = players
    .filter(hasPlayerStats)
    .map((player) => summarizePlayer(player, winners.includes(player.clientID)));
  // If a record lists a player twice, the last entry counts.
  return [...new Map(summaries.map((summary) => [summary.id, summary])).values()];
}

function winningClients(winner: Winner | undefined): readonly string[] {
  if (winner?.[0] === "player") return [winner[1]];
  return winner?.[0] === "team" ? winner.slice(2) : [];
}

function summarizePlayer(player: GameRecordPlayer, winner: boolean): PlayerSummary {
  const { clientID, username, clanTag, cosmetics, stats } = player;
  const { killedAt, bombs } = stats ?? {};
  return {
    id: clientID,
    rawUsername: username,
    username: clanTag ? username.replace(/^\[.*?\]\s*/, "") : username,
    tag: clanTag || undefined,
    conquests: stats?.conquests ?? [],
    gold: stats?.gold ?? [],
    flag: cosmetics?.flag,
    killedAt: killedAt === undefined ? undefined : Number(killedAt),
    atoms: sum(bombs?.abomb?.[0]),
    hydros: sum(bombs?.hbomb?.[0]),
    mirv: sum(bombs?.mirv?.[0]),
    winner,
  };
}
