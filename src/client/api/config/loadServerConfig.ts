/*
 * Fills `configState` with the settings of the servers, which other modules read from there. At
 * startup the page's own configuration is applied. A web page is then complete, while the phone
 * app still has to request `/api/env`, and falls back to defaults when a player joins without a
 * reply. A later reload replaces the settings with a fresh reply and ends the offline state.
 */
import {
  type ServerConfig,
  serverConfigForEnv,
  setNumWorkers,
} from "../../../protocol/site/serverConfig";
import { type ServerEnvResponse, ServerEnvResponseSchema } from "../../../protocol/site/serverEnv";
import {
  getRuntimeAuthConfig,
  isAppMode,
  isSelfHostMode,
  mergeParityCapabilities,
} from "../../foundation/page/runtimeConfig";
import { trimTrailingSlash } from "../../foundation/staticAssetUrls";
import { nativeHttpFetch } from "../http/nativeHttpFetch";
import { configState } from "./configState";

/** Returns false if the page contains no configuration. */
export function applyRuntimeAuthConfigAtBoot(): boolean {
  const runtime = getRuntimeAuthConfig();
  if (!runtime) return false;
  // The app leaves this null, which makes `loadServerConfig` send its request.
  const serverConfig = isAppMode() ? null : serverConfigForEnv(runtime.gameEnv);
  if (typeof runtime.numWorkers === "number") setNumWorkers(runtime.numWorkers);

  configState.currentServerConfig = serverConfig;
  configState.apiIssuer = runtime.apiBase;
  configState.apiAudience = runtime.jwtAudience ?? null;
  configState.selfHostAuth = isSelfHostMode();
  return true;
}

export function serverEnvUrl(): string {
  const runtime = isAppMode() ? getRuntimeAuthConfig() : null;
  // An empty `webBase` is skipped, too. On a web page the base is "", so the request goes to the
  // page's own origin.
  const base = runtime?.webBase || runtime?.apiBase || "";
  return `${trimTrailingSlash(base)}/api/env`;
}

/** A web page contains its configuration. The phone app requests it once. */
export async function loadServerConfig(): Promise<ServerConfig> {
  const { currentServerConfig, serverEnvApplied, offlineConfigActive } = configState;
  // In the app, a known configuration counts only if it came from a reply or is the offline
  // default.
  if (currentServerConfig && (!isAppMode() || serverEnvApplied || offlineConfigActive)) {
    return currentServerConfig;
  }
  const reply = await fetchServerConfig(serverEnvUrl());
  console.log("Server config loaded:", reply);
  return applyServerEnv(reply);
}

async function fetchServerConfig(url: string): Promise<ServerEnvResponse> {
  const response = await nativeHttpFetch(url, { headers: { Accept: "application/json" } });
  if (!response.ok) {
    throw new Error(`Failed to fetch server config: ${response.status} ${response.statusText}`);
  }
  return ServerEnvResponseSchema.parse(await response.json());
}

/** If the environment or the worker count is invalid, this throws before it changes anything. */
export function applyServerEnv(reply: ServerEnvResponse): ServerConfig {
  const runtime = getRuntimeAuthConfig();
  // The environment and then the worker count come first, since both can throw. The assignments to
  // `configState` follow once nothing has been rejected.
  const serverConfig = serverConfigForEnv(reply.game_env ?? "dev");
  // Without a count in the reply, the page's count is used. If that is absent as well, the current
  // count stays.
  const numWorkers = reply.num_workers ?? runtime?.numWorkers;
  if (numWorkers !== undefined) setNumWorkers(numWorkers);

  // An address that the page itself names wins over the issuer in the reply.
  if (!runtime?.apiBase) configState.apiIssuer = reply.auth_issuer ?? null;
  configState.apiAudience = reply.auth_audience ?? null;
  configState.selfHostAuth = reply.self_host_auth ?? null;
  configState.currentServerConfig = serverConfig;
  configState.serverEnvApplied = true;
  mergeParityCapabilities(reply.parity_capabilities);
  return serverConfig;
}

/** Uses default settings if the configuration can't be loaded, so that the player can join. */
export async function loadServerConfigForJoin(): Promise<ServerConfig> {
  // Offline defaults from an earlier join are returned here as well, so joining again doesn't wait
  // for another failing request.
  if (configState.currentServerConfig) return configState.currentServerConfig;
  try {
    return await loadServerConfig();
  } catch (error) {
    console.warn("Config fetch failed during join, using offline fallback:", error);
  }
  if (isAppMode()) useAppOfflineServerConfig();
  else useOfflineServerConfig();
  const serverConfig: ServerConfig | null = configState.currentServerConfig;
  if (!serverConfig) throw new Error("Server config unavailable offline");
  return serverConfig;
}

let reloadInFlight: Promise<boolean> | null = null;

/** Requests the configuration even if it is known already. Returns whether that succeeded. */
export function reloadServerConfig(): Promise<boolean> {
  // Calls that overlap share one request and its result. The promise is dropped when it settles,
  // so that the next call sends a new request.
  reloadInFlight ??= reload().finally(() => {
    reloadInFlight = null;
  });
  return reloadInFlight;
}

async function reload(): Promise<boolean> {
  try {
    const reply = await fetchServerConfig(serverEnvUrl());
    console.log("Server config reloaded:", reply);
    applyServerEnv(reply);
    // This is reached only if the reply was applied. After a failure, the offline mark keeps its
    // value.
    configState.offlineConfigActive = false;
    return true;
  } catch (error) {
    console.warn("Config retry failed:", error);
    return false;
  }
}

/** Sets defaults for a page that contains no configuration. */
export function useOfflineServerConfig(): void {
  // An environment that is already known is kept, and "prod" is used only without one.
  configState.currentServerConfig ??= serverConfigForEnv("prod");
  // The comparison is with null because "" is a valid issuer, which stands for the page's origin.
  // Settings from the page are therefore not overwritten.
  if (configState.apiIssuer !== null) return;
  configState.apiIssuer = configState.currentServerConfig.jwtIssuer();
  configState.apiAudience = configState.currentServerConfig.jwtAudience();
  configState.selfHostAuth = false;
}

/** Sets defaults for the phone app when it starts without a network. */
export function useAppOfflineServerConfig(): void {
  const runtime = getRuntimeAuthConfig();
  const serverConfig = serverConfigForEnv(runtime?.gameEnv ?? "prod");
  configState.currentServerConfig = serverConfig;
  configState.offlineConfigActive = true;
  // The page's value comes first, then one from an earlier reply, and last the default of the
  // environment.
  configState.apiIssuer = runtime?.apiBase || configState.apiIssuer || serverConfig.jwtIssuer();
  configState.apiAudience =
    runtime?.jwtAudience || configState.apiAudience || serverConfig.jwtAudience();
  configState.selfHostAuth = isSelfHostMode();
}

export function clearOfflineServerConfig(): void {
  // The default settings stay in place, but if no reply has been applied, the app's next
  // `loadServerConfig` sends a request again.
  configState.offlineConfigActive = false;
}

export function isOfflineServerConfig(): boolean {
  return configState.offlineConfigActive;
}

/** Whether the server manages the players' accounts itself. */
export function isSelfHostAuth(): boolean {
  // An explicit false is respected. Only if the setting is unknown does a non-empty issuer count
  // as a yes.
  return configState.selfHostAuth ?? Boolean(configState.apiIssuer);
}
