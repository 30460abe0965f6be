import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { writeEffects } from "./effects/writeEffects";

const root = join(import.meta.dirname, "../../..");

/** Makes every sound of the game. */
export function make(): void {
  writeEffects(join(root, "public/sounds/effects"));
}

if (process.argv[1] === fileURLToPath(import.meta.url)) make();
