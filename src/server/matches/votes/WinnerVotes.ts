import type { ClientWinnerMessage } from "../../../protocol/connection/clientMessages";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { readAllPlayersStats } from "../../../protocol/match/playerStats";
import type { Outcome } from "../../replay/replayMatch";
import type { Seat } from "../seats/Seat";

/** A player's report of who has won. */
export interface Report {
  seat: Seat;
  reportId: string;
  /** As JSON, so that two winners can be compared as text. */
  winner: string;
}

/** A winner that at least one player has reported. */
interface Claim {
  reports: number;
  /**
   * Has the first valid statistics that a player has sent. Only the claim with most reports has it,
   * since statistics take much memory.
   */
  outcome?: Outcome;
}

/** Counts the players' reports of who has won. */
export class WinnerVotes {
  outcome?: Outcome;
  /** Only a replay decides: one person can have two accounts. */
  readonly isRefereed: boolean;
  /** A report still counts when its player has left. */
  private readonly reports = new Map<Seat, Report>();
  private readonly claims = new Map<string, Claim>();

  constructor(
    { entryFee = 0, rankedType }: GameConfig,
    /** The client ids of all players. */
    private readonly players: ReadonlySet<string>,
  ) {
    this.isRefereed = entryFee > 0 || rankedType !== undefined;
  }

  add(seat: Seat, message: ClientWinnerMessage): Report {
    const { reportId } = message;
    const winner = JSON.stringify(message.winner);
    let report = this.reports.get(seat);
    // Pages repeat their reports.
    if (report?.reportId !== reportId || report.winner !== winner) {
      if (report) this.withdraw(report);
      report = { seat, reportId, winner };
      this.reports.set(seat, report);
      const claim = this.claims.get(winner) ?? { reports: 0 };
      this.claims.set(winner, claim);
      claim.reports++;
    }
    // A replay has its own statistics.
    if (!this.isRefereed) this.addStatistics(winner, message);
    return report;
  }

  private addStatistics(winner: string, message: ClientWinnerMessage): void {
    const claim = this.claims.get(winner);
    const others = [...this.claims.values()].filter((other) => other !== claim);
    if (!claim || claim.outcome) return;
    if (others.some(({ reports, outcome }) => outcome && reports >= claim.reports)) return;
    const stats = readAllPlayersStats(message.allPlayersStats);
    if (!stats) return;
    const ofPlayers = Object.entries(stats).filter(([clientID]) => this.players.has(clientID));
    const allPlayersStats = Object.fromEntries(ofPlayers);
    for (const other of others) other.outcome = undefined;
    claim.outcome = { winner: message.winner, allPlayersStats, gameEndTick: message.gameEndTick };
  }

  withdraw(report: Report): void {
    const { seat, winner } = report;
    const claim = this.claims.get(winner);
    if (!claim || this.reports.get(seat) !== report) return;
    this.reports.delete(seat);
    claim.reports--;
    if (claim.reports === 0) this.claims.delete(winner);
  }

  /** Decides the match if more than half of the players have reported the same winner. */
  count(players: number): void {
    if (this.isRefereed) return;
    for (const { reports, outcome } of this.claims.values()) {
      if (reports * 2 > players) this.outcome ??= outcome;
    }
  }

  /** Whether there are enough reports for a replay, and only a replay can decide. */
  needReplay(players: number): boolean {
    const { size } = this.reports;
    return !this.outcome && size > 0 && (this.isRefereed || size >= players);
  }

  allReports(): Report[] {
    return [...this.reports.values()];
  }

  stateOf(report: Report): "received" | "confirmed" | "rejected" {
    const { outcome } = this;
    if (!outcome) return this.reports.get(report.seat) === report ? "received" : "rejected";
    return JSON.stringify(outcome.winner) === report.winner ? "confirmed" : "rejected";
  }
}
