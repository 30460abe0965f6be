/** Clients that came to another state than the rest. */
export interface Minority {
  turn: number;
  correctHash: number;
  clientsWithCorrectHash: number;
  clients: { clientID: string; hash: number }[];
}

interface Turn {
  turn: number;
  /** Those who came to each hash. */
  clients: Map<number, Set<string>>;
  correctHash?: number;
}

/** Whoever goes astray stays so, and is compared once the page has caught up to here. */
const comparedTurns = 3000;
/** Whoever has been wrong so often has no match played again any more. */
const maxFaults = 3;
/** After so many replays with which no player agreed, the disputes of other matches go first. */
const maxVainReplays = 2;

/**
 * Finds out which state is the right one: that of more than half of the connected players, or,
 * where coins or a rank hang on it, only that of a replay.
 */
export class HashVotes {
  /** It takes a replay to know. */
  areDisputed = false;
  private readonly turns = new Map<number, Turn>();
  private newestTurn = 0;
  /** Clients that have told another hash of a turn than before, since the last replay. */
  private readonly wavering = new Set<string>();
  /** Replays with which no player agreed. All players may lie, or the replay may err. */
  private vainReplays = 0;
  private readonly faults = new Map<string, number>();

  constructor(private readonly isRefereed: boolean) {}

  /** Whether another replay can be expected to settle a dispute. */
  get areCredible(): boolean {
    return this.vainReplays < maxVainReplays;
  }

  /** Undefined as long as nobody else is known to be wrong. */
  add(turn: number, clientID: string, hash: number, players: number): Minority | undefined {
    if (turn <= this.newestTurn - comparedTurns) return undefined;
    const known = this.turns.get(turn) ?? this.begin(turn);
    const { clients } = known;
    // A client that has joined anew runs the same turns once more.
    const lastHash = remove(clients, clientID);
    if (lastHash !== undefined && lastHash !== hash) this.wavering.add(clientID);
    clients.set(hash, (clients.get(hash) ?? new Set()).add(clientID));
    if (known.correctHash === undefined) this.count(known, hash, players);
    return this.findMinority(known);
  }

  /** With what a replay has come to, turn by turn. */
  settle(hashes: ReadonlyMap<number, number>): Minority[] {
    this.areDisputed = false;
    const turns = [...this.turns.values()];
    const minorities = turns.flatMap((known) => {
      known.correctHash ??= hashes.get(known.turn);
      return this.findMinority(known) ?? [];
    });
    const isStillDisputed = ({ correctHash, clients }: Turn) =>
      correctHash !== undefined && this.isDisputed(clients);
    if (minorities.length === 0 && turns.some(isStillDisputed)) this.vainReplays++;
    // A lie that its player takes back in time has caused a replay, too.
    for (const clientID of this.wavering) this.blame(clientID);
    this.wavering.clear();
    return minorities;
  }

  private count(known: Turn, hash: number, players: number): void {
    const { clients } = known;
    if (this.isRefereed) {
      this.areDisputed ||= this.isDisputed(clients);
      return;
    }
    const speakers = [...clients.values()].reduce((sum, { size }) => sum + size, 0);
    const agreeing = clients.get(hash)?.size ?? 0;
    // Whoever is alone for a while could make the others' state a wrong one.
    if (speakers > 1 && agreeing * 2 > players) known.correctHash = hash;
    else if (speakers >= players) this.areDisputed ||= this.isDisputed(clients);
  }

  private isDisputed(clients: Turn["clients"]): boolean {
    if (clients.size === 1) return false;
    const isHeeded = (clientID: string) => (this.faults.get(clientID) ?? 0) < maxFaults;
    return [...clients.values()].filter((ids) => [...ids].some(isHeeded)).length > 1;
  }

  private findMinority({ turn, clients, correctHash }: Turn): Minority | undefined {
    if (correctHash === undefined || clients.size === 1) return undefined;
    // Where no player has come to the same state as a replay, it may be the replay that errs.
    const clientsWithCorrectHash = clients.get(correctHash)?.size;
    if (!clientsWithCorrectHash) return undefined;
    const others = [...clients].flatMap(([hash, ids]) =>
      hash === correctHash ? [] : [...ids].map((clientID) => ({ clientID, hash })),
    );
    for (const { clientID } of others) this.forget(clientID);
    return { turn, correctHash, clientsWithCorrectHash, clients: others };
  }

  /** The client has to join anew: what it said of later turns means nothing. */
  private forget(clientID: string): void {
    this.blame(clientID);
    for (const { clients } of this.turns.values()) remove(clients, clientID);
  }

  private blame(clientID: string): void {
    this.wavering.delete(clientID);
    this.faults.set(clientID, (this.faults.get(clientID) ?? 0) + 1);
  }

  private begin(turn: number): Turn {
    const begun = { turn, clients: new Map() };
    this.turns.set(turn, begun);
    this.newestTurn = Math.max(this.newestTurn, turn);
    // The replay has still to judge the old turns.
    if (this.areDisputed) return begun;
    for (const old of this.turns.keys()) {
      if (old > this.newestTurn - comparedTurns) break;
      this.turns.delete(old);
    }
    return begun;
  }
}

/** Gives the hash that the client had told. */
function remove(clients: Turn["clients"], clientID: string): number | undefined {
  for (const [hash, ids] of clients) {
    if (!ids.delete(clientID)) continue;
    if (ids.size === 0) clients.delete(hash);
    return hash;
  }
  return undefined;
}
