import type {
  ClientAssumeNationMessage,
  ClientWinnerMessage,
} from "../../protocol/connection/clientMessages";
import type { TurnIntent } from "../../protocol/match/intents";
import type { Winner } from "../../protocol/match/winner";
import type { Difficulty } from "../../protocol/vocabulary";
import { divideCoins } from "../coins/divideCoins";
import type { Pot, Stake } from "../coins/Pot";
import { Takeovers } from "../coins/Takeovers";
import type { Log } from "../Log";
import type { Finding, Outcome, ReplayTask } from "../replay/playAgain";
import type { Replays } from "../replay/Replays";
import type { Play } from "./Play";
import type { Connection } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";

/** By then, everybody has a place on the map who will ever have one. */
const placedTurns = 305;
/** Whoever reports nonsense does not keep the server busy. */
const restMs = 60_000;
const mostTries = 3;

/**
 * Finds out by playing the match again what its players cannot be asked: always where coins
 * or a rank hang on it, elsewhere when their words stand even.
 */
export class Referee {
  private readonly takeovers: Takeovers;
  private hasPlaces = false;
  /** Known once everybody has a place. */
  private readonly nations: Promise<ReadonlyMap<string, Difficulty>>;
  private tellNations: (nations: ReadonlyMap<string, Difficulty>) => void = () => {};
  /** The players may have told an earlier process who has won, and have left since. */
  private isResumed = false;
  /** Somebody has told an earlier process of a victory. */
  private isVerdictDue = false;
  /** Nobody can say who has won, and all coins are back. */
  private isVoid = false;
  private isBusy = false;
  private restsUntil = 0;

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
    private readonly replays: Replays,
    private readonly log: Log,
    private readonly onTeams: (teams: Record<string, string>) => void,
  ) {
    this.nations = new Promise((resolve) => {
      this.tellNations = resolve;
    });
    this.takeovers = new Takeovers(play.startInfo.config, pot);
  }

  /** A nation that was paid for, but stands in no turn, was never taken over. */
  async resume(): Promise<void> {
    this.isResumed = true;
    const { pot, play, takeovers } = this;
    if (!pot) return;
    for (const text of play.turns.texts().filter((text) => text.includes("assume_nation"))) {
      for (const intent of JSON.parse(text) as TurnIntent[]) {
        if (intent.type !== "assume_nation") continue;
        for (const id of this.playersOf([intent.clientID])) takeovers.recall(id, intent.nationId);
      }
    }
    await pot.giveBack(
      ({ purpose, playerId }) => purpose === "takeover" && !takeovers.isBuyer(playerId),
    );
    this.isVerdictDue = await pot.isBeingSettled();
  }

  /** Called for every turn. */
  beat(): void {
    if (this.isVoid || this.isBusy || Date.now() < this.restsUntil) return;
    const { play } = this;
    if (play.winners.isRefereed && !this.hasPlaces && play.turns.length >= placedTurns) {
      void this.findOut(() => this.judgePlaces());
    } else if (this.isVerdictDue || play.winners.needReplay(this.seats.countConnected())) {
      void this.findOut(() => this.judgeWinner());
    } else if (play.hashes.tiedTurn !== undefined) {
      void this.findOut(() => this.judgeHash(play.hashes.tiedTurn as number));
    }
  }

  /** Whoever is told that a report has come may leave, so a crash must not lose it. */
  async hearWinner(seat: Seat, connection: Connection, report: ClientWinnerMessage): Promise<void> {
    if (this.isVoid) {
      const { reportId } = report;
      const matchStatus = this.pot && "refunded_void";
      connection.tell({ type: "winner_ack", reportId, state: "rejected", matchStatus });
      return;
    }
    try {
      await this.pot?.beginSettlement();
      this.play.hearWinner(seat, connection, report);
    } catch (error) {
      this.log.error("victory not noted", { game: this.play.startInfo.gameID }, error);
    }
  }

  async sellNation(
    { record, clientID }: Seat,
    connection: Connection,
    request: ClientAssumeNationMessage,
  ): Promise<void> {
    const { play, takeovers } = this;
    const isOver = this.isVoid || play.winners.outcome;
    const answer = isOver
      ? "match_not_active"
      : await takeovers.buy(record.persistentId, request, this.nations);
    if (answer === "bought") play.takeOver(clientID, request.nationId);
    else if (answer !== "repeated") {
      connection.tell({ type: "error", error: `reincarnate.${answer}` });
    }
  }

  /** Nobody plays any more, but somebody may still win. */
  async conclude(): Promise<void> {
    const { isRefereed, outcome } = this.play.winners;
    if (outcome || this.isVoid || !(isRefereed || this.isResumed)) return;
    const finding = await this.replay({ isPlayedOut: isRefereed });
    if (finding?.outcome) await this.settle(finding.outcome, finding.tookOver);
    else await this.pot?.dissolve("no_winner");
  }

  private async findOut(judge: () => Promise<void>): Promise<void> {
    this.isBusy = true;
    try {
      await judge();
    } catch (error) {
      this.restsUntil = Date.now() + restMs;
      this.log.error("match not judged", { game: this.play.startInfo.gameID }, error);
    } finally {
      this.isBusy = false;
    }
  }

  private async judgePlaces(): Promise<void> {
    const { pot } = this;
    const finding = await this.replay({}, placedTurns);
    this.hasPlaces = true;
    if (!finding) return;
    const players = this.playersOf(finding.unplaced);
    if (players.length > 0) {
      const isMeant = ({ playerId }: Stake) => players.includes(playerId);
      await pot?.giveBack(isMeant, { spawnRefundsAt: Date.now() });
    }
    this.onTeams(finding.teams);
    this.tellNations(finding.nations);
  }

  private async judgeWinner(): Promise<void> {
    const finding = await this.replay();
    this.isVerdictDue = false;
    if (finding?.outcome) return this.settle(finding.outcome, finding.tookOver);
    this.play.winners.reject();
    this.restsUntil = Date.now() + restMs;
  }

  private async judgeHash(turn: number): Promise<void> {
    this.restsUntil = Date.now() + restMs;
    const hash = (await this.replay({}, turn + 1))?.hashes.get(turn);
    if (hash !== undefined) this.play.settleHash(turn, hash);
  }

  /** Gives nothing where not even this works. */
  private async replay(
    how: Partial<ReplayTask> = {},
    turns?: number,
  ): Promise<Finding | undefined> {
    const { startInfo, turns: log, winners } = this.play;
    const task = { startInfo, turns: log.texts().slice(0, turns), ...how };
    for (let tries = 1; tries <= mostTries; tries++) {
      try {
        return await this.replays.play(task, winners.isRefereed);
      } catch (error) {
        this.log.error("replay failed", { game: startInfo.gameID, tries }, error);
      }
    }
    await this.pot?.dissolve("not_verified");
    this.isVoid = winners.isRefereed;
    return undefined;
  }

  /** The coins come first: who hears of a victory has its prize. */
  private async settle(outcome: Outcome, tookOver: readonly string[]): Promise<void> {
    const { pot, play } = this;
    const verdict = {
      winners: this.playersOf(winnersOf(outcome.winner)),
      tookOver: this.playersOf(tookOver),
    };
    await pot?.settle((stakes) => divideCoins(play.startInfo.config, stakes, verdict));
    play.settleWinner(outcome);
  }

  private playersOf(clientIDs: readonly string[]): string[] {
    return clientIDs.flatMap((id) => this.seats.withClientID(id)?.record.persistentId ?? []);
  }
}

/** By their client ids. */
export function winnersOf([kind, name, ...sharers]: Winner): string[] {
  if (kind === "player") return [name, ...sharers];
  return kind === "team" ? sharers : [];
}
