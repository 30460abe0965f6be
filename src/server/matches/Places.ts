import type { ClientAssumeNationMessage } from "../../protocol/connection/clientMessages";
import type { Difficulty } from "../../protocol/vocabulary";
import type { Pot, Stake } from "../coins/Pot";
import { Takeovers } from "../coins/Takeovers";
import type { ReplayResult } from "../replay/replayMatch";
import type { MatchReplays } from "./MatchReplays";
import type { Play } from "./Play";
import type { Connection } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";

/** After this many turns the spawn phase is over, and no further player can spawn. */
const spawnTurns = 305;

/** Refunds players who could not spawn, and sells nations to dead players. */
export class Places {
  private readonly takeovers: Takeovers;
  private areSettled: boolean;
  /** By nation id. Resolves after the spawn phase. */
  private readonly nations: Promise<ReadonlyMap<string, Difficulty>>;
  private resolveNations: (nations: ReadonlyMap<string, Difficulty>) => void = () => {};

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
    private readonly matchReplays: MatchReplays,
    private readonly onTeams: (teams: Record<string, string>) => void,
  ) {
    this.nations = new Promise((resolve) => {
      this.resolveNations = resolve;
    });
    this.takeovers = new Takeovers(play.startInfo.config, pot);
    // Only matches for coins or a rank need to know who has spawned.
    this.areSettled = !play.winners.isRefereed;
  }

  /** Refunds players whose purchase of a nation is in no stored turn. */
  async resume(): Promise<void> {
    const { pot, play, takeovers } = this;
    if (!pot) return;
    for await (const { clientID, nationId } of play.turns.intentsOfType("assume_nation")) {
      for (const id of this.seats.playersOf([clientID])) takeovers.recall(id, nationId);
    }
    await pot.giveBack(
      ({ purpose, playerId }) => purpose === "takeover" && !takeovers.isBuyer(playerId),
    );
  }

  /** Called for every turn. */
  update(): void {
    if (this.areSettled || this.play.turns.length < spawnTurns) return;
    void this.matchReplays.run("places", async () => {
      const result = await this.matchReplays.replayOrVoid("verdicts", { turns: spawnTurns });
      if (result) await this.settle(result);
    });
  }

  /**
   * Refunds players who could not spawn. If that fails, the next replay tries again, at the latest
   * the replay that decides who has won.
   */
  async settle({ unplaced, teams, nations }: ReplayResult): Promise<void> {
    if (this.areSettled) return;
    this.onTeams(teams);
    this.resolveNations(nations);
    const players = this.seats.playersOf(unplaced);
    if (players.length > 0) {
      const isUnusedFee = ({ playerId, purpose }: Stake) =>
        purpose === "entry fee" && players.includes(playerId);
      await this.pot?.giveBack(isUnusedFee, { spawnRefundsAt: Date.now() });
    }
    this.areSettled = true;
  }

  async sellNation(
    { record, clientID }: Seat,
    connection: Connection,
    request: ClientAssumeNationMessage,
  ): Promise<void> {
    const { play, takeovers } = this;
    const isOver = this.matchReplays.isVoid || play.winners.outcome;
    const answer = isOver
      ? "match_not_active"
      : await takeovers.buy(record.persistentId, request, this.nations);
    if (answer === "bought") play.takeOver(clientID, request.nationId);
    else if (answer !== "repeated") {
      connection.send({ type: "error", error: `reincarnate.${answer}` });
    }
  }
}
