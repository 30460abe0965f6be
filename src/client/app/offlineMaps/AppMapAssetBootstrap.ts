/*
 * Fills the map store of the phone app and reports the progress in a banner. The store is checked
 * before the download and again after it, and the marker is set only when a check finds all maps.
 * A failed download is logged and shown instead of thrown, and sets no marker.
 */
import { isClientOffline } from "../../api/cosmetics/catalogCache";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { isLocalAppOrigin } from "../../foundation/staticAssetUrls";
import { translate } from "../../foundation/text/translate";
import { hasMapStore } from "../../session/stores/mapStore";
import { hideMapDownloadBanner, showMapDownloadBanner } from "./mapDownloadBanner";
import {
  hasMapPackMarker,
  isMapPackComplete,
  markEssentialMapPackPresent,
  prefetchMapPack,
} from "./mapPack";

/** Stores all maps in the phone app when it first starts, so that it can be played offline. */
export async function AppMapAssetBootstrap(): Promise<void> {
  if (!isAppMode() || !isLocalAppOrigin() || isClientOffline() || !hasMapStore()) return;
  if (await isMapPackComplete()) {
    // The files decide, not the marker: a full store without a marker gets one, and a marker
    // without the files doesn't prevent the download.
    if (!hasMapPackMarker()) markEssentialMapPackPresent();
    return;
  }
  globalThis.__APP_MAP_BOOTSTRAP_ACTIVE__ = true;
  showMapDownloadBanner(translate("map_prefetch.app_boot_downloading"));
  try {
    await prefetchMapPack(
      ({ done, total }) =>
        showMapDownloadBanner(translate("map_prefetch.app_boot_progress", { done, total })),
      { retries: 3 },
    );
    // `prefetchMapPack` also succeeds when it was cancelled or the store is full.
    if (!(await isMapPackComplete())) throw new Error("Some maps are not stored");
    markEssentialMapPackPresent();
    showMapDownloadBanner(translate("map_prefetch.app_boot_complete"));
    // The banner stays for a moment so that it can be read, while `finally` clears the flag at
    // once.
    setTimeout(hideMapDownloadBanner, 1500);
  } catch (error) {
    console.warn("[AppMapAssetBootstrap] essential map pack failed", error);
    showMapDownloadBanner(translate("map_prefetch.app_boot_failed"));
    setTimeout(hideMapDownloadBanner, 4000);
  } finally {
    globalThis.__APP_MAP_BOOTSTRAP_ACTIVE__ = false;
  }
}
