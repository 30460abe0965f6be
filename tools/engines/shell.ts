/** Functions that most engines' shells have, under different names. */
interface ReadFile {
  (path: string): string;
  (path: string, mode: "binary"): Uint8Array;
}

/**
 * Everything is optional, because each shell offers only some of these. The functions below take
 * the first that exists.
 */
interface Shell {
  print?(text: string): void;
  readFile?: ReadFile;
  os?: { file: { readFile: ReadFile } };
  scriptArgs?: string[];
  arguments?: string[];
}

const shell: Shell = globalThis as object;
/**
 * Taken when the module loads, before `stopConsoleAndClock` swaps the console for a silent one.
 * Otherwise `print` would write nothing in Node.
 */
const writeLine = globalThis.console?.log;

/**
 * `process` comes last, so that shells without it never reach that name and fail.
 */
const commandLine = shell.scriptArgs ?? shell.arguments ?? process.argv;

/** The path of the file with the program's job. */
export const jobFile = commandLine[commandLine.length - 1];

export function print(text: string): void {
  if (shell.print) shell.print(text);
  else writeLine(text);
}

export function readText(path: string): string {
  return readFile()(path);
}

export function readBytes(path: string): Uint8Array<ArrayBuffer> {
  // Copies the bytes into an array with a buffer of its own, which starts at offset 0.
  return new Uint8Array(readFile()(path, "binary"));
}

function readFile(): ReadFile {
  return shell.readFile ?? shell.os?.file.readFile ?? readFileInNode;
}

function readFileInNode(path: string): string;
function readFileInNode(path: string, mode: "binary"): Uint8Array;
function readFileInNode(path: string, mode?: "binary"): string | Uint8Array {
  // Fetched at the time of the call, since an import of a Node module would keep this file from
  // loading in other shells.
  const { readFileSync } = process.getBuiltinModule("node:fs");
  return mode ? readFileSync(path) : readFileSync(path, "utf8");
}

/** Replaces both in every shell, since some have none. */
export function stopConsoleAndClock(): void {
  const silence = () => {};
  // A clock that stands still gives the same readings in every engine, so timing cannot influence
  // a run.
  Object.assign(globalThis, {
    console: { log: silence, info: silence, warn: silence, error: silence },
    performance: { now: () => 0 },
  });
}
