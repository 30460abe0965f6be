import type { Sprite } from "./colorizeSprite";

/**
 * Puts every picture into `sprites` as it arrives. One that fails stays missing; the log says so.
 * Completes with the last of them and answers whether all came.
 */
export async function loadSprites<Key extends string>(
  urls: ReadonlyMap<Key, string>,
  sprites: Map<Key, Sprite>,
): Promise<boolean> {
  const arrived = await Promise.all(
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
  return arrived.every(Boolean);
}

export async function loadSprite(url: string): Promise<Sprite> {
  const image = new Image();
  // The pixels of another host's picture can be read only if it was asked for without cookies.
  image.crossOrigin = "anonymous";
  image.src = url;
  await image.decode();
  // The key colours have to arrive exactly as they were painted.
  return createImageBitmap(image, { colorSpaceConversion: "none" });
}
