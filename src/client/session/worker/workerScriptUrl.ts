import scriptUrl from "../../../simulation/match/worker/browserWorker.ts?worker&url";
import { pageOrigin } from "../../foundation/page/pageOrigin";
import { staticAssetFallbackUrl } from "../../foundation/staticAssets";
import { staticAssetBaseUrl } from "../../foundation/staticAssetUrls";

/**
 * The script of the simulation's thread. It never comes from the content host, and never
 * from another origin than the page: a browser starts no worker from there.
 */
export function workerScriptUrl(): string {
  const ownUrl = new URL(scriptUrl, import.meta.url);
  const url = staticAssetBaseUrl()
    ? new URL(staticAssetFallbackUrl(ownUrl.pathname + ownUrl.search))
    : ownUrl;
  return url.origin === pageOrigin() ? url.href : pageOrigin() + url.pathname + url.search;
}
