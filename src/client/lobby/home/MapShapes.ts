import type { ReactiveController, ReactiveControllerHost } from "lit";
import type { GameMapType } from "../../../protocol/maps";
import type { MapManifest } from "../../../simulation/board/mapFiles";
import { isInGame } from "../../foundation/page/playerStatus";
import { cachedMapLoader } from "../../session/stores/cachedMapLoader";
import { prefetchMap } from "../../session/stores/prefetchMap";

/** Knows which maps are too long for a card, and prefetches the maps of open lobbies. */
export class MapShapes implements ReactiveController {
  private readonly aspectRatios = new Map<GameMapType, number>();
  private readonly loading = new Set<GameMapType>();
  private lastManifest: Promise<unknown> = Promise.resolve();
  private lastPrefetch = Promise.resolve();

  constructor(private readonly host: ReactiveControllerHost & Element) {
    host.addController(this);
  }

  hostConnected(): void {}

  /** Whether most of the map's picture would be cut off if it filled a card. */
  isElongated(map: GameMapType): boolean {
    const ratio = this.aspectRatios.get(map) ?? 1;
    return ratio > 4 || ratio < 0.25;
  }

  async load(map: GameMapType): Promise<void> {
    if (this.aspectRatios.has(map) || this.loading.has(map)) return;
    this.loading.add(map);
    this.prefetchInTurn(map);
    try {
      const { width, height } = (await this.readManifestInTurn(map)).map;
      if (width > 0 && height > 0) this.aspectRatios.set(map, width / height);
      this.host.requestUpdate();
    } catch (error) {
      console.error(`Failed to load manifest for ${map}`, error);
    } finally {
      this.loading.delete(map);
    }
  }

  /**
   * Loads one manifest after the other. A new server takes seconds to build each map, and the
   * player's own requests must not wait until all of them are built.
   */
  private readManifestInTurn(map: GameMapType): Promise<MapManifest> {
    const manifest = this.lastManifest.then(() => cachedMapLoader.getMapData(map).manifest());
    this.lastManifest = manifest.catch(() => {});
    return manifest;
  }

  /** Prefetches one map after the other, but none during a match. */
  private prefetchInTurn(map: GameMapType): void {
    const prefetch = () => (isInGame() ? undefined : prefetchMap(map));
    this.lastPrefetch = this.lastPrefetch.then(prefetch).catch(() => {});
  }
}
