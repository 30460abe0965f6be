/** Clients that came to another state than the rest. */
export interface Minority {
  turn: number;
  correctHash: number;
  clientsWithCorrectHash: number;
  clients: { clientID: string; hash: number }[];
}

/** Finds out which state is the right one: that of more than half of the connected players. */
export class HashVotes {
  /** A turn on which all have spoken, and no hash has more than half of them. */
  tiedTurn?: number;
  private readonly agreed = new Map<number, { hash: number; clients: number }>();
  private readonly open = new Map<number, Map<string, number>>();

  /** Undefined as long as nobody is known to be wrong. */
  add(turn: number, clientID: string, hash: number, players: number): Minority | undefined {
    const known = this.agreed.get(turn);
    if (known) {
      if (known.hash === hash) {
        known.clients++;
        return undefined;
      }
      return minority(turn, known, [{ clientID, hash }]);
    }
    const votes = this.open.get(turn) ?? new Map<string, number>();
    this.open.set(turn, votes);
    // Whoever has joined anew runs the same turns once more.
    votes.set(clientID, hash);

    const clients = [...votes.values()].filter((other) => other === hash).length;
    // Whoever is alone for a while could make the others' state a wrong one.
    if (votes.size === 1) return undefined;
    if (clients * 2 > players) return this.decide(turn, hash);
    if (votes.size >= players) this.tiedTurn = turn;
    return undefined;
  }

  /** For a client that has to join anew: what it said of later turns means nothing. */
  forget(clientID: string): void {
    for (const votes of this.open.values()) votes.delete(clientID);
  }

  /** Undefined when nobody has said anything else. */
  decide(turn: number, hash: number): Minority | undefined {
    const votes = this.open.get(turn) ?? new Map<string, number>();
    const clients = [...votes.values()].filter((other) => other === hash).length;
    this.open.delete(turn);
    if (this.tiedTurn === turn) this.tiedTurn = undefined;
    this.agreed.set(turn, { hash, clients });
    const others = [...votes].filter(([, other]) => other !== hash);
    if (others.length === 0) return undefined;
    return minority(
      turn,
      { hash, clients },
      others.map(([clientID, hash]) => ({ clientID, hash })),
    );
  }
}

function minority(
  turn: number,
  { hash, clients }: { hash: number; clients: number },
  others: Minority["clients"],
): Minority {
  return { turn, correctHash: hash, clientsWithCorrectHash: clients, clients: others };
}
