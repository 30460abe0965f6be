/*
 * Writes the profile icons as separate SVG files, one after another.
 */
import { save } from "../kit/files";
import { profileIcons } from "./badges";

export async function make(): Promise<void> {
  for (const [name, svg] of Object.entries(profileIcons)) {
    await save(`public/images/profile/${name}.svg`, svg);
  }
}
