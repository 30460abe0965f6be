import { siteOrigin } from "../../api/config/siteOrigin";
import { isClientOffline } from "../../api/cosmetics/catalogCache";
import { pageOrigin } from "../../foundation/page/pageOrigin";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { isLocalAppOrigin, staticAssetBaseUrl } from "../../foundation/staticAssetUrls";

/** Where the map files are loaded from first. The phone app has some of its own for lonely days. */
export function mapsBaseUrl(): string {
  if (isLocalAppOrigin() && isClientOffline()) return `${pageOrigin()}/maps`;
  const host = staticAssetBaseUrl() ?? (isAppMode() ? siteOrigin() : "");
  return `${host}/maps`;
}
