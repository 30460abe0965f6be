import type { ClientAssumeNationMessage } from "../../protocol/connection/clientMessages";
import type { Difficulty } from "../../protocol/vocabulary";
import type { Pot } from "../coins/Pot";
import { Takeovers } from "../coins/Takeovers";
import type { Play } from "./Play";
import type { Connection } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";

/** The difficulty of each nation, on which its price depends, by nation id. */
type Nations = ReadonlyMap<string, Difficulty>;

/** Sells nations to dead players, who play on as their leaders. */
export class NationSales {
  private readonly takeovers: Takeovers;
  private readonly nations: Promise<Nations>;
  private resolveNations: (nations: Nations) => void = () => {};

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly pot: Pot | undefined,
  ) {
    this.nations = new Promise((resolve) => {
      this.resolveNations = resolve;
    });
    this.takeovers = new Takeovers(play.startInfo.config, pot);
  }

  /** Refunds players whose purchase is in no stored turn. */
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

  /** Begins the sales. Earlier purchases have waited for this call. */
  open(nations: Nations): void {
    this.resolveNations(nations);
  }

  async sell(
    { record, clientID }: Seat,
    connection: Connection,
    request: ClientAssumeNationMessage,
  ): Promise<void> {
    const answer = await this.takeovers.buy(record.persistentId, request, this.nations);
    if (answer === "bought") this.play.takeOver(clientID, request.nationId);
    else if (answer !== "repeated") {
      connection.send({ type: "error", error: `reincarnate.${answer}` });
    }
  }
}
