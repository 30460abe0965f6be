import type { ServerWinnerAckMessage } from "../../../protocol/connection/serverMessages";
import type { MatchCompletionStatus } from "../../../protocol/services/account";
import { fetchMatchCompletionStatus } from "../../api/services/wallet";

export type VerificationStatus =
  "idle" | "pending" | "verified" | "refunded_void" | "spawn_refunded";

const pollMs = 2000;
const maxPolls = 10;

/** Follows how the server settles the result of one match. */
export class Verification {
  status: VerificationStatus = "idle";
  private completionPollTimer: ReturnType<typeof setTimeout> | undefined;
  private completionPollAttempts = 0;

  constructor(
    private readonly gameID: string,
    /** Whether the player has paid for a place on the map and never got one. */
    private readonly lacksPaidSpawn: () => boolean,
    private readonly onChange: () => void,
  ) {}

  start(): void {
    this.completionPollAttempts = 0;
    this.wait();
  }

  acknowledge({ state, matchStatus }: ServerWinnerAckMessage): void {
    if (state === "pending" || state === "received") this.wait();
    else if (state === "confirmed" || matchStatus === "verified") this.finish("verified");
    else if (matchStatus === "refunded_void") this.finish("refunded_void");
  }

  /** Something newer is on the screen. What the server still has to say is heard. */
  setAside(): void {
    this.setStatus("idle");
  }

  stop(): void {
    clearTimeout(this.completionPollTimer);
    this.completionPollTimer = undefined;
  }

  private wait(): void {
    this.setStatus("pending");
    this.scheduleCompletionPoll();
  }

  private finish(status: VerificationStatus): void {
    this.stop();
    this.setStatus(status);
  }

  private setStatus(status: VerificationStatus): void {
    this.status = status;
    this.onChange();
  }

  private scheduleCompletionPoll(): void {
    if (this.completionPollTimer !== undefined) return;
    if (this.completionPollAttempts >= maxPolls) this.finishVerifyingAsWinFallback();
    else this.completionPollTimer = setTimeout(() => void this.poll(), pollMs);
  }

  private async poll(): Promise<void> {
    const timer = this.completionPollTimer;
    this.completionPollAttempts++;
    const completion = await fetchMatchCompletionStatus(this.gameID);
    // The server may have told it by another way meanwhile.
    if (timer !== this.completionPollTimer) return;
    this.completionPollTimer = undefined;
    const status = this.read(completion);
    if (status) this.finish(status);
    else if (completion?.status === "failed") this.finishVerifyingAsWinFallback();
    else this.scheduleCompletionPoll();
  }

  /** Null while nothing is settled. */
  private read(completion: MatchCompletionStatus | null): VerificationStatus | null {
    if (completion?.status !== "completed" && completion?.status !== "failed") return null;
    if (completion.outcome === "refunded_void") return "refunded_void";
    if (completion.status === "failed") return null;
    return completion.spawnRefundsAppliedAt && this.lacksPaidSpawn()
      ? "spawn_refunded"
      : "verified";
  }

  /** A server that does not answer takes nobody's victory away. */
  private finishVerifyingAsWinFallback(): void {
    if (this.status === "pending") this.setStatus("verified");
  }
}
