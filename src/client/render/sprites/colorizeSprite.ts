import type { Color } from "../../session/colors/Color";

/** A decoded image, which can be drawn without delay. */
export type Sprite = ImageBitmap | HTMLCanvasElement;

/** Returns a copy in which three exact greys are replaced by the given colours. */
export function colorizeSprite(
  sprite: Sprite,
  territory: Color,
  border: Color,
  highlight: Color,
): HTMLCanvasElement {
  const byGrey = new Map([
    [180, territory],
    [70, border],
    [130, highlight],
  ]);
  const canvas = document.createElement("canvas");
  canvas.width = sprite.width;
  canvas.height = sprite.height;
  const context = canvas.getContext("2d");
  if (!context) throw new Error("2D context not supported");

  context.drawImage(sprite, 0, 0);
  const image = context.getImageData(0, 0, canvas.width, canvas.height);
  const { data } = image;
  for (let i = 0; i < data.length; i += 4) {
    const isGrey = data[i] === data[i + 1] && data[i] === data[i + 2];
    const color = isGrey && byGrey.get(data[i]);
    if (!color) continue;
    data[i] = color.r;
    data[i + 1] = color.g;
    data[i + 2] = color.b;
  }
  context.putImageData(image, 0, 0);
  return canvas;
}
