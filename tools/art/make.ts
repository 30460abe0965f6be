import { existsSync, readdirSync } from "node:fs";
import { InputError, runProgram } from "../commandLine";

/**
 * Creates the pictures and sounds of the game: all groups, or those named as arguments. A group
 * is a folder beside this file with a `make.ts` that exports `make()`.
 */
const here = new URL("./", import.meta.url);

await runProgram(async () => {
  const groups = readdirSync(here).filter((name) => existsSync(new URL(`${name}/make.ts`, here)));
  const wanted = process.argv.slice(2);
  const unknown = wanted.find((name) => !groups.includes(name));
  if (unknown !== undefined) {
    throw new InputError(`Unknown group "${unknown}". The groups are: ${groups.join(", ")}`);
  }
  for (const group of wanted.length > 0 ? wanted : groups) {
    const started = performance.now();
    const maker: { make(): unknown } = await import(new URL(`${group}/make.ts`, here).href);
    await maker.make();
    console.log(`${group}: made in ${Math.round(performance.now() - started)} ms`);
  }
});
