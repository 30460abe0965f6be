/*
 * Recolours a sprite on the first request for its key and hands out the same canvas afterwards,
 * until it is evicted as the least recently used.
 */
import { LruCache } from "./LruCache";

/** Keeps recoloured sprites, as many as `cacheSize` allows at the moment. */
export class ColoredSpriteCache {
  private sprites = new LruCache<string, HTMLCanvasElement>(0);

  constructor(private readonly cacheSize: () => number) {}

  get(key: string, colorize: () => HTMLCanvasElement): HTMLCanvasElement {
    const maxSize = this.cacheSize();
    // A changed limit starts an empty cache, so sprites are recoloured again on demand.
    if (maxSize !== this.sprites.maxSize) this.sprites = new LruCache(maxSize);

    const known = this.sprites.get(key);
    if (known) return known;
    const sprite = colorize();
    this.sprites.set(key, sprite);
    return sprite;
  }

  clear(): void {
    this.sprites.clear();
  }
}
