/*
 * Compares the page elements of `index.html` with the table in `pages`, as sorted lists of tag and
 * id.
 */
import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { pages, pageTags } from "./pages";

test("index.html contains an element for each page, and no others", () => {
  const indexHtml = readFileSync("index.html", "utf8");
  // Finds only elements whose tag name is followed directly by `id` and then `inline`.
  const elements = [...indexHtml.matchAll(/<([\w-]+)\s+id="([\w-]+)"\s+inline\b/g)];
  const found = elements.map(([, tag, id]) => `${tag} ${id}`);
  // Pages without an id add nothing to the list.
  const expected = pageTags.flatMap((tag) => (pages[tag].id ? `${tag} ${pages[tag].id}` : []));
  expect(found.sort()).toEqual(expected.sort());
});
