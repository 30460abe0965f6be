import { isAppMode } from "../../foundation/page/runtimeConfig";
import { getApiBase } from "../config/apiBase";
import { nativeHttpFetch } from "./nativeHttpFetch";

export interface ApiRequest extends Omit<RequestInit, "headers"> {
  headers?: Record<string, string>;
}

/** Sends a request to a service. The request has a time limit only in the phone app. */
export async function apiFetch(path: string, request: ApiRequest = {}): Promise<Response> {
  const url = `${getApiBase()}${path}`;
  const init = { ...request, headers: { Accept: "application/json", ...request.headers } };
  return isAppMode() ? nativeHttpFetch(url, init) : fetch(url, init);
}

/** Like `apiFetch`, but the phone app doesn't use its native HTTP client. */
export async function plainFetch(path: string, request: ApiRequest = {}): Promise<Response> {
  const headers = { Accept: "application/json", ...request.headers };
  return fetch(`${getApiBase()}${path}`, { ...request, headers });
}

/** The headers and the body of a request that sends an object as JSON. */
export function jsonBody(record: object): { headers: Record<string, string>; body: string } {
  return { headers: { "Content-Type": "application/json" }, body: JSON.stringify(record) };
}

/** Marks requests of the phone app, which can't use cookies. */
export function appClientHeaders(): Record<string, string> {
  return isAppMode() ? { "X-Quellmark-Client": "phone-app" } : {};
}
