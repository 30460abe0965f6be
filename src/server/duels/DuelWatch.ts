import type { Database } from "../data/openDatabase";
import type { Log } from "../Log";
import type { Matches } from "../matches/Matches";
import { readMatchState } from "../matches/turns/Journal";
import { RepeatedTask } from "../RepeatedTask";
import {
  type Duel,
  end,
  endOldPrompt,
  isLive,
  isOpen,
  liveStatuses,
  promptPlayers,
  stopPrompt,
} from "./Duel";
import type { DuelSocket } from "./DuelSocket";
import type { Duels } from "./Duels";

const checkEveryMs = 1000;
/** A match that takes longer never opens, since its process has stopped. */
const maxOpeningMs = 30_000;
/** Covers the delay until a change can be read, and differences between the processes' clocks. */
const overlapMs = 10_000;
/** Per player. Only the latest sockets are notified. */
const maxNotifiedSockets = 10;

/**
 * Prompts and notifies the players of duels. Each process does so for its own sockets, and reads
 * the duels from the database, since any process may have changed them.
 */
export class DuelWatch {
  /** By player id. */
  private readonly sockets = new Map<string, readonly DuelSocket[]>();
  private readonly task: RepeatedTask;
  private checkedAt = Date.now();

  constructor(
    private readonly duels: Duels,
    private readonly matches: Matches,
    private readonly database: Database,
    log: Log,
  ) {
    this.task = new RepeatedTask(
      checkEveryMs,
      () => this.check(),
      (error) => log.error("duels could not be updated", {}, error),
    );
    duels.onChange = () => this.task.wake();
  }

  start(): void {
    this.task.wake();
  }

  stop(): Promise<void> {
    return this.task.stop();
  }

  /** Returns a function that removes the socket. */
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

  isNotified(socket: DuelSocket): boolean {
    return this.notifiedOf(socket.playerId).includes(socket);
  }

  private notifiedOf(playerId: string): readonly DuelSocket[] {
    return this.socketsOf(playerId).slice(-maxNotifiedSockets);
  }

  private socketsOf(playerId: string): readonly DuelSocket[] {
    return this.sockets.get(playerId) ?? [];
  }

  private async check(): Promise<void> {
    await this.duels.removeSilentPages();
    await this.updatePrompts();
    await this.followMatches();
    for (const { id } of await this.duels.expired(Date.now())) {
      await this.duels.change(id, end(["pending", "accepted"], "expired", "expired"));
    }
    const since = this.checkedAt - overlapMs;
    this.checkedAt = Date.now();
    for (const duel of (await this.duels.changedSince(since)).reverse()) {
      this.closeUnplayed(duel);
      for (const socket of playersOf(duel).flatMap((id) => this.notifiedOf(id))) {
        await socket.notify(duel);
      }
    }
  }

  /** A player is prompted for only one duel at a time. */
  private async updatePrompts(): Promise<void> {
    const engaged = await this.duels.in("negotiating", ...liveStatuses);
    const live = new Set(engaged.filter(isLive).flatMap(playersOf));
    for (const duel of engaged.filter((one) => !isLive(one))) {
      const isFree = playersOf(duel).every((id) => !live.has(id));
      const canAnswer = isFree && (await this.duels.areBothPresent(duel));
      await this.duels.change(duel.id, canAnswer ? endOldPrompt : stopPrompt);
    }
    const busy = new Set(engaged.flatMap(playersOf));
    for (const duel of await this.duels.readyToPrompt()) {
      if ((duel.restsUntil ?? 0) > Date.now()) continue;
      if (playersOf(duel).some((id) => busy.has(id))) continue;
      for (const id of playersOf(duel)) busy.add(id);
      await this.duels.change(duel.id, promptPlayers);
    }
  }

  private async followMatches(): Promise<void> {
    for (const { id, status, gameId, startingAt = 0 } of await this.duels.in(...liveStatuses)) {
      const match = gameId ? await readMatchState(this.database, gameId) : undefined;
      const isLost = !match && Date.now() - startingAt > maxOpeningMs;
      // A match with a winner has closed its duel before.
      if ((match && !match.state) || isLost) {
        await this.duels.change(id, end(liveStatuses, "aborted", "not_played"));
      } else if (status === "starting" && match?.state?.startInfo) {
        await this.duels.change(id, (duel) =>
          duel.status === "starting" ? { status: "in_game" } : undefined,
        );
      }
    }
  }

  /** Closes a match that has not begun when its duel is over. */
  private closeUnplayed(duel: Duel): void {
    const match = duel.gameId && !isOpen(duel) ? this.matches.find(duel.gameId) : undefined;
    if (match && !match.play) match.callOff();
  }
}

const playersOf = ({ players }: Duel) => Object.values(players);
