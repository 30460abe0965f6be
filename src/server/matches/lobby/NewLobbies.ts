import { networkOf } from "../../sharing/limitsOf";
import type { MatchState } from "../MatchState";

export type NewLobby = Pick<MatchState, "creatorId" | "archiveOwner" | "publicGameType" | "config">;

/** A host joins within seconds, or after some tries over a bad line. */
const maxWaitMs = 120_000;
/** Per account, or for all guests of a network. */
const maxLobbies = 10_000;

interface Entry {
  lobby: NewLobby;
  createdAt: number;
}

/**
 * Private lobbies that nobody has joined yet. They take so little memory that an attacker can hardly
 * fill the place of the neighbours on the same IP address before these have joined their own.
 */
export class NewLobbies {
  private readonly entries = new Map<string, Entry>();
  /** The ids of the lobbies of each account or network, the oldest first. */
  private readonly byOwner = new Map<string, Set<string>>();

  add(gameID: string, lobby: NewLobby): void {
    this.forgetOld();
    const owner = networkOf(lobby.archiveOwner ?? "");
    const own = this.byOwner.get(owner) ?? new Set();
    const [oldest] = own;
    if (own.size >= maxLobbies) this.remove(oldest);
    own.add(gameID);
    this.byOwner.set(owner, own);
    this.entries.set(gameID, { lobby, createdAt: Date.now() });
  }

  find(gameID: string): NewLobby | undefined {
    return this.entries.get(gameID)?.lobby;
  }

  remove(gameID: string): void {
    const owner = networkOf(this.find(gameID)?.archiveOwner ?? "");
    const own = this.byOwner.get(owner);
    this.entries.delete(gameID);
    own?.delete(gameID);
    if (own?.size === 0) this.byOwner.delete(owner);
  }

  private forgetOld(): void {
    for (const [gameID, { createdAt }] of this.entries) {
      if (Date.now() - createdAt < maxWaitMs) return;
      this.remove(gameID);
    }
  }
}
