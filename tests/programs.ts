import { spawnSync } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

/** A program that some tests run, and that does not come with Node. */
export interface NeededProgram {
  /** Its possible names. One of them is enough. */
  names: readonly string[];
  /** The Debian package that contains the program. */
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
 * The path of a program, which is installed first if it is missing and this process may do so.
 * Otherwise null, and the tests of the program are skipped with a warning. Where nobody reads
 * warnings (CI=true), it throws an error instead.
 */
export function findProgram({ names, debianPackage }: NeededProgram): string | null {
  const found = findOnPath(names) ?? (installPackages([debianPackage]) ? findOnPath(names) : null);
  if (found) return found;
  const advice = `Some tests need ${names[0]}: install the package ${debianPackage}.`;
  if (process.env.CI === "true") throw new Error(advice);
  // Not `console.warn`: the test runner hides the console of test files that pass.
  process.stderr.write(`${advice}\n`);
  return null;
}

/** Installs all missing programs with one command, which is faster than one by one. */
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
  // The timeout is for another test file that is installing a package at the same time.
  const apt = (...args: string[]) =>
    spawnSync("apt-get", ["-qq", "-o", "DPkg::Lock::Timeout=300", ...args], {
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
    }).status === 0;
  const install = () => apt("install", "-y", "--no-install-recommends", ...names);
  return install() || (apt("update") && install());
}
