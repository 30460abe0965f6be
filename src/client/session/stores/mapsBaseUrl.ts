import { siteOrigin } from "../../api/config/siteOrigin";
import { isClientOffline } from "../../api/cosmetics/catalogCache";
import { pageOrigin } from "../../foundation/page/pageOrigin";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { isLocalAppOrigin, staticAssetBaseUrl } from "../../foundation/staticAssetUrls";

/** The base URL of map files. Without a network, the phone app uses the maps that it contains. */
export function mapsBaseUrl(): string {
  if (isLocalAppOrigin() && isClientOffline()) return `${pageOrigin()}/maps`;
  const host = staticAssetBaseUrl() ?? (isAppMode() ? siteOrigin() : "");
  return `${host}/maps`;
}
