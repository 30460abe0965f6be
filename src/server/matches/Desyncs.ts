import type { ClientHashMessage } from "../../protocol/connection/clientMessages";
import type { Log } from "../Log";
import type { Inquiry } from "./Inquiry";
import type { Play } from "./Play";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";
import { HashVotes, type Minority } from "./votes/HashVotes";

/** Clients tell the hash of every tenth turn, also when they run a long match in a moment. */
const hashedTurns = 10;
/** Whoever says nonsense does not keep the server busy. */
const pauseMs = 60_000;

/** Whose game has come to another state than the others', and has to begin anew. */
export class Desyncs {
  private readonly votes: HashVotes;
  private isWon = false;

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly inquiry: Inquiry,
    private readonly log: Log,
  ) {
    this.votes = new HashVotes(play.winners.isRefereed);
  }

  receive({ clientID }: Seat, { turnNumber, hash }: ClientHashMessage): void {
    // Whoever is a turn ahead has gone astray, too.
    if (turnNumber % hashedTurns !== 0 || turnNumber > this.play.turns.length) return;
    const players = this.seats.countConnected();
    const minority = this.votes.add(turnNumber, clientID, hash, players);
    if (minority) this.correct(minority);
  }

  /** Called for every turn. */
  beat(): void {
    // Replays end with the victory, and judge no later turn.
    if (!this.votes.areDisputed || this.isWon) return;
    const isUrgent = this.play.winners.isRefereed && this.votes.areCredible;
    const queue = isUrgent ? "hashes" : "spare";
    const settle = async () => {
      const { hashes, outcome } = await this.inquiry.replay(queue);
      this.isWon = outcome !== undefined;
      for (const minority of this.votes.settle(hashes)) this.correct(minority);
    };
    void this.inquiry.ask("hashes", settle, pauseMs);
  }

  private correct({ clients, ...facts }: Minority): void {
    const { gameID } = this.play.startInfo;
    const totalActiveClients = this.seats.countConnected();
    for (const { clientID, hash: yourHash } of clients) {
      this.log.info("desync", { game: gameID, client: clientID, turn: facts.turn });
      for (const connection of this.seats.withClientID(clientID)?.connections ?? []) {
        connection.sendDesync({
          type: "desync",
          ...facts,
          totalActiveClients,
          yourHash,
          recoverable: true,
        });
      }
    }
  }
}
