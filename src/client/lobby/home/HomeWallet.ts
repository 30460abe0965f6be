import type { ReactiveController, ReactiveControllerHost } from "lit";
import { fetchWalletMeCached } from "../../api/services/wallet";
import { hasValidLocalToken } from "../../api/session/session";
import { showMessage } from "../../foundation/page/showMessage";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { isDeviceOnline } from "../../session/device/appNetworkState";
import { requestRecovery } from "../../session/recovery/connectivity";

export type WalletFetchState = "unknown" | "loading" | "ready" | "error";

const refusals: Record<WalletFetchState, TextKey> = {
  ready: "wallet.insufficient_funds",
  error: "wallet.unavailable_join",
  loading: "wallet.paid_join_not_ready",
  unknown: "wallet.paid_join_not_ready",
};

/** The player's coins, with which entry fees are paid. */
export class HomeWallet implements ReactiveController {
  balance = 0;
  state: WalletFetchState = "unknown";
  /** The last attempt to restore the player's session has failed. */
  sessionRecoveryFailed = false;

  constructor(private readonly host: ReactiveControllerHost & Pick<Element, "isConnected">) {
    host.addController(this);
  }

  hostConnected(): void {
    void this.refresh();
  }

  canPay(fee: number): boolean {
    return this.state === "ready" && this.balance >= fee;
  }

  /** Whether the player can pay the fee. If not, the player gets a message. */
  async ensure(fee: number): Promise<boolean> {
    if (this.state !== "ready" && isDeviceOnline()) {
      await requestRecovery();
      await this.refresh();
    }
    if (this.canPay(fee)) return true;
    showMessage(translate(refusals[this.state]), "red", 4000);
    return false;
  }

  /** `isFailed` is whether the player's session could not be restored. */
  noteRecovery({ isFailed }: { isFailed: boolean }): void {
    this.sessionRecoveryFailed = isFailed;
    void this.refresh();
  }

  /** The known balance stays on screen during the request. */
  async refresh(): Promise<void> {
    if (!this.host.isConnected) return;
    if (this.state === "unknown") this.state = "loading";
    this.host.requestUpdate();
    const result = await fetchWalletMeCached();
    if (!this.host.isConnected) return;
    this.balance = result.ok ? result.wallet.balance : 0;
    if (result.ok) this.state = "ready";
    else this.state = this.isSignedOut(result.reason) ? "unknown" : "error";
    this.host.requestUpdate();
  }

  private isSignedOut(reason: string): boolean {
    return reason === "no_auth" && (!this.sessionRecoveryFailed || hasValidLocalToken());
  }
}
