/*
 * Draws each text in `unitSprites` with the colours of `unitPalette` and saves it as a PNG named
 * after its key.
 */
import { save } from "../kit/files";
import { PixelCanvas } from "../kit/PixelCanvas";
import { unitPalette, unitSprites } from "./unitSprites";

export async function make(): Promise<void> {
  for (const [name, drawing] of Object.entries(unitSprites)) {
    await save(
      `public/sprites/${name}.png`,
      await PixelCanvas.fromText(drawing, unitPalette).png(),
    );
  }
}
