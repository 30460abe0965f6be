import scriptUrl from "../../../simulation/match/worker/browserWorker.ts?worker&url";
import { pageOrigin } from "../../foundation/page/pageOrigin";
import { staticAssetFallbackUrl } from "../../foundation/staticAssets";
import { staticAssetBaseUrl } from "../../foundation/staticAssetUrls";

/**
 * The URL of the worker's script. It must have the page's own origin, and not that of the content
 * host, because browsers refuse to start a worker from another origin.
 */
export function workerScriptUrl(): string {
  const ownUrl = new URL(scriptUrl, import.meta.url);
  const url = staticAssetBaseUrl()
    ? new URL(staticAssetFallbackUrl(ownUrl.pathname + ownUrl.search))
    : ownUrl;
  return url.origin === pageOrigin() ? url.href : pageOrigin() + url.pathname + url.search;
}
