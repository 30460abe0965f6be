import { existsSync, readdirSync } from "node:fs";
import { InputError, runProgram } from "../commandLine";

/**
 * Makes the pictures and sounds of the game: all of them, or the families named.
 * A family is a folder beside this file whose `make.ts` exports `make()`.
 */
const here = new URL("./", import.meta.url);

await runProgram(async () => {
  const families = readdirSync(here).filter((name) => existsSync(new URL(`${name}/make.ts`, here)));
  const wanted = process.argv.slice(2);
  const unknown = wanted.find((name) => !families.includes(name));
  if (unknown !== undefined) {
    throw new InputError(`No family "${unknown}"; there are ${families.join(", ")}`);
  }
  for (const family of wanted.length > 0 ? wanted : families) {
    const started = performance.now();
    const maker: { make(): unknown } = await import(new URL(`${family}/make.ts`, here).href);
    await maker.make();
    console.log(`${family}: made in ${Math.round(performance.now() - started)} ms`);
  }
});
