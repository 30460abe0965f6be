const images = new Map<string, HTMLImageElement>();

/** Loads images before they are needed. The references keep them in the browser's memory. */
export function preloadImages(urls: readonly string[]): void {
  for (const url of urls) {
    if (images.has(url)) continue;
    const image = new Image();
    image.src = url;
    images.set(url, image);
  }
}
