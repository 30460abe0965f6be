/*
 * Brings two waiting players into one match, using the rows in the database as the shared truth
 * and the sockets only to report changes. A repeated check pairs queued searches, reads the rows
 * of its own sockets again and compares each status with the one last known for that socket. Each
 * step, from queued through offered, accepted and creating to created, is a conditional update, so
 * a process that comes too late changes nothing. A socket leaves the map as soon as its search
 * ends here.
 */
import type {
  MatchmakingErrorCode,
  MatchmakingServerMessage,
} from "../../protocol/services/matchmaking";
import { openMatchOfTwo } from "../duels/matchOfTwo";
import type { Log } from "../Log";
import type { Matches } from "../matches/Matches";
import { RepeatedTask } from "../RepeatedTask";
import { activeSlot } from "../site/Environment";
import { pairSearches } from "./pairSearches";
import type { Search, Searches, SearchStatus } from "./Searches";

const checkEveryMs = 500;
/**
 * Must stay well below the 15 seconds after which an unmarked search gets no more offers.
 */
const markSeenEveryMs = 5000;
/**
 * Counts from the end of the offer. With offers of 10 seconds, a search fails about 30 seconds
 * after its offer was made.
 */
const maxCreationMs = 20_000;

/** The socket of a player who searches for a ranked match. */
export interface SearchSocket {
  /**
   * The row as last seen by this process. The check replaces it, and tells the player only what
   * differs from it.
   */
  search: Search;
  send(message: MatchmakingServerMessage): void;
  /** The code tells the player why the search has led to no match. */
  close(code?: MatchmakingErrorCode): void;
}

/**
 * Pairs players of similar ratings. Their match opens once both have accepted the offer. Each
 * process does so for its own sockets.
 */
export class Matchmaker {
  /**
   * By the id of the search, so a player who begins a new search gets a second entry until the
   * check ends the old one.
   */
  private readonly sockets = new Map<string, SearchSocket>();
  private readonly task: RepeatedTask;
  private markedSeenAt = 0;

  constructor(
    private readonly searches: Searches,
    private readonly matches: Matches,
    log: Log,
  ) {
    this.task = new RepeatedTask(
      checkEveryMs,
      () => this.check(),
      (error) => log.error("matchmaking failed", {}, error),
    );
  }

  start(): void {
    this.task.wake();
  }

  stop(): Promise<void> {
    return this.task.stop();
  }

  add(socket: SearchSocket): void {
    const { id } = socket.search;
    // A player may return for a match that still waits.
    this.sockets.get(id)?.close("replaced");
    this.sockets.set(id, socket);
    socket.send({ type: "queue-joined", assignmentId: id });
    // The check reports a match only when the status changes to created, so a search that already
    // has it must be answered here.
    if (socket.search.status === "created") this.assign(socket, socket.search);
    this.task.wake();
  }

  /** Call this when the socket is closed. A player who returns begins a new search. */
  async remove(socket: SearchSocket): Promise<void> {
    const { id } = socket.search;
    // A socket that was replaced or ended is no longer in the map, and its closing must not cancel
    // the search.
    if (this.sockets.get(id) !== socket) return;
    this.sockets.delete(id);
    await this.searches.cancel(id);
  }

  async accept({ search }: SearchSocket): Promise<void> {
    // Changes nothing if the offer has expired or was withdrawn in the meantime.
    await this.searches.move(search.id, ["offered"], { status: "accepted" });
    this.task.wake();
  }

  private async check(): Promise<void> {
    if (this.sockets.size === 0) return;
    const now = Date.now();
    if (now - this.markedSeenAt >= markSeenEveryMs) {
      this.markedSeenAt = now;
      await this.searches.markSeen([...this.sockets.keys()]);
    }
    // These are the searches of all processes. If another process has offered one of them first,
    // the offer changes neither row.
    for (const pair of pairSearches(await this.searches.waiting(), now)) {
      await this.searches.offer(pair);
    }
    const ids = [...this.sockets.keys()];
    const own = await this.searches.find(ids);
    // Searches without a partner add nothing to the list.
    const partnerIds = own.flatMap(({ partnerId }) => partnerId ?? []);
    const partners = partnerIds.length > 0 ? await this.searches.find(partnerIds) : [];
    const searches = new Map([...own, ...partners].map((search) => [search.id, search]));
    for (const id of ids) {
      // The socket may have gone while the database was read.
      const socket = this.sockets.get(id);
      const search = searches.get(id);
      if (socket && search) await this.follow(socket, search, searches.get(search.partnerId ?? ""));
      // Another search of the player has replaced this one.
      else if (socket) this.end(socket, "replaced");
    }
  }

  private async follow(
    socket: SearchSocket,
    search: Search,
    partner: Search | undefined,
  ): Promise<void> {
    const { id, status, offerExpiresAt } = search;
    // Read this before the next line overwrites it, or no change would ever be noticed.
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
    // This comes before any look at the time, so two acceptances count even if the check runs
    // after the offer's end.
    if (status === "accepted" && partner?.status === "accepted") {
      if (await this.searches.claim(id, partner.id)) await this.open(socket.search, partner);
    } else if (status === "offered" && isOver) {
      // Fails if the player has accepted since the row was read. The next check then sees the new
      // status.
      if (await this.searches.move(id, ["offered"], { status: "expired" })) {
        this.end(socket, "offer_expired");
      }
    } else if (isOver || !partner || !offerStatuses.includes(partner.status)) {
      // The partner has not accepted. The search goes on and keeps its waiting time.
      const queued = { status: "queued", partnerId: null, offerExpiresAt: null } as const;
      // The partner's row is read later than this one, so the pair may already be claimed. The
      // status condition then keeps the search from going back to the queue.
      if (await this.searches.move(id, [status], queued)) {
        // Without this, an offer made at the start of the next check would look like the old one,
        // and the player would not hear of it.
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
      // Both players learn of the failure at a following check, instead of waiting until the
      // search counts as stuck.
      await this.searches.settle(ids, { status: "failed" });
      throw error;
    } finally {
      this.task.wake();
    }
  }

  private assign(socket: SearchSocket, { id, gameId }: Search): void {
    if (!gameId) return;
    const deploymentSlot = activeSlot;
    socket.send({ type: "match-assignment", gameId, assignmentId: id, deploymentSlot });
    this.end(socket);
  }

  private end(socket: SearchSocket, code?: MatchmakingErrorCode): void {
    // Delete first, so that the removal that follows the closing finds no entry and cancels
    // nothing.
    this.sockets.delete(socket.search.id);
    socket.close(code);
  }
}

/** The process that should have opened the match has stopped. */
const isStuck = ({ status, offerExpiresAt }: Search) =>
  status === "creating" && Date.now() > (offerExpiresAt ?? 0) + maxCreationMs;

/** Partners with another status have declined the offer or left. */
const offerStatuses: readonly SearchStatus[] = ["offered", "accepted", "creating", "created"];
