import type {
  ClientAssumeNationMessage,
  ClientWinnerMessage,
} from "../../protocol/connection/clientMessages";
import type { Winner } from "../../protocol/match/winner";
import { divideCoins } from "../coins/divideCoins";
import type { Pot } from "../coins/Pot";
import type { Log } from "../Log";
import type { ReplayQueue, Replays } from "../replay/Replays";
import type { Outcome, ReplayResult } from "../replay/replayMatch";
import { Desyncs } from "./Desyncs";
import { MatchReplays } from "./MatchReplays";
import { NationSales } from "./NationSales";
import type { Play } from "./Play";
import { SpawnCheck } from "./SpawnCheck";
import { type Connection, encodeMessage } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";
import type { Report } from "./votes/WinnerVotes";

/** Pages repeat their report every 5 s. */
const minReportMs = 3000;

/**
 * Decides who has won: by what more than half of the players report, or by a replay. A replay
 * decides matches for coins or a rank, and matches whose players disagree.
 */
export class Referee {
  readonly desyncs: Desyncs;
  private readonly nationSales: NationSales;
  private readonly spawnCheck: SpawnCheck;
  private readonly matchReplays: MatchReplays;
  private readonly reportedAt = new Map<Seat, number>();
  /** Players may have sent a report to an earlier process and left. */
  private isResumed = false;

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
    private readonly replays: Replays,
    private readonly log: Log,
    onTeams: (teams: Record<string, string>) => void,
  ) {
    this.matchReplays = new MatchReplays(play, seats, pot, replays, log);
    this.nationSales = new NationSales(play, seats, pot);
    this.spawnCheck = new SpawnCheck(
      play,
      seats,
      pot,
      this.matchReplays,
      this.nationSales,
      onTeams,
    );
    this.desyncs = new Desyncs(play, seats, this.matchReplays, log);
  }

  async resume(): Promise<void> {
    this.isResumed = true;
    await this.nationSales.resume();
    // The player who reported the winner may have left since.
    if (await this.pot?.isBeingSettled()) this.judge([], "abandoned");
  }

  /** Called for every turn. */
  update(): void {
    const { winners } = this.play;
    if (winners.outcome || this.matchReplays.isVoid) return;
    this.spawnCheck.update();
    this.desyncs.update();
    const players = this.seats.countConnected();
    winners.count(players);
    if (winners.outcome) this.acknowledgeAll();
    else if (winners.needReplay(players)) {
      const reports = winners.allReports();
      const queue = this.replays.claimants.queueFor(playersOf(reports));
      if (queue) this.judge(reports, winners.isRefereed ? queue : "lowPriority");
    }
  }

  async sellNation(
    seat: Seat,
    connection: Connection,
    request: ClientAssumeNationMessage,
  ): Promise<void> {
    const isOver = this.matchReplays.isVoid || this.play.winners.outcome;
    if (isOver) connection.send({ type: "error", error: "reincarnate.match_not_active" });
    else await this.nationSales.sell(seat, connection, request);
  }

  /** The pot must remember the report, since its player may leave after the answer. */
  async receiveWinner(seat: Seat, message: ClientWinnerMessage): Promise<void> {
    const now = performance.now();
    const lastReportAt = this.reportedAt.get(seat) ?? Number.NEGATIVE_INFINITY;
    if (now - lastReportAt < minReportMs) return;
    this.reportedAt.set(seat, now);
    try {
      await this.pot?.beginSettlement();
      this.acknowledge(this.play.winners.add(seat, message));
    } catch (error) {
      this.log.error("winner report not stored", { game: this.play.startInfo.gameID }, error);
    }
  }

  /** Decides a match that all players have left. */
  async conclude(): Promise<void> {
    const { isRefereed, outcome } = this.play.winners;
    if (outcome || this.matchReplays.isVoid || !(isRefereed || this.isResumed)) return;
    const queue = isRefereed ? "abandoned" : "lowPriority";
    // When the server has stopped the match, and not its players, only the turns before that count.
    const turns = this.play.interruption.turnsBefore;
    const isPlayedOut = isRefereed && turns === undefined;
    const result = await this.matchReplays.replayOrVoid(queue, { turns, isPlayedOut });
    if (result?.outcome) await this.settle(result, result.outcome);
    else await this.pot?.dissolve("no_winner");
  }

  /** Later reports wait for the next replay. */
  private judge(reports: readonly Report[], queue: ReplayQueue): void {
    const areRight = () => this.isWon(reports, queue);
    const { claimants } = this.replays;
    void this.matchReplays.run(queue, () => claimants.judge(playersOf(reports), areRight));
  }

  /** Rejects the reports if a replay finds no winner. */
  private async isWon(reports: readonly Report[], queue: ReplayQueue): Promise<boolean> {
    // The report may have been sent to an earlier process.
    const causedBy = reports.length > 0 ? reports.map(({ seat }) => seat) : undefined;
    const result = await this.matchReplays.replayOrVoid(queue, { causedBy });
    if (result?.outcome) {
      await this.settle(result, result.outcome);
      return true;
    }
    for (const report of reports) {
      this.play.winners.withdraw(report);
      this.acknowledge(report);
    }
    // When no replay has worked, the players are not to blame.
    return result === undefined;
  }

  /** Pays the prizes first, so that players have them when their page shows the victory. */
  private async settle(result: ReplayResult, outcome: Outcome): Promise<void> {
    const { play, pot, seats } = this;
    await this.spawnCheck.settle(result);
    const verdict = {
      winners: seats.playersOf(winnersOf(outcome.winner)),
      tookOver: seats.playersOf(result.tookOver),
    };
    await pot?.settle((stakes) => divideCoins(play.startInfo.config, stakes, verdict));
    play.winners.outcome ??= outcome;
    this.acknowledgeAll();
  }

  private acknowledgeAll(): void {
    for (const report of this.play.winners.allReports()) this.acknowledge(report);
  }

  private acknowledge(report: Report): void {
    const { isVoid } = this.matchReplays;
    const acknowledgement = encodeMessage({
      type: "winner_ack",
      reportId: report.reportId,
      state: isVoid ? "rejected" : this.play.winners.stateOf(report),
      matchStatus: isVoid && this.pot ? "refunded_void" : undefined,
    });
    for (const connection of report.seat.connections) connection.sendFrame(acknowledgement);
  }
}

function playersOf(reports: readonly Report[]): string[] {
  return reports.map(({ seat }) => seat.record.persistentId);
}

/** The client ids of all players who won. */
export function winnersOf([kind, name, ...sharers]: Winner): string[] {
  if (kind === "player") return [name, ...sharers];
  return kind === "team" ? sharers : [];
}
