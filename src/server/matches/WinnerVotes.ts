import type { ClientWinnerMessage } from "../../protocol/connection/clientMessages";

interface Answer {
  clientID: string;
  reportId: string;
  state: "confirmed" | "rejected";
}

/** Settles who won where nothing hangs on it: by the word of more than half of the players. */
export class WinnerVotes {
  outcome?: ClientWinnerMessage;
  private readonly reports = new Map<string, ClientWinnerMessage>();
  private readonly unanswered = new Set<string>();

  add(clientID: string, report: ClientWinnerMessage): void {
    this.reports.set(clientID, report);
    this.unanswered.add(clientID);
  }

  settle(players: number): void {
    const reports = [...this.reports.values()];
    this.outcome ??= reports.find(
      (report) => reports.filter((other) => isSameWinner(report, other)).length * 2 > players,
    );
  }

  /** What those hear who have reported, once it is settled. */
  takeAnswers(): Answer[] {
    const { outcome } = this;
    if (!outcome) return [];
    const answers = [...this.unanswered].map((clientID): Answer => {
      const report = this.reports.get(clientID) ?? outcome;
      const state = isSameWinner(report, outcome) ? "confirmed" : "rejected";
      return { clientID, reportId: report.reportId, state };
    });
    this.unanswered.clear();
    return answers;
  }
}

function isSameWinner(one: ClientWinnerMessage, other: ClientWinnerMessage): boolean {
  return JSON.stringify(one.winner) === JSON.stringify(other.winner);
}
