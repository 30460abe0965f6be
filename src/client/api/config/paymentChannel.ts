import type { PaymentChannel } from "../../../protocol/site/runtimeAuthConfig";
import { nativePlatform } from "../../foundation/page/phoneBridge";
import { getRuntimeAuthConfig } from "../../foundation/page/runtimeConfig";

const channels: readonly unknown[] = ["bazaar", "cpsa", "myket"] satisfies PaymentChannel[];

export function isAndroidApp(): boolean {
  return nativePlatform() === "android";
}

/** The shop that this build of the Android app pays through. */
export function getApkPaymentChannel(): PaymentChannel | null {
  if (!isAndroidApp()) return null;
  const channel = getRuntimeAuthConfig()?.apkPaymentChannel;
  return channel !== undefined && channels.includes(channel) ? channel : "bazaar";
}

export function isBazaarChannel(): boolean {
  return getApkPaymentChannel() === "bazaar";
}

export function isMyketChannel(): boolean {
  return getApkPaymentChannel() === "myket";
}

/** The shops forbid other ways to pay inside their builds. */
export function isCpsaAllowed(): boolean {
  return !isAndroidApp() || getApkPaymentChannel() === "cpsa";
}
