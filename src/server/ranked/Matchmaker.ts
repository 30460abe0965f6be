import type {
  MatchmakingErrorCode,
  MatchmakingServerMessage,
} from "../../protocol/services/matchmaking";
import { openMatchOfTwo } from "../duels/matchOfTwo";
import type { Log } from "../Log";
import type { Matches } from "../matches/Matches";
import { Rounds } from "../Rounds";
import { activeSlot } from "../site/Environment";
import { pairSearches } from "./pairSearches";
import type { Search, Searches, SearchStatus } from "./Searches";

const lookMs = 500;
const noteSeenMs = 5000;
const creationMs = 20_000;

/** The socket of a player who searches. */
export interface SearchSocket {
  search: Search;
  send(message: MatchmakingServerMessage): void;
  /** Says why, when the search has led to nothing. */
  close(code?: MatchmakingErrorCode): void;
}

/**
 * Brings equals together: both are offered the match, and it opens once both have accepted.
 * Every process does so for the sockets that it holds.
 */
export class Matchmaker {
  private readonly sockets = new Map<string, SearchSocket>();
  private readonly rounds: Rounds;
  private notedSeenAt = 0;

  constructor(
    private readonly searches: Searches,
    private readonly matches: Matches,
    log: Log,
  ) {
    this.rounds = new Rounds(
      lookMs,
      () => this.look(),
      (error) => log.error("matchmaking is stuck", {}, error),
    );
  }

  start(): void {
    this.rounds.wake();
  }

  stop(): Promise<void> {
    return this.rounds.stop();
  }

  add(socket: SearchSocket): void {
    const { id } = socket.search;
    // The player comes back for a match that is waiting.
    this.sockets.get(id)?.close("replaced");
    this.sockets.set(id, socket);
    socket.send({ type: "queue-joined", assignmentId: id });
    if (socket.search.status === "created") this.assign(socket, socket.search);
    this.rounds.wake();
  }

  /** The socket is gone. Whoever comes back begins anew. */
  async remove(socket: SearchSocket): Promise<void> {
    const { id } = socket.search;
    if (this.sockets.get(id) !== socket) return;
    this.sockets.delete(id);
    await this.searches.cancel(id);
  }

  async accept({ search }: SearchSocket): Promise<void> {
    await this.searches.move(search.id, ["offered"], { status: "accepted" });
    this.rounds.wake();
  }

  private async look(): Promise<void> {
    if (this.sockets.size === 0) return;
    const now = Date.now();
    if (now - this.notedSeenAt >= noteSeenMs) {
      this.notedSeenAt = now;
      await this.searches.noteSeen([...this.sockets.keys()]);
    }
    for (const pair of pairSearches(await this.searches.waiting(), now)) {
      await this.searches.offer(pair);
    }
    const ids = [...this.sockets.keys()];
    const own = await this.searches.find(ids);
    const partnerIds = own.flatMap(({ partnerId }) => partnerId ?? []);
    const partners = partnerIds.length > 0 ? await this.searches.find(partnerIds) : [];
    const searches = new Map([...own, ...partners].map((search) => [search.id, search]));
    for (const id of ids) {
      const socket = this.sockets.get(id);
      const search = searches.get(id);
      if (socket && search) await this.follow(socket, search, searches.get(search.partnerId ?? ""));
      // The player has begun another one.
      else if (socket) this.end(socket, "replaced");
    }
  }

  private async follow(
    socket: SearchSocket,
    search: Search,
    partner: Search | undefined,
  ): Promise<void> {
    const { id, status, offerExpiresAt } = search;
    const before = socket.search.status;
    socket.search = search;
    if (status === "cancelled") this.end(socket, "replaced");
    else if (status === "failed" || isStuck(search)) this.end(socket, "assignment_failed");
    else if (status === "created" && before !== "created") this.assign(socket, search);
    else if (status === "offered" && before !== "offered") {
      const expiry = new Date(offerExpiresAt ?? 0).toISOString();
      socket.send({ type: "match-offer", assignmentId: id, offerExpiresAt: expiry });
    } else if (status === "offered" || status === "accepted") {
      await this.followOffer(socket, search, partner);
    }
  }

  private async followOffer(
    socket: SearchSocket,
    { id, status, offerExpiresAt }: Search,
    partner: Search | undefined,
  ): Promise<void> {
    const isOver = Date.now() > (offerExpiresAt ?? 0);
    if (status === "accepted" && partner?.status === "accepted") {
      if (await this.searches.claim(id, partner.id)) await this.open(socket.search, partner);
    } else if (status === "offered" && isOver) {
      if (await this.searches.move(id, ["offered"], { status: "expired" })) {
        this.end(socket, "offer_expired");
      }
    } else if (isOver || !partner || !engaged.includes(partner.status)) {
      // The other one has not wanted it: the search goes on, from where it was.
      const queued = { status: "queued", partnerId: null, offerExpiresAt: null } as const;
      if (await this.searches.move(id, [status], queued)) {
        socket.search = { ...socket.search, ...queued };
        socket.send({ type: "queue-joined", assignmentId: id });
      }
    }
  }

  private async open(search: Search, partner: Search): Promise<void> {
    const ids = [search.id, partner.id];
    try {
      const players = [search.playerId, partner.playerId];
      const { gameID } = await openMatchOfTwo(this.matches, players, {});
      await this.searches.settle(ids, { status: "created", gameId: gameID });
    } catch (error) {
      await this.searches.settle(ids, { status: "failed" });
      throw error;
    } finally {
      this.rounds.wake();
    }
  }

  private assign(socket: SearchSocket, { id, gameId }: Search): void {
    if (!gameId) return;
    const deploymentSlot = activeSlot;
    socket.send({ type: "match-assignment", gameId, assignmentId: id, deploymentSlot });
    this.end(socket);
  }

  private end(socket: SearchSocket, code?: MatchmakingErrorCode): void {
    this.sockets.delete(socket.search.id);
    socket.close(code);
  }
}

/** The process that was to open the match has died over it. */
const isStuck = ({ status, offerExpiresAt }: Search) =>
  status === "creating" && Date.now() > (offerExpiresAt ?? 0) + creationMs;

/** The offer stands on both sides. */
const engaged: readonly SearchStatus[] = ["offered", "accepted", "creating", "created"];
