import { PixelCanvas } from "../kit/PixelCanvas";

/** An animation, as a picture with all frames side by side. */
export interface Sheet {
  width: number;
  height: number;
  frames: number;
  /** Draws one frame. `progress` is 0 for the first frame and 1 for the last. */
  paint(canvas: PixelCanvas, frame: number, progress: number): void;
}

/** Draws each frame on its own canvas, so that it can't overlap the next frame. */
export function drawSheet({ width, height, frames, paint }: Sheet): PixelCanvas {
  const sheet = new PixelCanvas(width * frames, height);
  for (let frame = 0; frame < frames; frame++) {
    const canvas = new PixelCanvas(width, height);
    paint(canvas, frame, frame / (frames - 1));
    sheet.draw(canvas, frame * width, 0);
  }
  return sheet;
}
