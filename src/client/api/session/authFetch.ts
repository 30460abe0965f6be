/*
 * Sends requests with the player's token and, after a 401, refreshes the session and sends the
 * request a second time. `send` asks for the header at each try, so the second one can carry the
 * new token.
 */
import { type ApiRequest, apiFetch } from "../http/apiFetch";
import { refreshAuthOnce } from "./refresh";
import { getAuthHeader } from "./session";

/** Sends a request with the player's token. Without a session it returns null and sends nothing. */
export async function authFetch(path: string, request: ApiRequest = {}): Promise<Response | null> {
  const response = await send(path, request);
  if (response?.status !== 401) return response;
  const { status } = await refreshAuthOnce();
  // A second 401 goes to the caller, so there is no loop. If the refresh fails, the caller gets
  // the first response.
  return status === "ok" ? send(path, request) : response;
}

export function authPost(path: string, request?: ApiRequest): Promise<Response | null> {
  return authFetch(path, { method: "POST", ...request });
}

export function authPatch(path: string, request?: ApiRequest): Promise<Response | null> {
  return authFetch(path, { method: "PATCH", ...request });
}

async function send(path: string, request: ApiRequest): Promise<Response | null> {
  const authorization = await getAuthHeader();
  if (authorization === "") return null;
  return apiFetch(path, {
    ...request,
    headers: { ...request.headers, Authorization: authorization },
  });
}
