import { type Browser, chromium } from "playwright-core";
import { findProgram } from "../../tests/programs";
import { InputError } from "../commandLine";

/** The Chromium of this machine. */
export function openBrowser(): Promise<Browser> {
  const executablePath =
    process.env.CHROMIUM_PATH ||
    findProgram({
      names: ["chromium", "chromium-browser", "google-chrome"],
      debianPackage: "chromium",
    });
  if (!executablePath) {
    throw new InputError("There is no Chromium. CHROMIUM_PATH tells where it is.");
  }
  return chromium.launch({ executablePath });
}
