import type { PaymentChannel } from "../../../protocol/site/runtimeAuthConfig";
import { nativePlatform } from "../../foundation/page/phoneBridge";
import { getRuntimeAuthConfig } from "../../foundation/page/runtimeConfig";

const channels: readonly unknown[] = ["bazaar", "cpsa", "myket"] satisfies PaymentChannel[];

export function isAndroidApp(): boolean {
  return nativePlatform() === "android";
}

/** The payment channel of this build of the Android app. Null outside the app. */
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

/** The app shops forbid other payment methods in the builds that they sell. */
export function isCpsaAllowed(): boolean {
  return !isAndroidApp() || getApkPaymentChannel() === "cpsa";
}
