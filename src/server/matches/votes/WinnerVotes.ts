import type { ClientWinnerMessage } from "../../../protocol/connection/clientMessages";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { readAllPlayersStats } from "../../../protocol/match/playerStats";
import type { Outcome } from "../../replay/playAgain";
import type { Seat } from "../seats/Seat";

/** What a player says. */
export interface Report {
  seat: Seat;
  reportId: string;
  /** As text, so that it is compared in a moment. */
  winner: string;
}

/** What several players may say. */
interface Claim {
  reports: number;
  /** With the first figures that can be read. */
  outcome?: Outcome;
}

/** What the players say about who has won, and what it came to. */
export class WinnerVotes {
  outcome?: Outcome;
  /** Two accounts of one person could report anything: here only a replay decides. */
  readonly isRefereed: boolean;
  /** They outlive their player's leaving. */
  private readonly reports = new Map<Seat, Report>();
  private readonly claims = new Map<string, Claim>();

  constructor({ entryFee = 0, rankedType }: GameConfig) {
    this.isRefereed = entryFee > 0 || rankedType !== undefined;
  }

  add(seat: Seat, message: ClientWinnerMessage): Report {
    const { reportId, gameEndTick } = message;
    const winner = JSON.stringify(message.winner);
    const last = this.reports.get(seat);
    // Pages repeat what they say.
    if (last?.reportId === reportId && last.winner === winner) return last;
    if (last) this.withdraw(last);
    const report = { seat, reportId, winner };
    this.reports.set(seat, report);

    const claim = this.claims.get(winner) ?? { reports: 0 };
    this.claims.set(winner, claim);
    claim.reports++;
    // A replay gives its own figures.
    if (this.isRefereed || claim.outcome) return report;
    const allPlayersStats = readAllPlayersStats(message.allPlayersStats);
    if (allPlayersStats) claim.outcome = { winner: message.winner, allPlayersStats, gameEndTick };
    return report;
  }

  withdraw(report: Report): void {
    const { seat, winner } = report;
    const claim = this.claims.get(winner);
    if (!claim || this.reports.get(seat) !== report) return;
    this.reports.delete(seat);
    claim.reports--;
    if (claim.reports === 0) this.claims.delete(winner);
  }

  /** Decides by the word of more than half of the players, if that counts. */
  count(players: number): void {
    if (this.isRefereed) return;
    for (const { reports, outcome } of this.claims.values()) {
      if (reports * 2 > players) this.outcome ??= outcome;
    }
  }

  /** The players have spoken, and it takes a replay to know. */
  needReplay(players: number): boolean {
    const { size } = this.reports;
    return !this.outcome && size > 0 && (this.isRefereed || size >= players);
  }

  all(): Report[] {
    return [...this.reports.values()];
  }

  stateOf(report: Report): "received" | "confirmed" | "rejected" {
    const { outcome } = this;
    if (!outcome) return this.reports.get(report.seat) === report ? "received" : "rejected";
    return JSON.stringify(outcome.winner) === report.winner ? "confirmed" : "rejected";
  }
}
