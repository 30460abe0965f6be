import type { ClientHashMessage } from "../../protocol/connection/clientMessages";
import type { Log } from "../Log";
import type { MatchReplays } from "./MatchReplays";
import type { Play } from "./Play";
import type { Seat } from "./seats/Seat";
import type { Seats } from "./seats/Seats";
import { HashVotes, type Minority } from "./votes/HashVotes";

/** Clients send the hash of every tenth turn, also while they catch up. */
const turnsPerHash = 10;
/** The pause between two replays, so that false hashes cannot keep the server busy. */
const pauseMs = 60_000;

/** Finds clients whose simulation has another state than the rest, and makes them rejoin. */
export class Desyncs {
  private readonly votes: HashVotes;
  private isWon = false;

  constructor(
    private readonly play: Play,
    private readonly seats: Seats,
    private readonly matchReplays: MatchReplays,
    private readonly log: Log,
  ) {
    this.votes = new HashVotes(play.winners.isRefereed);
  }

  receive({ clientID }: Seat, { turnNumber, hash }: ClientHashMessage): void {
    // Only a client with a wrong state can be one turn ahead. Its hash must count, to find it.
    if (turnNumber % turnsPerHash !== 0 || turnNumber > this.play.turns.length) return;
    const players = this.seats.countConnected();
    const minority = this.votes.add(turnNumber, clientID, hash, players);
    if (minority) this.sendDesyncs(minority);
  }

  /** Called for every turn. */
  update(): void {
    // A replay ends with the victory, so it has no hashes of later turns.
    if (!this.votes.areDisputed || this.isWon) return;
    const isUrgent = this.play.winners.isRefereed && this.votes.isReplayUseful;
    const queue = isUrgent ? "hashes" : "lowPriority";
    const compare = async () => {
      const { hashes, outcome } = await this.matchReplays.replay(queue);
      this.isWon = outcome !== undefined;
      for (const minority of this.votes.settle(hashes)) this.sendDesyncs(minority);
    };
    void this.matchReplays.run("hashes", compare, pauseMs);
  }

  private sendDesyncs({ clients, ...comparison }: Minority): void {
    const { gameID } = this.play.startInfo;
    const totalActiveClients = this.seats.countConnected();
    for (const { clientID, hash: yourHash } of clients) {
      this.log.info("desync", { game: gameID, client: clientID, turn: comparison.turn });
      for (const connection of this.seats.withClientID(clientID)?.connections ?? []) {
        connection.sendDesync({
          type: "desync",
          ...comparison,
          totalActiveClients,
          yourHash,
          recoverable: true,
        });
      }
    }
  }
}
