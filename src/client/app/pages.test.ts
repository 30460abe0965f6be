import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { pages, pageTags } from "./pages";

test("the site has a place for every page, and no other", () => {
  const site = readFileSync("index.html", "utf8");
  const places = [...site.matchAll(/<([\w-]+)\s+id="([\w-]+)"\s+inline\b/g)];
  const kept = places.map(([, tag, id]) => `${tag} ${id}`);
  const named = pageTags.flatMap((tag) => (pages[tag].id ? `${tag} ${pages[tag].id}` : []));
  expect(kept.sort()).toEqual(named.sort());
});
