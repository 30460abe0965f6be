import { isAppMode } from "../../foundation/page/runtimeConfig";
import { getApiBase } from "../config/apiBase";
import { nativeHttpFetch } from "./nativeHttpFetch";

export interface ApiRequest extends Omit<RequestInit, "headers"> {
  headers?: Record<string, string>;
}

/** Asks a service. Only the phone app gives up after a while. */
export async function apiFetch(path: string, request: ApiRequest = {}): Promise<Response> {
  const url = `${getApiBase()}${path}`;
  const init = { ...request, headers: { Accept: "application/json", ...request.headers } };
  return isAppMode() ? nativeHttpFetch(url, init) : fetch(url, init);
}

/** Asks from the page itself, also in the phone app. */
export async function plainFetch(path: string, request: ApiRequest = {}): Promise<Response> {
  const headers = { Accept: "application/json", ...request.headers };
  return fetch(`${getApiBase()}${path}`, { ...request, headers });
}

/** The part of a request that carries a record. */
export function jsonBody(record: object): { headers: Record<string, string>; body: string } {
  return { headers: { "Content-Type": "application/json" }, body: JSON.stringify(record) };
}

/** Tells the services that the phone app asks, which has no cookies. */
export function appClientHeaders(): Record<string, string> {
  return isAppMode() ? { "X-Quellmark-Client": "phone-app" } : {};
}
