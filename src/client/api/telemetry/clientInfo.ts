/*
 * Gathers the fields that tell the server which build and platform a client runs, with a new
 * random attempt id unless the caller passes one.
 */
import type { ClientInfoFields } from "../../../protocol/connection/connection";
import { nativePlatform } from "../../foundation/page/phoneBridge";
import { getRuntimeAuthConfig, isAppMode } from "../../foundation/page/runtimeConfig";
import { randomUuid } from "../../foundation/platform/randomUuid";

/** The build and the platform of this client, for the server. */
export function clientInfoFields({
  connectionAttemptId = randomUuid(),
}: {
  connectionAttemptId?: string;
} = {}): ClientInfoFields {
  // The bridge's answer comes first. Without one, app mode counts as android, and everything else
  // as web.
  const platform = nativePlatform() ?? (isAppMode() ? "android" : "web");
  return {
    protocolVersion: "1",
    clientVersion: globalThis.GIT_COMMIT?.trim().slice(0, 80) || "unknown",
    platform,
    flavor: getRuntimeAuthConfig()?.apkPaymentChannel ?? (platform === "web" ? "web" : "direct"),
    connectionAttemptId,
  };
}
