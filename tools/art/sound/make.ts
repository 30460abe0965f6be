import { join } from "node:path";
import { projectRoot } from "../kit/files";
import { writeEffects } from "./effects/writeEffects";
import { writeMusic } from "./music/writeMusic";

/** Makes every sound of the game. */
export function make(): void {
  writeEffects(join(projectRoot, "public/sounds/effects"));
  // The music is bundled with the page, which gives each track a name that changes with it.
  writeMusic(join(projectRoot, "src/client/hud/audio/music"));
}
