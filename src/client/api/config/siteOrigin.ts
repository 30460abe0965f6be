import { pageOrigin } from "../../foundation/page/pageOrigin";
import { getRuntimeAuthConfig, isAppMode } from "../../foundation/page/runtimeConfig";
import { trimTrailingSlash } from "../../foundation/staticAssetUrls";
import { configState } from "./configState";

/** The origin of the web site. The phone app's page has another origin: the phone itself. */
export function siteOrigin(): string {
  if (!isAppMode()) return pageOrigin();
  const config = getRuntimeAuthConfig();
  const base = config?.webBase || config?.apiBase || originOfAudience() || configState.apiIssuer;
  return base ? trimTrailingSlash(base) : pageOrigin();
}

/** The audience of the tokens is the site's host name. */
function originOfAudience(): string | null {
  const { jwtAudience, port = 3000 } = getRuntimeAuthConfig() ?? {};
  if (!jwtAudience) return null;
  return jwtAudience === "localhost" ? `http://localhost:${port}` : `https://${jwtAudience}`;
}
