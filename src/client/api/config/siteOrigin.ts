import { pageOrigin } from "../../foundation/page/pageOrigin";
import { getRuntimeAuthConfig, isAppMode } from "../../foundation/page/runtimeConfig";
import { trimTrailingSlash } from "../../foundation/staticAssetUrls";
import { configState } from "./configState";

/** Where the web site is. The phone app's own page is served from the phone. */
export function siteOrigin(): string {
  if (!isAppMode()) return pageOrigin();
  const config = getRuntimeAuthConfig();
  const base = config?.webBase || config?.apiBase || originOfAudience() || configState.apiIssuer;
  return base ? trimTrailingSlash(base) : pageOrigin();
}

/** Tokens are made for the host of the site. */
function originOfAudience(): string | null {
  const { jwtAudience, port = 3000 } = getRuntimeAuthConfig() ?? {};
  if (!jwtAudience) return null;
  return jwtAudience === "localhost" ? `http://localhost:${port}` : `https://${jwtAudience}`;
}
