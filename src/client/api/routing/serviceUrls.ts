/*
 * Builds the addresses of game workers, game pages and service sockets. An address grows in
 * layers: the worker's path, then the slot prefix, then an origin, and for sockets the change to a
 * WebSocket scheme. Looking up a worker's path also updates the game's worker pin, so even
 * building a URL can change stored state. In the phone app a socket without a slot throws
 * `RoutingUnavailableError`, while page and API URLs simply omit the prefix. Relay addresses are
 * added to the direct one and never replace it.
 */
import type { ServerConfig } from "../../../protocol/site/serverConfig";
import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { pageOrigin } from "../../foundation/page/pageOrigin";
import {
  getRuntimeAuthConfig,
  isAppMode,
  runtimeActiveDeploymentSlot,
  runtimeDeploymentSlot,
} from "../../foundation/page/runtimeConfig";
import { randomUuid } from "../../foundation/platform/randomUuid";
import { ensureLeadingSlash } from "../../foundation/staticAssetUrls";
import { configState } from "../config/configState";
import { siteOrigin } from "../config/siteOrigin";
import { resolveDeploymentSlot } from "./deploymentSlot";
import {
  clearGameSessionWorkerPin,
  getGameSessionWorkerPin,
  pinGameSessionWorker,
} from "./gameSessionPins";

type GameWorkers = Pick<ServerConfig, "workerPath" | "workerIndex" | "numWorkers">;

/** The phone app doesn't know the deployment slot, and must not guess one. */
export class RoutingUnavailableError extends Error {
  override readonly name = "RoutingUnavailableError";

  constructor() {
    super("routing_unavailable");
  }
}

/** Adds the deployment slot to the path, where the site's router reads it. */
export function slotPinnedPath(
  path: string,
  slot?: DeploymentSlot | null,
  { requireSlot = false } = {},
): string {
  // With "green", the path "w12/lobbies" becomes "/__slot/green/w12/lobbies". Without a slot it
  // becomes "/w12/lobbies".
  const resolved = resolveDeploymentSlot(slot);
  if (resolved) return `/__slot/${resolved}${ensureLeadingSlash(path)}`;
  if (requireSlot) throw new RoutingUnavailableError();
  return ensureLeadingSlash(path);
}

/** The path of the game's worker. Renews the game's pin if the number of workers has changed. */
export function workerPathFor(serverConfig: GameWorkers, gameID: string): string {
  const path = serverConfig.workerPath(gameID);
  // The whole path must match, so "w12" gives "12" and any other form gives undefined.
  const workerId = /^w(\d+)$/.exec(path)?.[1];
  const pin = getGameSessionWorkerPin(gameID);
  const numWorkers = serverConfig.numWorkers();
  // The number of workers is compared too, so a pin made with 20 workers is renewed at 24 even if
  // the path is still "w12".
  if (pin && `w${pin.workerId}` === path && pin.workerCountAtPin === numWorkers) return path;
  // A path without a worker number can't be pinned, so an old pin is removed rather than left to
  // name a different worker.
  if (workerId !== undefined) pinGameSessionWorker(gameID, Number(workerId), numWorkers);
  else if (pin) clearGameSessionWorkerPin(gameID);
  return path;
}

export function workerApiUrl(
  serverConfig: GameWorkers,
  gameID: string,
  suffix = "",
  slot?: DeploymentSlot | null,
): string {
  // `suffix` is appended as it is, so it has to bring its own leading slash.
  const path = slotPinnedPath(`/${workerPathFor(serverConfig, gameID)}${suffix}`, slot);
  // A relative path is enough on the site itself, but the app needs the site's origin in front.
  return isAppMode() ? new URL(path, siteOrigin()).href : path;
}

/** The URL of a game's page, for sharing. */
export function buildGameUrl(
  serverConfig: GameWorkers,
  gameID: string,
  query?: string | null,
  slot?: DeploymentSlot | null,
): string {
  const path = `/${workerPathFor(serverConfig, gameID)}/game/${encodeURIComponent(gameID)}`;
  const url = new URL(slotPinnedPath(path, slot), siteOrigin());
  // The setter adds the question mark, so "live" becomes "?live".
  if (query) url.search = query;
  return url.href;
}

