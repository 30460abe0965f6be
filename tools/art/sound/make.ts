import { join } from "node:path";
import { projectRoot } from "../kit/files";
import { writeEffects } from "./effects/writeEffects";
import { writeMusic } from "./music/writeMusic";

export function make(): void {
  writeEffects(join(projectRoot, "public/sounds/effects"));
  // Music belongs to the page's code: the build adds a hash of the content to each file name.
  writeMusic(join(projectRoot, "src/client/hud/audio/music"));
}
