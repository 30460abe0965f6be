import type { ClientAssumeNationMessage } from "../../protocol/connection/clientMessages";
import type { Difficulty } from "../../protocol/vocabulary";
import type { Pot, Stake } from "../coins/Pot";
import { Takeovers } from "../coins/Takeovers";
import type { Finding } from "../replay/playAgain";
import type { Inquiry } from "./Inquiry";
import type { Play } from "./Play";
import type { Connection } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";

/** By then, everybody has a place on the map who will ever have one. */
const placedTurns = 305;

/** Who has a place on the map: from the beginning, or later in place of a nation. */
export class Places {
  private readonly takeovers: Takeovers;
  private areSettled: boolean;
  /** Known once everybody has a place. */
  private readonly nations: Promise<ReadonlyMap<string, Difficulty>>;
  private resolveNations: (nations: ReadonlyMap<string, Difficulty>) => void = () => {};

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
    private readonly inquiry: Inquiry,
    private readonly onTeams: (teams: Record<string, string>) => void,
  ) {
    this.nations = new Promise((resolve) => {
      this.resolveNations = resolve;
    });
    this.takeovers = new Takeovers(play.startInfo.config, pot);
    // Nobody asks where nothing hangs on them.
    this.areSettled = !play.winners.isRefereed;
  }

  /** A nation that was paid for, but stands in no turn, was never taken over. */
  async resume(): Promise<void> {
    const { pot, play, takeovers } = this;
    if (!pot) return;
    for await (const { clientID, nationId } of play.turns.ordersOf("assume_nation")) {
      for (const id of this.seats.playersOf([clientID])) takeovers.recall(id, nationId);
    }
    await pot.giveBack(
      ({ purpose, playerId }) => purpose === "takeover" && !takeovers.isBuyer(playerId),
    );
  }

  /** Called for every turn. */
  beat(): void {
    if (this.areSettled || this.play.turns.length < placedTurns) return;
    void this.inquiry.ask("places", async () => {
      const finding = await this.inquiry.replayOrVoid("verdicts", { turns: placedTurns });
      if (finding) await this.settle(finding);
    });
  }

  /**
   * Whoever has found none gets the fee back. If that fails, the next replay brings it about, at
   * the latest the one that tells who has won.
   */
  async settle({ unplaced, teams, nations }: Finding): Promise<void> {
    if (this.areSettled) return;
    this.onTeams(teams);
    this.resolveNations(nations);
    const players = this.seats.playersOf(unplaced);
    if (players.length > 0) {
      const isMeant = ({ playerId, purpose }: Stake) =>
        purpose === "entry fee" && players.includes(playerId);
      await this.pot?.giveBack(isMeant, { spawnRefundsAt: Date.now() });
    }
    this.areSettled = true;
  }

  async sellNation(
    { record, clientID }: Seat,
    connection: Connection,
    request: ClientAssumeNationMessage,
  ): Promise<void> {
    const { play, takeovers } = this;
    const isOver = this.inquiry.isVoid || play.winners.outcome;
    const answer = isOver
      ? "match_not_active"
      : await takeovers.buy(record.persistentId, request, this.nations);
    if (answer === "bought") play.takeOver(clientID, request.nationId);
    else if (answer !== "repeated") {
      connection.send({ type: "error", error: `reincarnate.${answer}` });
    }
  }
}
