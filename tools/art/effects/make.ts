/*
 * Draws every effect sheet and saves it as a PNG image. The sheets are handled one after another,
 * so a save that fails ends the run and leaves the later ones unwritten.
 */
import { save } from "../kit/files";
import { conquest } from "./conquest";
import { buildingExplosion, miniExplosion, nuke, samExplosion, unitExplosion } from "./explosions";
import { drawSheet, type Sheet } from "./Sheet";
import { sinkingShip } from "./sinkingShip";
import { dustPuff, miniBigSmoke, miniFire, miniSmoke, miniSmokeAndFire } from "./smallEffects";

/**
 * Each key becomes the file name, so renaming one changes the path of the image.
 */
const sheets: Record<string, Sheet> = {
  MiniFire: miniFire,
  MiniSmoke: miniSmoke,
  MiniBigSmoke: miniBigSmoke,
  MiniSmokeAndFire: miniSmokeAndFire,
  MiniExplosion: miniExplosion,
  Dust: dustPuff,
  UnitExplosion: unitExplosion,
  BuildingExplosion: buildingExplosion,
  SinkingShip: sinkingShip,
  Nuke: nuke,
  SAMExplosion: samExplosion,
  Conquest: conquest,
};

export async function make(): Promise<void> {
  for (const [name, sheet] of Object.entries(sheets)) {
    await save(`src/client/render/effectSheets/${name}.png`, await drawSheet(sheet).png());
  }
}
