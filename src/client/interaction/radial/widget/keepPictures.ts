const pictures = new Map<string, HTMLImageElement>();

/** Loads pictures ahead, and holds them, so that the browser can show them at once. */
export function keepPictures(addresses: readonly string[]): void {
  for (const address of addresses) {
    if (pictures.has(address)) continue;
    const picture = new Image();
    picture.src = address;
    pictures.set(address, picture);
  }
}
