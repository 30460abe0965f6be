import { existsSync, readdirSync } from "node:fs";

/**
 * Makes the pictures and sounds of the game: all of them, or the families named.
 * A family is a folder beside this file whose `make.ts` exports `make()`.
 */
const here = new URL("./", import.meta.url);
const families = readdirSync(here).filter((name) => existsSync(new URL(`${name}/make.ts`, here)));
const wanted = process.argv.length > 2 ? process.argv.slice(2) : families;

for (const family of wanted) {
  if (!families.includes(family)) {
    throw new Error(`No family "${family}"; there are ${families.join(", ")}`);
  }
  const started = performance.now();
  const maker: { make(): unknown } = await import(new URL(`${family}/make.ts`, here).href);
  await maker.make();
  console.log(`${family}: made in ${Math.round(performance.now() - started)} ms`);
}
