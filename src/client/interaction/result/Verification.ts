import type { ServerWinnerAckMessage } from "../../../protocol/connection/serverMessages";
import type { MatchCompletionStatus } from "../../../protocol/services/account";
import { fetchMatchCompletionStatus } from "../../api/services/wallet";

export type VerificationStatus =
  "idle" | "pending" | "verified" | "refunded_void" | "spawn_refunded";

const pollMs = 2000;
const maxPolls = 10;

/** Follows the server's verification of one match: the victory counts, or players get refunds. */
export class Verification {
  status: VerificationStatus = "idle";
  private completionPollTimer: ReturnType<typeof setTimeout> | undefined;
  private completionPollAttempts = 0;

  constructor(
    private readonly gameID: string,
    /** Whether the player has paid the entry fee but never got any land. */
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

  /** Hides the status, because the page now shows newer information. Later answers still count. */
  clearStatus(): void {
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
    // Meanwhile, `acknowledge` may have received the result.
    if (timer !== this.completionPollTimer) return;
    this.completionPollTimer = undefined;
    const status = this.read(completion);
    if (status) this.finish(status);
    else if (completion?.status === "failed") this.finishVerifyingAsWinFallback();
    else this.scheduleCompletionPoll();
  }

  /** Null while the result is open. */
  private read(completion: MatchCompletionStatus | null): VerificationStatus | null {
    if (completion?.status !== "completed" && completion?.status !== "failed") return null;
    if (completion.outcome === "refunded_void") return "refunded_void";
    if (completion.status === "failed") return null;
    return completion.spawnRefundsAppliedAt && this.lacksPaidSpawn()
      ? "spawn_refunded"
      : "verified";
  }

  /** If the server doesn't answer, the page still shows the victory. */
  private finishVerifyingAsWinFallback(): void {
    if (this.status === "pending") this.setStatus("verified");
  }
}
