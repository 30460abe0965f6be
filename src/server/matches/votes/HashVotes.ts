/** The clients whose hash of a turn is wrong. */
export interface Minority {
  turn: number;
  correctHash: number;
  clientsWithCorrectHash: number;
  clients: { clientID: string; hash: number }[];
}

interface TurnVotes {
  turn: number;
  /** The client ids behind each hash. */
  clients: Map<number, Set<string>>;
  correctHash?: number;
}

/** Older turns are not compared: a client with a wrong state has wrong hashes in new turns, too. */
const comparedTurns = 3000;
/** Turns to keep for a replay that has to decide. It may start late, or never after a victory. */
const disputedTurns = 2 * comparedTurns;
/** A client with this many wrong hashes causes no more replays. */
const maxFaults = 3;
/** After this many replays that no client agreed with, replays of other matches run first. */
const maxUnconfirmedReplays = 2;

/**
 * Decides which hash of a turn is right: the hash of more than half of the connected players. In
 * matches for coins or a rank, only the hash of a replay counts.
 */
export class HashVotes {
  /** Only a replay can decide. */
  areDisputed = false;
  private readonly turns = new Map<number, TurnVotes>();
  private newestTurn = 0;
  /** Clients that have changed their hash of a turn since the last replay. */
  private readonly clientsWithChangedHash = new Set<string>();
  /** Replays that no client agreed with. All clients may lie, or the replay may be wrong. */
  private unconfirmedReplays = 0;
  private readonly faults = new Map<string, number>();

  constructor(private readonly isRefereed: boolean) {}

  /** Whether another replay is likely to settle a dispute. */
  get isReplayUseful(): boolean {
    return this.unconfirmedReplays < maxUnconfirmedReplays;
  }

  /** Returns the clients with a wrong hash, once the right one is known. */
  add(turn: number, clientID: string, hash: number, players: number): Minority | undefined {
    if (turn <= this.newestTurn - comparedTurns) return undefined;
    const votes = this.turns.get(turn) ?? this.addTurn(turn);
    const { clients } = votes;
    // A client that has rejoined runs the same turns again.
    const lastHash = remove(clients, clientID);
    if (lastHash !== undefined && lastHash !== hash) this.clientsWithChangedHash.add(clientID);
    clients.set(hash, (clients.get(hash) ?? new Set()).add(clientID));
    if (votes.correctHash === undefined) this.count(votes, hash, players);
    return this.findMinority(votes);
  }

  /** Compares all reported hashes with those of a replay. */
  settle(hashes: ReadonlyMap<number, number>): Minority[] {
    this.areDisputed = false;
    const turns = [...this.turns.values()];
    const minorities = turns.flatMap((votes) => {
      votes.correctHash ??= hashes.get(votes.turn);
      return this.findMinority(votes) ?? [];
    });
    const isStillDisputed = ({ correctHash, clients }: TurnVotes) =>
      correctHash !== undefined && this.isDisputed(clients);
    if (minorities.length === 0 && turns.some(isStillDisputed)) this.unconfirmedReplays++;
    // A client that has corrected a false hash in time has still caused the replay.
    for (const clientID of this.clientsWithChangedHash) this.blame(clientID);
    this.clientsWithChangedHash.clear();
    return minorities;
  }

  private count(votes: TurnVotes, hash: number, players: number): void {
    const { clients } = votes;
    if (this.isRefereed) {
      this.areDisputed ||= this.isDisputed(clients);
      return;
    }
    const voters = [...clients.values()].reduce((sum, { size }) => sum + size, 0);
    const votersForHash = clients.get(hash)?.size ?? 0;
    // One vote is not enough, even if its player is the only one who is connected at the moment.
    if (voters > 1 && votersForHash * 2 > players) votes.correctHash = hash;
    else if (voters >= players) this.areDisputed ||= this.isDisputed(clients);
  }

  private isDisputed(clients: TurnVotes["clients"]): boolean {
    if (clients.size === 1) return false;
    const isTrusted = (clientID: string) => (this.faults.get(clientID) ?? 0) < maxFaults;
    return [...clients.values()].filter((ids) => [...ids].some(isTrusted)).length > 1;
  }

  private findMinority({ turn, clients, correctHash }: TurnVotes): Minority | undefined {
    if (correctHash === undefined || clients.size === 1) return undefined;
    // If no client agrees with the replay, the replay itself may be wrong.
    const clientsWithCorrectHash = clients.get(correctHash)?.size;
    if (!clientsWithCorrectHash) return undefined;
    const minority = [...clients].flatMap(([hash, ids]) =>
      hash === correctHash ? [] : [...ids].map((clientID) => ({ clientID, hash })),
    );
    for (const { clientID } of minority) this.removeVotes(clientID);
    return { turn, correctHash, clientsWithCorrectHash, clients: minority };
  }

  /** The client has to rejoin with a new state, so its other hashes no longer count. */
  private removeVotes(clientID: string): void {
    this.blame(clientID);
    for (const { clients } of this.turns.values()) remove(clients, clientID);
  }

  private blame(clientID: string): void {
    this.clientsWithChangedHash.delete(clientID);
    this.faults.set(clientID, (this.faults.get(clientID) ?? 0) + 1);
  }

  private addTurn(turn: number): TurnVotes {
    const votes = { turn, clients: new Map() };
    this.turns.set(turn, votes);
    this.newestTurn = Math.max(this.newestTurn, turn);
    const keptTurns = this.areDisputed ? disputedTurns : comparedTurns;
    for (const old of this.turns.keys()) {
      if (old > this.newestTurn - keptTurns) break;
      this.turns.delete(old);
    }
    return votes;
  }
}

/** Removes the client, and returns the hash that it had sent. */
function remove(clients: TurnVotes["clients"], clientID: string): number | undefined {
  for (const [hash, ids] of clients) {
    if (!ids.delete(clientID)) continue;
    if (ids.size === 0) clients.delete(hash);
    return hash;
  }
  return undefined;
}
