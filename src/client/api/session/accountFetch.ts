import { type ApiRequest, plainFetch } from "../http/apiFetch";
import { authFetch } from "./authFetch";
import { getAccountSession, getAuthHeader } from "./session";

/** Like `authFetch`, but returns null for guests. */
export async function accountFetch(path: string, request?: ApiRequest): Promise<Response | null> {
  return (await getAccountSession()) ? authFetch(path, request) : null;
}

/** Like `authFetch`, but without the phone app's native HTTP client, and without a retry. */
export async function plainAuthFetch(path: string, request: ApiRequest): Promise<Response | null> {
  const authorization = await getAuthHeader();
  if (authorization === "") return null;
  return plainFetch(path, {
    ...request,
    headers: { ...request.headers, Authorization: authorization },
  });
}
