import type { ClientWinnerMessage } from "../../protocol/connection/clientMessages";
import type { Winner } from "../../protocol/match/winner";
import { divideCoins } from "../coins/divideCoins";
import type { Pot } from "../coins/Pot";
import type { Log } from "../Log";
import type { Finding, Outcome } from "../replay/playAgain";
import type { ReplayQueue, Replays } from "../replay/Replays";
import { Desyncs } from "./Desyncs";
import { Inquiry } from "./Inquiry";
import { Places } from "./Places";
import type { Play } from "./Play";
import { encodeMessage } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";
import type { Report } from "./votes/WinnerVotes";

/** Pages repeat theirs every 5 s. */
const minReportMs = 3000;

/**
 * Says who has won: by the word of the players, or by a replay where coins or a rank hang on it,
 * and where their words stand even.
 */
export class Referee {
  readonly places: Places;
  readonly desyncs: Desyncs;
  private readonly inquiry: Inquiry;
  private readonly reportedAt = new Map<Seat, number>();
  /** The players may have told an earlier process who has won, and have left since. */
  private isResumed = false;

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
    private readonly replays: Replays,
    private readonly log: Log,
    onTeams: (teams: Record<string, string>) => void,
  ) {
    this.inquiry = new Inquiry(play, pot, replays, log);
    this.places = new Places(play, seats, pot, this.inquiry, onTeams);
    this.desyncs = new Desyncs(play, seats, this.inquiry, log);
  }

  async resume(): Promise<void> {
    this.isResumed = true;
    await this.places.resume();
    // Somebody has told an earlier process of a victory. Whoever is still here says so again.
    if (await this.pot?.isBeingSettled()) this.judge([], "late");
  }

  /** Called for every turn. */
  beat(): void {
    const { winners } = this.play;
    if (winners.outcome || this.inquiry.isVoid) return;
    this.places.beat();
    this.desyncs.beat();
    const players = this.seats.countConnected();
    winners.count(players);
    if (winners.outcome) this.answerAll();
    else if (winners.needReplay(players)) {
      const reports = winners.all();
      const queue = this.replays.claimants.queueFor(playersOf(reports));
      if (queue) this.judge(reports, winners.isRefereed ? queue : "spare");
    }
  }

  /** Whoever is told that a report has come may leave, so a crash must not lose it. */
  async receiveWinner(seat: Seat, message: ClientWinnerMessage): Promise<void> {
    const now = Date.now();
    if (now - (this.reportedAt.get(seat) ?? 0) < minReportMs) return;
    this.reportedAt.set(seat, now);
    try {
      await this.pot?.beginSettlement();
      this.answer(this.play.winners.add(seat, message));
    } catch (error) {
      this.log.error("victory not noted", { game: this.play.startInfo.gameID }, error);
    }
  }

  /** Nobody plays any more, but somebody may still win. */
  async conclude(): Promise<void> {
    const { isRefereed, outcome } = this.play.winners;
    if (outcome || this.inquiry.isVoid || !(isRefereed || this.isResumed)) return;
    const queue = isRefereed ? "late" : "spare";
    const finding = await this.inquiry.replayOrVoid(queue, { isPlayedOut: isRefereed });
    if (finding?.outcome) await this.settle(finding, finding.outcome);
    else await this.pot?.dissolve("no_winner");
  }

  /** Whoever reports later is judged next. */
  private judge(reports: readonly Report[], queue: ReplayQueue): void {
    const areRight = () => this.isWon(reports, queue);
    const { claimants } = this.replays;
    void this.inquiry.ask(queue, () => claimants.judge(playersOf(reports), areRight));
  }

  /** False when the match goes on, whatever these players say. */
  private async isWon(reports: readonly Report[], queue: ReplayQueue): Promise<boolean> {
    const finding = await this.inquiry.replayOrVoid(queue);
    if (finding?.outcome) {
      await this.settle(finding, finding.outcome);
      return true;
    }
    for (const report of reports) {
      this.play.winners.withdraw(report);
      this.answer(report);
    }
    // Where no replay works, it is nobody's fault.
    return finding === undefined;
  }

  /** The coins come first: who hears of a victory has its prize. */
  private async settle(finding: Finding, outcome: Outcome): Promise<void> {
    const { play, pot, seats } = this;
    await this.places.settle(finding);
    const verdict = {
      winners: seats.playersOf(winnersOf(outcome.winner)),
      tookOver: seats.playersOf(finding.tookOver),
    };
    await pot?.settle((stakes) => divideCoins(play.startInfo.config, stakes, verdict));
    play.winners.outcome ??= outcome;
    this.answerAll();
  }

  private answerAll(): void {
    for (const report of this.play.winners.all()) this.answer(report);
  }

  private answer(report: Report): void {
    const { isVoid } = this.inquiry;
    const answer = encodeMessage({
      type: "winner_ack",
      reportId: report.reportId,
      state: isVoid ? "rejected" : this.play.winners.stateOf(report),
      matchStatus: isVoid && this.pot ? "refunded_void" : undefined,
    });
    for (const connection of report.seat.connections) connection.sendFrame(answer);
  }
}

function playersOf(reports: readonly Report[]): string[] {
  return reports.map(({ seat }) => seat.record.persistentId);
}

/** By their client ids. */
export function winnersOf([kind, name, ...sharers]: Winner): string[] {
  if (kind === "player") return [name, ...sharers];
  return kind === "team" ? sharers : [];
}
