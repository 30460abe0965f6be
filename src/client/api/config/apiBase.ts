import { pageOrigin } from "../../foundation/page/pageOrigin";
import { getRuntimeAuthConfig } from "../../foundation/page/runtimeConfig";
import { configState } from "./configState";

const notInitialized =
  "Auth config not initialized. Ensure runtime auth config is injected by the server.";

/** The base URL of the services. Callers append a path that begins with a slash. */
export function getApiBase(): string {
  const config = getRuntimeAuthConfig();
  const base = configState.apiIssuer || config?.apiBase || (config && pageOrigin());
  if (!base) throw new Error(notInitialized);
  return base;
}

export function getJwtAudience(): string {
  const audience = configState.apiAudience || getRuntimeAuthConfig()?.jwtAudience;
  if (!audience) throw new Error(notInitialized);
  return audience;
}
