import { generateID } from "../../../protocol/generateID";
import type { Connection } from "./Connection";
import { Seat, type SeatRecord } from "./Seat";

/** A player whom a token has proven. */
export type Entrant = Pick<SeatRecord, "persistentId" | "username" | "cosmetics">;

/** As long as a lobby is open, anybody can come and go, or be sent away, under ever new names. */
const maxGone = 200;

/** Everybody who takes part in a match, also those who are away. */
export class Seats {
  private readonly byPlayer = new Map<string, Seat>();
  /** Needed for every turn and every hash, so it is made once for each change. */
  private open?: { connections: readonly Connection[]; players: number };

  constructor(
    records: readonly SeatRecord[],
    private readonly absenceMs: number,
  ) {
    for (const record of records) this.place(record);
  }

  [Symbol.iterator](): Iterator<Seat> {
    return this.byPlayer.values();
  }

  of(persistentId: string): Seat | undefined {
    return this.byPlayer.get(persistentId);
  }

  withClientID(clientID: string): Seat | undefined {
    return [...this].find((seat) => seat.clientID === clientID);
  }

  /** By their persistent ids. */
  playersOf(clientIDs: readonly string[]): string[] {
    return clientIDs.flatMap((id) => this.withClientID(id)?.record.persistentId ?? []);
  }

  add(entrant: Entrant, isCreator: boolean): Seat {
    this.forgetOldest();
    let clientID = generateID();
    while (this.withClientID(clientID)) clientID = generateID();
    return this.place({ ...entrant, clientID, isCreator, isKicked: false });
  }

  /** Leaves the match to these. Who was sent away stays known. */
  keep(players: readonly Seat[]): void {
    for (const [persistentId, seat] of this.byPlayer) {
      if (players.includes(seat) || seat.record.isKicked) continue;
      this.byPlayer.delete(persistentId);
      // Some come back in the very moment of the start.
      for (const connection of seat.connections) connection.close(1002, "player_not_in_game");
    }
    this.open = undefined;
  }

  /** Those who are here, or will probably be back in a moment. */
  present(): Seat[] {
    return [...this].filter((seat) => !seat.record.isKicked && !seat.isAbsent(this.absenceMs));
  }

  /** How many players have a line open. */
  countConnected(): number {
    return this.openConnections().players;
  }

  connections(): readonly Connection[] {
    return this.openConnections().connections;
  }

  sendAll(frame: Buffer): void {
    for (const connection of this.connections()) connection.sendFrame(frame);
  }

  private forgetOldest(): void {
    const gone = [...this].filter((seat) => seat.isEmptyFor(this.absenceMs));
    for (const { record } of gone.slice(0, -maxGone)) this.byPlayer.delete(record.persistentId);
  }

  private place(record: SeatRecord): Seat {
    const seat = new Seat(record, () => {
      this.open = undefined;
    });
    this.byPlayer.set(record.persistentId, seat);
    return seat;
  }

  private openConnections() {
    if (!this.open) {
      const seats = [...this].filter((seat) => seat.isConnected);
      const connections = seats.flatMap((seat) => [...seat.connections]);
      this.open = { connections, players: seats.length };
    }
    return this.open;
  }
}
