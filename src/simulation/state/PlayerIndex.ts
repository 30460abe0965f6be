import type { Player } from "../model/Player";

/** The players of a match in the order in which they joined, the dead included. */
export class PlayerIndex<P extends Player> {
  private readonly joined: P[] = [];
  /** Small ids begin at 1. Most questions are about land that nobody owns, whose id is 0. */
  private readonly bySmallID: (P | undefined)[] = [undefined];
  private readonly byID = new Map<string, P>();
  private readonly byClientID = new Map<string, P>();
  private alive: readonly P[] | null = null;

  nextSmallID(): number {
    return this.joined.length + 1;
  }

  add(player: P): void {
    this.joined.push(player);
    this.bySmallID.push(player);
    this.byID.set(player.id(), player);
    const clientID = player.clientID();
    if (clientID !== null && !this.byClientID.has(clientID)) this.byClientID.set(clientID, player);
  }

  all(): readonly P[] {
    return this.joined;
  }

  living(): readonly P[] {
    this.alive ??= this.joined.filter((player) => player.isAlive());
    return this.alive;
  }

  /** To be called when somebody gained the first tile or lost the last one. */
  livingChanged(): void {
    this.alive = null;
  }

  withID(id: string): P | undefined {
    return this.byID.get(id);
  }

  withClientID(clientID: string): P | undefined {
    return this.byClientID.get(clientID);
  }

  withSmallID(smallID: number): P | undefined {
    return this.bySmallID[smallID];
  }
}
