import { generateID } from "../../../protocol/generateID";
import type { Connection } from "./Connection";
import { Seat, type SeatRecord } from "./Seat";

/** A player whom a token has proven. */
export type Entrant = Pick<SeatRecord, "persistentId" | "username" | "cosmetics">;

/** Everybody who takes part in a match, also those who are away. */
export class Seats {
  private readonly byPlayer = new Map<string, Seat>();

  constructor(
    records: readonly SeatRecord[],
    private readonly absenceMs: number,
  ) {
    for (const record of records) this.byPlayer.set(record.persistentId, new Seat(record));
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

  add(entrant: Entrant, isCreator: boolean): Seat {
    let clientID = generateID();
    while (this.withClientID(clientID)) clientID = generateID();
    const seat = new Seat({ ...entrant, clientID, isCreator, isKicked: false });
    this.byPlayer.set(entrant.persistentId, seat);
    return seat;
  }

  /** Leaves the match to these. Who was sent away stays known. */
  keep(players: readonly Seat[]): void {
    for (const [persistentId, seat] of this.byPlayer) {
      if (players.includes(seat) || seat.record.isKicked) continue;
      this.byPlayer.delete(persistentId);
      // Some come back in the very moment of the start.
      for (const connection of seat.connections) connection.close(1002, "player_not_in_game");
    }
  }

  /** Those who are here, or will probably be back in a moment. */
  present(): Seat[] {
    return [...this].filter((seat) => !seat.record.isKicked && !seat.isAbsent(this.absenceMs));
  }

  /** How many have a line open. Asked for every hash, so it makes no list. */
  countConnected(): number {
    let count = 0;
    for (const seat of this) if (seat.isConnected) count++;
    return count;
  }

  records(): SeatRecord[] {
    return [...this].map(({ record }) => record);
  }

  connections(): Connection[] {
    return [...this].flatMap((seat) => [...seat.connections]);
  }

  tellAll(frame: Buffer): void {
    for (const seat of this) for (const connection of seat.connections) connection.send(frame);
  }
}
