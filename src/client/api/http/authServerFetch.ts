import { isAppMode } from "../../foundation/page/runtimeConfig";
import { getApiBase } from "../config/apiBase";
import { type ApiRequest, appClientHeaders } from "./apiFetch";
import { nativeHttpFetch } from "./nativeHttpFetch";
import { errorText } from "./networkFailure";

/** These requests delay the start of the page or other tabs, so browsers also need a time limit. */
const pathsWithTimeLimit: readonly string[] = [
  "/auth/refresh",
  "/auth/guest/token",
  "/auth/logout",
  "/auth/revoke",
];

/** Sends a request to the sign-in service. Browsers send the refresh token as a cookie. */
export async function authServerFetch(
  path: string,
  { timeoutMs, ...request }: ApiRequest & { timeoutMs?: number },
): Promise<Response> {
  const url = `${getApiBase()}${path}`;
  const init = { ...request, headers: { ...appClientHeaders(), ...request.headers } };
  if (isAppMode()) return nativeHttpFetch(url, { ...init, timeoutMs });
  const withCookie: RequestInit = { credentials: "include", ...init };
  return pathsWithTimeLimit.includes(path)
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
