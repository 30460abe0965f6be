/*
 * Prefetches sets of maps and tells whether the multiplayer maps are stored. There are two
 * separate answers: `isMapPackComplete` looks for the files in the store, while the marker is a
 * version text in local storage that callers set after a successful download.
 */
import { GameMapType, mapDirectory, multiplayerMaps } from "../../../protocol/maps";
import { localStore } from "../../foundation/storage";
import { hasCachedMapFiles, hasMapStore } from "../../session/stores/mapStore";
import {
  type MapPrefetchProgress,
  PREFETCH_MAP_FILES,
  type PrefetchOptions,
  prefetchMaps,
} from "../../session/stores/prefetchMap";

type OnProgress = (progress: MapPrefetchProgress) => void;

const markerKey = "quellmark.essentialMapPack";
/**
 * A marker with any other version counts as missing, so changing this text invalidates the markers
 * of earlier versions.
 */
const ESSENTIAL_MAP_PACK_VERSION = "essential-v3";

const ESSENTIAL_MAPS: readonly GameMapType[] = [
  GameMapType.World,
  GameMapType.Europe,
  GameMapType.Mena,
  GameMapType.NorthAmerica,
  GameMapType.Oceania,
];

/**
 * Takes the fixed list above, not the multiplayer maps that `isMapPackComplete` checks.
 */
export function prefetchEssentialMaps(onProgress?: OnProgress): Promise<void> {
  return prefetchMaps(ESSENTIAL_MAPS, onProgress);
}

/** Stores all maps of multiplayer matches. */
export function prefetchMapPack(onProgress?: OnProgress, options?: PrefetchOptions): Promise<void> {
  return prefetchMaps(multiplayerMaps(), onProgress, options);
}

export async function isMapPackComplete(): Promise<boolean> {
  if (!hasMapStore()) return false;
  for (const map of multiplayerMaps()) {
    // One missing file is enough: the check stops at the first incomplete map.
    if (!(await hasCachedMapFiles(mapDirectory(map), PREFETCH_MAP_FILES))) return false;
  }
  return true;
}

export function hasMapPackMarker(): boolean {
  return localStore.get(markerKey) === ESSENTIAL_MAP_PACK_VERSION;
}

export function markEssentialMapPackPresent(): void {
  localStore.set(markerKey, ESSENTIAL_MAP_PACK_VERSION);
}
