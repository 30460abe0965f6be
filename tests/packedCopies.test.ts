/*
 * Checks that each packed file in the folder of built assets unpacks to exactly the bytes of its
 * neighbour without the ending. The list of copies must not be empty, because a build without any
 * would otherwise pass.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { gunzipSync } from "node:zlib";
import { expect, inject, test } from "vitest";

test("the packed copies of scripts and style sheets have the same content", () => {
  const folder = join(inject("builtPages"), "assets");
  const copies = readdirSync(folder).filter((file) => file.endsWith(".gz"));
  const different = copies.filter((copy) => {
    const original = readFileSync(join(folder, copy.slice(0, -".gz".length)));
    return !gunzipSync(readFileSync(join(folder, copy))).equals(original);
  });
  expect(copies).not.toEqual([]);
  expect(different).toEqual([]);
});