export function toWebSocketUrl(base: string, path: string): string {
  // The leading slash makes the path replace any path in `base`, of which only the origin is kept.
  const url = new URL(ensureLeadingSlash(path), base);
  url.protocol = url.protocol === "https:" ? "wss:" : "ws:";
  return url.href;
}

export function workerSocketUrl(
  serverConfig: GameWorkers,
  gameID: string,
  slot?: DeploymentSlot | null,
): string {
  return siteSocketUrl(workerPathFor(serverConfig, gameID), slot);
}

/** The URL of a service's socket, for example matchmaking. */
export function apiSocketUrl(path: string): string {
  // `||` also passes over an empty string, which `??` would accept as a base.
  const base = getRuntimeAuthConfig()?.apiBase || configState.apiIssuer || pageOrigin();
  return toWebSocketUrl(base, slotPinnedPath(path, null, { requireSlot: isAppMode() }));
}

export function siteSocketUrl(path: string, slot?: DeploymentSlot | null): string {
  return toWebSocketUrl(siteOrigin(), slotPinnedPath(path, slot, { requireSlot: isAppMode() }));
}

/** If there is a relay, the client tries it first. */
export interface SocketUrls {
  origin: string;
  relay?: string;
}

export function gameSocketUrl(
  serverConfig: GameWorkers,
  gameID: string,
  slot?: DeploymentSlot | null,
): SocketUrls {
  // Comes first because it throws if the app has no slot. So the "default" of `relaySlot` never
  // stands in for a slot that the app lacks.
  const origin = workerSocketUrl(serverConfig, gameID, slot);
  const { gameWsRelayEnabled, gameWsRelayBase } = getRuntimeAuthConfig() ?? {};
  if (!gameWsRelayEnabled || !gameWsRelayBase) return { origin };
  // `URLSearchParams` encodes the values, so the whole direct URL fits into `originWs`. The slot
  // is sent separately as well.
  const query = new URLSearchParams({
    gameId: gameID,
    workerId: String(serverConfig.workerIndex(gameID)),
    slot: relaySlot(slot),
    sessionId: randomUuid(),
    originWs: origin,
  });
  return { origin, relay: relayUrl(`/game?${query}`, gameWsRelayBase) };
}

/** For data that every worker can provide. */
export function randomWorkerPath(workerCount: number): string {
  // With 20 workers the result runs from "/w0" to "/w19", because `Math.random()` stays below 1.
  return `/w${Math.floor(Math.random() * workerCount)}`;
}

/** The URLs of the socket that sends the list of open lobbies. Every worker has one. */
export function publicLobbiesSocketUrl(workerPath: string): SocketUrls {
  const origin = siteSocketUrl(`${workerPath}/lobbies`);
  const relayBase = getRuntimeAuthConfig()?.publicLobbyRelayWsBase;
  if (!relayBase) return { origin };
  // The pattern isn't anchored, so "w12" and "/w12" both give "12". A path without a number falls
  // back to worker 0.
  const worker = /w(\d+)/.exec(workerPath)?.[1] ?? "0";
  return { origin, relay: relayUrl(`/lobbies/${relaySlot()}/${worker}`, relayBase) };
}

/**
 * Always gives a string, because the relay's path and query have a fixed place for the slot.
 */
function relaySlot(slot?: DeploymentSlot | null): string {
  return (
    resolveDeploymentSlot(slot) ??
    runtimeDeploymentSlot() ??
    runtimeActiveDeploymentSlot() ??
    "default"
  );
}

function relayUrl(path: string, base: string): string {
  // Only the first four letters change, so "https" becomes "wss" and "http" becomes "ws". A base
  // that already starts with "ws" stays as it is.
  return new URL(path, base).href.replace(/^http/, "ws");
}
