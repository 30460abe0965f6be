import { wait } from "../../foundation/wait";
import type { Sprite } from "./colorizeSprite";

/** The waits before each new try to load a sprite. */
const retryWaitsMs = [1000, 2000, 4000, 8000, 15_000, 30_000];

/**
 * Adds each image to `sprites` as soon as it is loaded, and logs an error for those that fail.
 * Returns whether all images were loaded.
 */
export async function loadSprites<Key extends string>(
  urls: ReadonlyMap<Key, string>,
  sprites: Map<Key, Sprite>,
): Promise<boolean> {
  const loaded = await Promise.all(
    Array.from(urls, async ([key, url]) => {
      try {
        sprites.set(key, await loadSprite(url));
        return true;
      } catch (error) {
        console.error(`Failed to load sprite for ${key}:`, error);
        return false;
      }
    }),
  );
  return loaded.every(Boolean);
}

/**
 * Tries again for a minute. If the connection is broken when a match begins, its ships and bombs
 * would otherwise stay invisible.
 */
export async function loadSprite(url: string): Promise<Sprite> {
  for (const waitMs of retryWaitsMs) {
    try {
      return await requestSprite(url);
    } catch {
      await wait(waitMs);
    }
  }
  return requestSprite(url);
}

async function requestSprite(url: string): Promise<Sprite> {
  const image = new Image();
  // The pixels of an image from another host can be read only if it was requested without cookies.
  image.crossOrigin = "anonymous";
  image.src = url;
  await image.decode();
  // `colorizeSprite` looks for exact greys, which a colour conversion would change.
  return createImageBitmap(image, { colorSpaceConversion: "none" });
}
