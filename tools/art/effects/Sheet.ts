import { PixelCanvas } from "../kit/PixelCanvas";

/** An animation as the game loads it: frames of one size in a row. */
export interface Sheet {
  width: number;
  height: number;
  frames: number;
  /** Paints one frame; `progress` runs from 0 at the first frame to 1 at the last. */
  paint(canvas: PixelCanvas, frame: number, progress: number): void;
}

/** Every frame gets its own canvas, so nothing can spill into its neighbour. */
export function drawSheet({ width, height, frames, paint }: Sheet): PixelCanvas {
  const sheet = new PixelCanvas(width * frames, height);
  for (let frame = 0; frame < frames; frame++) {
    const canvas = new PixelCanvas(width, height);
    paint(canvas, frame, frame / (frames - 1));
    sheet.draw(canvas, frame * width, 0);
  }
  return sheet;
}
