import { spawnSync } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

/** A program that tests run, besides Node. */
export interface NeededProgram {
  /** Any one of these will do. */
  names: readonly string[];
  /** The Debian package that brings it. */
  debianPackage: string;
}

export const programs = {
  chromium: {
    names: ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"],
    debianPackage: "chromium",
  },
  firefox: { names: ["firefox", "firefox-esr"], debianPackage: "firefox-esr" },
  webKit: { names: ["WebKitWebDriver"], debianPackage: "webkit2gtk-driver" },
  display: { names: ["Xvfb"], debianPackage: "xvfb" },
  spiderMonkey: { names: ["js102"], debianPackage: "libmozjs-102-dev" },
  javaScriptCore: { names: ["jsc"], debianPackage: "libjavascriptcoregtk-4.0-bin" },
} satisfies Record<string, NeededProgram>;

/**
 * The path of a program, which is installed first where that is allowed. Null if there is
 * none: its tests are then skipped with a line that says so, except where nobody would notice.
 */
export function findProgram({ names, debianPackage }: NeededProgram): string | null {
  const found = findOnPath(names) ?? (installPackages([debianPackage]) ? findOnPath(names) : null);
  if (found) return found;
  const advice = `Some tests need ${names[0]}: install the package ${debianPackage}.`;
  if (process.env.CI === "true") throw new Error(advice);
  // The runner hides what the console says in a file that does not fail.
  process.stderr.write(`${advice}\n`);
  return null;
}

/** All at once is quicker than one after the other. */
export function installMissing(wanted: readonly NeededProgram[]): boolean {
  const missing = wanted.filter(({ names }) => findOnPath(names) === null);
  return missing.length === 0 || installPackages(missing.map((one) => one.debianPackage));
}

export function findOnPath(names: readonly string[]): string | null {
  const folders = (process.env.PATH ?? "").split(delimiter);
  const places = folders.flatMap((folder) => names.map((name) => join(folder, name)));
  return places.find(isExecutable) ?? null;
}

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

function installPackages(names: readonly string[]): boolean {
  if (process.getuid?.() !== 0 || findOnPath(["apt-get"]) === null) return false;
  // Another test file may be installing something too.
  const apt = (...args: string[]) =>
    spawnSync("apt-get", ["-qq", "-o", "DPkg::Lock::Timeout=300", ...args], {
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
    }).status === 0;
  const install = () => apt("install", "-y", "--no-install-recommends", ...names);
  return install() || (apt("update") && install());
}
