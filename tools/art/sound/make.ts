import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { writeEffects } from "./effects/writeEffects";
import { writeMusic } from "./music/writeMusic";

const root = join(import.meta.dirname, "../../..");

/** Makes every sound of the game. */
export function make(): void {
  writeEffects(join(root, "public/sounds/effects"));
  // The music is bundled with the page, which gives each track a name that changes with it.
  writeMusic(join(root, "src/client/hud/audio/music"));
}

if (process.argv[1] === fileURLToPath(import.meta.url)) make();
