import { randomBytes } from "node:crypto";
import { buffer } from "node:stream/consumers";
import { expect, test } from "vitest";
import { databases } from "../testing/databases";
import { openTestServer } from "../testing/openTestServer";

test.each(databases)("long records are complete on $database", async ({ serverOptions }) => {
  const { archive } = (await openTestServer({}, {}, serverOptions())).backend;
  const record = randomBytes(200_000);
  await archive.add("OldFoxes", record, "DEV");
  const read = await archive.read("OldFoxes");
  expect(read && (await buffer(read)).equals(record)).toBe(true);
  expect(await archive.read("NewFoxes")).toBeUndefined();
});
