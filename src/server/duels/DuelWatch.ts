import type { Database } from "../data/openDatabase";
import type { Log } from "../Log";
import type { Matches } from "../matches/Matches";
import { readMatchState } from "../matches/turns/Journal";
import { Rounds } from "../Rounds";
import { ask, type Duel, end, isLive, isOpen, liveStatuses, stopAsking } from "./Duel";
import type { DuelSocket } from "./DuelSocket";
import type { Duels } from "./Duels";
import { abortedDuelReason } from "./matchOfTwo";

const lookMs = 1000;
/** By then a duel has its game, unless the process that was to open it has died. */
const gameWithinMs = 30_000;
/** So much can lie between a change and its being seen, or between two clocks. */
const overlapMs = 10_000;
/** Nobody looks at more pages than that. The latest are told. */
const maxTold = 10;

/**
 * Calls players to their duels. Every process does so for the players whose sockets it holds;
 * what is to be done follows from the duels themselves, whoever has changed them.
 */
export class DuelWatch {
  /** Of each player who has any. */
  private readonly sockets = new Map<string, readonly DuelSocket[]>();
  private readonly rounds: Rounds;
  private lookedAt = Date.now();

  constructor(
    private readonly duels: Duels,
    private readonly matches: Matches,
    private readonly database: Database,
    log: Log,
  ) {
    this.rounds = new Rounds(
      lookMs,
      () => this.look(),
      (error) => log.error("duels are stuck", {}, error),
    );
    duels.onChange = () => this.rounds.wake();
  }

  start(): void {
    this.rounds.wake();
  }

  stop(): Promise<void> {
    return this.rounds.stop();
  }

  /** Gives what ends that. */
  async add(socket: DuelSocket): Promise<() => void> {
    const { playerId } = socket;
    for (const duel of await this.duels.openOf(playerId)) await socket.notify(duel);
    this.sockets.set(playerId, [...this.socketsOf(playerId), socket]);
    return () => {
      const left = this.socketsOf(playerId).filter((other) => other !== socket);
      if (left.length > 0) this.sockets.set(playerId, left);
      else this.sockets.delete(playerId);
    };
  }

  hears(playerId: string): boolean {
    return this.sockets.has(playerId);
  }

  private socketsOf(playerId: string): readonly DuelSocket[] {
    return this.sockets.get(playerId) ?? [];
  }

  private async look(): Promise<void> {
    await this.callPlayers();
    await this.followMatches();
    for (const { id } of await this.duels.expired(Date.now())) {
      await this.duels.change(id, end(["pending", "accepted"], "expired", "expired"));
    }
    const since = this.lookedAt - overlapMs;
    this.lookedAt = Date.now();
    for (const duel of (await this.duels.changedSince(since)).reverse()) {
      this.closeUnplayed(duel);
      for (const socket of playersOf(duel).flatMap((id) => this.socketsOf(id).slice(-maxTold))) {
        await socket.notify(duel);
      }
    }
  }

  /** Nobody is called to two duels at once. */
  private async callPlayers(): Promise<void> {
    const engaged = await this.duels.in("negotiating", ...liveStatuses);
    const live = new Set(engaged.filter(isLive).flatMap(playersOf));
    for (const duel of engaged.filter((one) => !isLive(one))) {
      const isFree = playersOf(duel).every((id) => !live.has(id));
      if (!isFree || !(await this.duels.areHere(duel)))
        await this.duels.change(duel.id, stopAsking);
    }
    const busy = new Set(engaged.flatMap(playersOf));
    for (const duel of await this.duels.ripe()) {
      if ((duel.restsUntil ?? 0) > Date.now()) continue;
      if (playersOf(duel).some((id) => busy.has(id))) continue;
      for (const id of playersOf(duel)) busy.add(id);
      await this.duels.change(duel.id, ask);
    }
  }

  private async followMatches(): Promise<void> {
    for (const { id, status, gameId, startingAt = 0 } of await this.duels.in(...liveStatuses)) {
      const match = gameId ? await readMatchState(this.database, gameId) : undefined;
      const isLost = !match && Date.now() - startingAt > gameWithinMs;
      // A match that somebody has won has closed its duel before.
      if ((match && !match.state) || isLost) {
        await this.duels.change(id, end(liveStatuses, "aborted", "not_played"));
      } else if (status === "starting" && match?.state?.startInfo) {
        await this.duels.change(id, (duel) =>
          duel.status === "starting" ? { status: "in_game" } : undefined,
        );
      }
    }
  }

  /** One of the two does not want to wait for the game any more. */
  private closeUnplayed(duel: Duel): void {
    const match = duel.gameId && !isOpen(duel) ? this.matches.find(duel.gameId) : undefined;
    if (match && !match.play) match.close(1002, abortedDuelReason);
  }
}

const playersOf = ({ players }: Duel) => Object.values(players);
