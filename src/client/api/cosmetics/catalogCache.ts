import { cosmeticsCatalogHash, parseCosmeticsCatalog } from "../../../protocol/cosmetics/catalog";
import type { CosmeticsCatalog } from "../../../protocol/cosmetics/cosmetics";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { isBrowserOffline } from "../../foundation/platform/isBrowserOffline";
import { fetchStaticAsset } from "../../foundation/staticAssets";
import { getApiBase } from "../config/apiBase";
import { isOfflineServerConfig } from "../config/loadServerConfig";
import { nativeHttpFetch } from "../http/nativeHttpFetch";

let cosmetics: Promise<CosmeticsCatalog | null> | null = null;

if (typeof document !== "undefined") {
  document.addEventListener("network-recovered", () => {
    resetCosmeticsCache();
    void getCosmetics();
  });
}

/** Loaded once for all screens. If that fails, the result is null until the network is back. */
export function getCosmetics(): Promise<CosmeticsCatalog | null> {
  cosmetics ??= loadCosmetics();
  return cosmetics;
}

export function resetCosmeticsCache(): void {
  cosmetics = null;
}

/** A different hash means that the store has changed since the player's last visit. */
export async function getCosmeticsCatalogHash(): Promise<string | undefined> {
  const catalog = await getCosmetics();
  return catalog ? cosmeticsCatalogHash(catalog) : undefined;
}

export function isClientOffline(): boolean {
  return isBrowserOffline() || isOfflineServerConfig();
}

export function isAppOffline(): boolean {
  return isAppMode() && isClientOffline();
}

async function loadCosmetics(): Promise<CosmeticsCatalog | null> {
  // The app contains a copy. Without a network, a request to the service would only cost time.
  const packaged = isAppOffline() ? await loadLocalCosmetics() : null;
  return packaged ?? (await loadServiceCosmetics()) ?? loadLocalCosmetics();
}

async function loadServiceCosmetics(): Promise<CosmeticsCatalog | null> {
  try {
    // Joining a match waits for this request, so it needs a time limit in browsers, too.
    const response = await nativeHttpFetch(`${getApiBase()}/cosmetics.json`, { timeoutMs: 8000 });
    return await readCosmeticsResponse(response);
  } catch (error) {
    console.warn("API cosmetics fetch failed, trying bundled fallback:", error);
    return null;
  }
}

async function loadLocalCosmetics(): Promise<CosmeticsCatalog | null> {
  try {
    return await readCosmeticsResponse(await fetchStaticAsset("/cosmetics/cosmetics.json"));
  } catch (error) {
    console.error("Error getting bundled cosmetics:", error);
    return null;
  }
}

async function readCosmeticsResponse(response: Response): Promise<CosmeticsCatalog | null> {
  if (response.ok) return parseCosmeticsCatalog(await response.json());
  console.error(`HTTP error! status: ${response.status}`);
  return null;
}
