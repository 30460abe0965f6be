import { networkOf } from "../../sharing/limitsOf";
import type { MatchState } from "../MatchState";

export type NewLobby = Pick<MatchState, "creatorId" | "archiveOwner" | "publicGameType" | "config">;

/** How long a lobby waits for its host, who may need several tries over a bad connection. */
const maxWaitMs = 120_000;
/** Per account, or for all guests of a network. Each lobby takes 300 bytes. */
const maxLobbies = 100_000;

interface Entry {
  lobby: NewLobby;
  createdAt: number;
}

/**
 * Private lobbies that nobody has joined yet. When an owner has too many, the oldest is removed.
 * The limit is so high that even an attacker can hardly reach it before the other guests of the
 * same IP address have joined their lobbies.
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
