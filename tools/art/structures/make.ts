/*
 * Saves every structure icon and every building as a PNG file, one after the other. The keys of
 * both records become file names, so renaming a key moves its picture.
 */
import { save } from "../kit/files";
import { PixelCanvas } from "../kit/PixelCanvas";
import { buildings } from "./buildings";
import { structureIcons } from "./structureIcons";

export async function make(): Promise<void> {
  for (const [name, drawing] of Object.entries(structureIcons)) {
    const icon = PixelCanvas.fromText(drawing, { X: "#ffffff" });
    await save(`public/images/${name}.png`, await icon.png());
  }
  for (const [name, picture] of Object.entries(buildings)) {
    await save(`public/images/buildings/${name}.png`, await picture.png());
  }
}
