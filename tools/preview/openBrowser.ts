/*
 * Starts the installed Chromium through playwright-core: a CHROMIUM_PATH that is not empty goes
 * first, then a search for the usual program names, and finding neither throws an `InputError`.
 */
import { type Browser, chromium } from "playwright-core";
import { findProgram } from "../../tests/programs";
import { InputError } from "../commandLine";

/** Opens the Chromium that is installed on this machine. */
export function openBrowser(): Promise<Browser> {
  const executablePath =
    process.env.CHROMIUM_PATH ||
    findProgram({
      names: ["chromium", "chromium-browser", "google-chrome"],
      debianPackage: "chromium",
    });
  if (!executablePath) {
    throw new InputError("Chromium was not found. Set CHROMIUM_PATH to its path.");
  }
  return chromium.launch({ executablePath });
}
