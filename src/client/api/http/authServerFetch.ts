import { isAppMode } from "../../foundation/page/runtimeConfig";
import { getApiBase } from "../config/apiBase";
import { type ApiRequest, appClientHeaders } from "./apiFetch";
import { nativeHttpFetch } from "./nativeHttpFetch";
import { errorText } from "./networkFailure";

/** The start of the page or other tabs wait for these, so a browser gives up on them as well. */
const awaitedByOthers: readonly string[] = [
  "/auth/refresh",
  "/auth/guest/token",
  "/auth/logout",
  "/auth/revoke",
];

/** Asks the sign-in service. On the web the refresh token travels along as a cookie. */
export async function authServerFetch(
  path: string,
  { timeoutMs, ...request }: ApiRequest & { timeoutMs?: number },
): Promise<Response> {
  const url = `${getApiBase()}${path}`;
  const init = { ...request, headers: { ...appClientHeaders(), ...request.headers } };
  if (isAppMode()) return nativeHttpFetch(url, { ...init, timeoutMs });
  const withCookie: RequestInit = { credentials: "include", ...init };
  return awaitedByOthers.includes(path)
    ? nativeHttpFetch(url, { ...withCookie, timeoutMs })
    : fetch(url, withCookie);
}

export function logAuthRequestFailure(path: string, error: unknown, timeoutMs?: number): void {
  const message = errorText(error);
  console.warn("[Auth] request failed", {
    path,
    appMode: isAppMode(),
    timeoutMs: timeoutMs ?? null,
    timedOut: /timed out|abort/i.test(message),
    message: message.slice(0, 200),
  });
}
