import { generateID } from "../../../protocol/generateID";
import type { Connection } from "./Connection";
import { Seat, type SeatRecord } from "./Seat";

/** A player whose token has been checked. */
export type Entrant = Pick<SeatRecord, "persistentId" | "username" | "cosmetics" | "owner">;

/** Older seats are removed, since guests can join and leave an open lobby again and again. */
const maxAbsentSeats = 200;

/** The seats of all players of a match, also of absent and kicked ones. */
export class Seats {
  private readonly byPlayer = new Map<string, Seat>();
  /** Cached until a connection changes, since every turn and hash needs it. */
  private connected?: { connections: readonly Connection[]; players: number };

  constructor(
    records: readonly SeatRecord[],
    private readonly absenceMs: number,
  ) {
    for (const record of records) this.addSeat(record);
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

  /** Returns persistent ids. */
  playersOf(clientIDs: readonly string[]): string[] {
    return clientIDs.flatMap((id) => this.withClientID(id)?.record.persistentId ?? []);
  }

  add(entrant: Entrant, isCreator: boolean): Seat {
    this.removeOldest();
    let clientID = generateID();
    while (this.withClientID(clientID)) clientID = generateID();
    return this.addSeat({ ...entrant, clientID, isCreator, isKicked: false });
  }

  /** Removes all other seats, except those of kicked players, who must not join again. */
  keep(seats: readonly Seat[]): void {
    for (const [persistentId, seat] of this.byPlayer) {
      if (seats.includes(seat) || seat.record.isKicked) continue;
      this.byPlayer.delete(persistentId);
      // The player may have reconnected just now.
      for (const connection of seat.connections) connection.close(1002, "player_not_in_game");
    }
    this.connected = undefined;
  }

  /** Players who are connected, or were until a moment ago. */
  present(): Seat[] {
    return [...this].filter((seat) => !seat.record.isKicked && !seat.isAbsent(this.absenceMs));
  }

  /** Counts players, not connections. */
  countConnected(): number {
    return this.connectedPlayers().players;
  }

  connections(): readonly Connection[] {
    return this.connectedPlayers().connections;
  }

  sendAll(frame: Buffer): void {
    for (const connection of this.connections()) connection.sendFrame(frame);
  }

  private removeOldest(): void {
    const absent = [...this].filter((seat) => seat.isEmptyFor(this.absenceMs));
    for (const { record } of absent.slice(0, -maxAbsentSeats))
      this.byPlayer.delete(record.persistentId);
  }

  private addSeat(record: SeatRecord): Seat {
    const seat = new Seat(record, () => {
      this.connected = undefined;
    });
    this.byPlayer.set(record.persistentId, seat);
    return seat;
  }

  private connectedPlayers() {
    if (!this.connected) {
      const seats = [...this].filter((seat) => seat.isConnected);
      const connections = seats.flatMap((seat) => [...seat.connections]);
      this.connected = { connections, players: seats.length };
    }
    return this.connected;
  }
}
