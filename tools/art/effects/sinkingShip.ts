/*
 * Paints a warship that tilts and goes down behind a fixed waterline, with foam that turns into a
 * widening ring. The hull is copied column by column from a sprite that is parsed once on import,
 * and each frame computes its position anew.
 */
import { PixelCanvas } from "../kit/PixelCanvas";
import { unitPalette, unitSprites } from "../sprites/unitSprites";
import type { Sheet } from "./Sheet";

const ship = PixelCanvas.fromText(unitSprites.warship, unitPalette);
const waterline = 11;
const foam = ["#ffffff", "#d7ecfa", "#a9d0ea"];

/** The ship tilts and sinks. Rings remain on the water. */
export const sinkingShip: Sheet = {
  width: 16,
  height: 14,
  frames: 14,
  paint(canvas, frame) {
    const sunk = Math.max(0, frame - 1) * 1.05;
    const tilt = Math.min(0.55, frame * 0.07);
    for (let x = 0; x < ship.width; x++) {
      // Column 5 is the pivot. In frame 5, column 9 drops by 4.2 + 4 * 0.35 = 5.6, so 6 rows.
      const drop = Math.round(sunk + (x - 5) * tilt);
      for (let y = 0; y < ship.height; y++) {
        const row = y + 1 + drop;
        // Pixels below the waterline are skipped, which makes the ship disappear into the water.
        if (ship.isClear(x, y) || row > waterline) continue;
        canvas.set(x + 2, row, ship.colourAt(x, y));
      }
    }
    const colour = foam[Math.min(2, Math.floor(Math.max(0, frame - 6) / 3))];
    if (frame < 9) {
      for (let x = 2; x <= 12; x++) {
        if ((x + frame) % 4 !== 0)
          canvas.set(x, x > 3 && x < 11 ? waterline + 1 : waterline, colour);
      }
      return;
    }
    const reach = frame - 7;
    for (let x = -reach; x <= reach; x++) {
      const side = Math.abs(x) === reach;
      if (side) canvas.set(7 + x, waterline, colour);
      else if ((x + frame) % 3 !== 0) {
        canvas.set(7 + x, waterline + 1, colour);
        if (frame > 10) canvas.set(7 - x, waterline - 1, colour);
      }
    }
  },
};
