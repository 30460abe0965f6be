/*
 * Looks for each catalogue icon as an SVG file, with paths relative to the working directory.
 */
import { existsSync } from "node:fs";
import { expect, it } from "vitest";
import { buildCatalogue } from "./buildCatalogue";

it("names only pictures that exist", () => {
  const pictures = Object.values(buildCatalogue).map(({ icon }) => `public/images/${icon}.svg`);
  expect(pictures.filter((file) => !existsSync(file))).toEqual([]);
});
