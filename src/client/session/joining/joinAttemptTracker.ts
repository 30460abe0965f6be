import { randomUuid } from "../../foundation/platform/randomUuid";
import type { JoinSource } from "../JoinLobbyDetail";
import { reportJoinFunnel } from "./joinFunnel";

export type JoinAttemptState =
  "idle" | "preflight" | "connecting" | "acknowledged" | "in_game" | "cancelled" | "failed";

export interface JoinAttempt {
  readonly id: number;
  /** Identifies the attempt in messages and reports. */
  readonly joinAttemptId: string;
  /** Aborted when the attempt is cancelled, to end its requests. */
  readonly signal: AbortSignal;
  readonly source: JoinSource;
  readonly gameID: string;
}

const debounceMs = 800;

/**
 * Joining takes several requests, during which the player may start another join. After each
 * request, the code has to check with `isCurrent` whether its attempt still counts.
 */
export class JoinAttemptTracker {
  private attemptId = 0;
  private abort: AbortController | null = null;
  private state: JoinAttemptState = "idle";
  private current: JoinAttempt | null = null;
  private lastTapAt = 0;
  private lastTapGameID: string | null = null;

  begin({
    gameID,
    source = "public",
  }: {
    gameID: string;
    source?: JoinSource;
  }): JoinAttempt | "debounced" {
    const now = Date.now();
    if (this.isRepeatedTap(gameID, now)) return "debounced";

    this.cancel("superseded");
    this.attemptId++;
    this.abort = new AbortController();
    this.state = "preflight";
    this.lastTapAt = now;
    this.lastTapGameID = gameID;
    const { signal } = this.abort;
    const attempt = { id: this.attemptId, joinAttemptId: randomUuid(), signal, source, gameID };
    this.current = attempt;
    reportJoinFunnel("card_tapped", { joinAttemptId: attempt.joinAttemptId, source });
    return attempt;
  }

  private isRepeatedTap(gameID: string, now: number): boolean {
    if (gameID !== this.lastTapGameID) return false;
    if (this.state === "in_game") return true;
    const isJoining = ["preflight", "connecting", "acknowledged"].includes(this.state);
    return isJoining && now - this.lastTapAt < debounceMs;
  }

  isCurrent(id: number): boolean {
    return this.current?.id === id;
  }

  currentAttempt(): JoinAttempt | null {
    return this.current;
  }

  getState(): JoinAttemptState {
    return this.state;
  }

  setState(id: number, state: JoinAttemptState): void {
    if (this.isCurrent(id)) this.state = state;
  }

  /** Called when the player gives up. Not reported if the player has already reached the match. */
  cancel(outcome = "cancelled"): void {
    this.abort?.abort();
    if (this.current && this.state !== "in_game") this.report("abandonment", outcome, this.current);
    this.end("cancelled");
  }

  fail(id: number, outcome: string): void {
    if (this.current?.id !== id) return;
    this.report("terminal_failure", outcome, this.current);
    this.end("failed");
  }

  complete(id: number): void {
    this.setState(id, "in_game");
  }

  private report(
    event: "abandonment" | "terminal_failure",
    outcome: string,
    { joinAttemptId, source }: JoinAttempt,
  ): void {
    reportJoinFunnel(event, { joinAttemptId, source, outcome });
  }

  private end(state: JoinAttemptState): void {
    this.abort = null;
    this.current = null;
    this.state = state;
  }
}

export const joinAttemptTracker = new JoinAttemptTracker();
