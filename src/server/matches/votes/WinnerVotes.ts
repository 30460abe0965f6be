import type { ClientWinnerMessage } from "../../../protocol/connection/clientMessages";
import type { ServerWinnerAckMessage } from "../../../protocol/connection/serverMessages";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import type { Outcome } from "../../replay/playAgain";

interface Answer extends Omit<ServerWinnerAckMessage, "type"> {
  clientID: string;
}

/** What the players say about who has won, and what it came to. */
export class WinnerVotes {
  outcome?: Outcome;
  /** Two accounts of one person could report anything: here only a replay decides. */
  readonly isRefereed: boolean;
  private readonly reports = new Map<string, ClientWinnerMessage>();
  private readonly unanswered = new Set<string>();

  constructor({ entryFee = 0, rankedType }: GameConfig) {
    this.isRefereed = entryFee > 0 || rankedType !== undefined;
  }

  add(clientID: string, report: ClientWinnerMessage): void {
    this.reports.set(clientID, report);
    this.unanswered.add(clientID);
  }

  /** The players have spoken, and it takes a replay to know. */
  needReplay(players: number): boolean {
    const { size } = this.reports;
    return !this.outcome && size > 0 && (this.isRefereed || size >= players);
  }

  /** By the word of more than half of the players. */
  count(players: number): void {
    if (this.isRefereed) return;
    const reports = [...this.reports.values()];
    this.outcome ??= reports.find(
      (report) => reports.filter((other) => isSameWinner(report, other)).length * 2 > players,
    );
  }

  /** Nobody has won yet. */
  reject(): void {
    this.reports.clear();
    this.unanswered.clear();
  }

  /** What those hear who have reported, once it is settled. */
  takeAnswers(): Answer[] {
    const { outcome } = this;
    if (!outcome) return [];
    const answers = [...this.unanswered].flatMap((clientID): Answer[] => {
      const report = this.reports.get(clientID);
      if (!report) return [];
      const state = isSameWinner(report, outcome) ? "confirmed" : "rejected";
      return [{ clientID, reportId: report.reportId, state }];
    });
    this.unanswered.clear();
    return answers;
  }
}

function isSameWinner(one: Outcome, other: Outcome): boolean {
  return JSON.stringify(one.winner) === JSON.stringify(other.winner);
}
