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
export interface SearchLine {
  search: Search;
  tell(message: MatchmakingServerMessage): void;
  /** Says why, when the search has led to nothing. */
  close(code?: MatchmakingErrorCode): void;
}

/**
 * Brings equals together: both are offered the match, and it opens once both have accepted.
 * Every process does so for the lines that it holds.
 */
export class Matchmaker {
  private readonly lines = new Map<string, SearchLine>();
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

  add(line: SearchLine): void {
    const { id } = line.search;
    // The player comes back for a match that is waiting.
    this.lines.get(id)?.close("replaced");
    this.lines.set(id, line);
    line.tell({ type: "queue-joined", assignmentId: id });
    if (line.search.status === "created") this.assign(line, line.search);
    this.rounds.wake();
  }

  /** The line is gone. Whoever comes back begins anew. */
  async remove(line: SearchLine): Promise<void> {
    const { id } = line.search;
    if (this.lines.get(id) !== line) return;
    this.lines.delete(id);
    await this.searches.cancel(id);
  }

  async accept({ search }: SearchLine): Promise<void> {
    await this.searches.move(search.id, ["offered"], { status: "accepted" });
    this.rounds.wake();
  }

  private async look(): Promise<void> {
    if (this.lines.size === 0) return;
    const now = Date.now();
    if (now - this.notedSeenAt >= noteSeenMs) {
      this.notedSeenAt = now;
      await this.searches.noteSeen([...this.lines.keys()]);
    }
    for (const pair of pairSearches(await this.searches.waiting(), now)) {
      await this.searches.offer(pair);
    }
    const ids = [...this.lines.keys()];
    const own = await this.searches.find(ids);
    const partnerIds = own.flatMap(({ partnerId }) => partnerId ?? []);
    const partners = partnerIds.length > 0 ? await this.searches.find(partnerIds) : [];
    const searches = new Map([...own, ...partners].map((search) => [search.id, search]));
    for (const id of ids) {
      const line = this.lines.get(id);
      const search = searches.get(id);
      if (line && search) await this.follow(line, search, searches.get(search.partnerId ?? ""));
      // The player has begun another one.
      else if (line) this.end(line, "replaced");
    }
  }

  private async follow(
    line: SearchLine,
    search: Search,
    partner: Search | undefined,
  ): Promise<void> {
    const { id, status, offerExpiresAt } = search;
    const before = line.search.status;
    line.search = search;
    if (status === "cancelled") this.end(line, "replaced");
    else if (status === "failed" || isStuck(search)) this.end(line, "assignment_failed");
    else if (status === "created" && before !== "created") this.assign(line, search);
    else if (status === "offered" && before !== "offered") {
      const expiry = new Date(offerExpiresAt ?? 0).toISOString();
      line.tell({ type: "match-offer", assignmentId: id, offerExpiresAt: expiry });
    } else if (status === "offered" || status === "accepted") {
      await this.followOffer(line, search, partner);
    }
  }

  private async followOffer(
    line: SearchLine,
    { id, status, offerExpiresAt }: Search,
    partner: Search | undefined,
  ): Promise<void> {
    const isOver = Date.now() > (offerExpiresAt ?? 0);
    if (status === "accepted" && partner?.status === "accepted") {
      if (await this.searches.claim(id, partner.id)) await this.open(line.search, partner);
    } else if (status === "offered" && isOver) {
      if (await this.searches.move(id, ["offered"], { status: "expired" })) {
        this.end(line, "offer_expired");
      }
    } else if (isOver || !partner || !engaged.includes(partner.status)) {
      // The other one has not wanted it: the search goes on, from where it was.
      const queued = { status: "queued", partnerId: null, offerExpiresAt: null } as const;
      if (await this.searches.move(id, [status], queued)) {
        line.search = { ...line.search, ...queued };
        line.tell({ type: "queue-joined", assignmentId: id });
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

  private assign(line: SearchLine, { id, gameId }: Search): void {
    if (!gameId) return;
    const deploymentSlot = activeSlot;
    line.tell({ type: "match-assignment", gameId, assignmentId: id, deploymentSlot });
    this.end(line);
  }

  private end(line: SearchLine, code?: MatchmakingErrorCode): void {
    this.lines.delete(line.search.id);
    line.close(code);
  }
}

/** The process that was to open the match has died over it. */
const isStuck = ({ status, offerExpiresAt }: Search) =>
  status === "creating" && Date.now() > (offerExpiresAt ?? 0) + creationMs;

/** The offer stands on both sides. */
const engaged: readonly SearchStatus[] = ["offered", "accepted", "creating", "created"];
