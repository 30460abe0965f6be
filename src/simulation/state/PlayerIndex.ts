import type { Player } from "../model/Player";

/** All players of a match, also dead ones, in the order in which they joined. */
export class PlayerIndex<P extends Player> {
  private readonly joined: P[] = [];
  /** Index 0 is undefined, because small ids begin at 1. Land without an owner has the id 0. */
  private readonly bySmallID: (P | undefined)[] = [undefined];
  private readonly byID = new Map<string, P>();
  private readonly byClientID = new Map<string, P>();
  private livingPlayers: readonly P[] | null = null;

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
    this.livingPlayers ??= this.joined.filter((player) => player.isAlive());
    return this.livingPlayers;
  }

  /** Must be called when a player gains a first tile or loses the last one. */
  livingChanged(): void {
    this.livingPlayers = null;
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
