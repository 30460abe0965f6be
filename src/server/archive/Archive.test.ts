/*
 * Checks the archive's daily space limits and that a record survives being read in chunks.
 */
import { randomBytes, randomUUID } from "node:crypto";
import { buffer } from "node:stream/consumers";
import { expect, test } from "vitest";
import { databases } from "../testing/databases";
import { openTestServer } from "../testing/openTestServer";

test.each(databases)("a refused record takes no space on $database", async (one) => {
  const { archive } = (await openTestServer({}, {}, one.serverOptions())).backend;
  const megabyte = 1024 * 1024;
  const reserve = (part: string, megabytes: number) =>
    archive.reserveSpace(`2001:db8:1:${part}`, megabytes * megabyte);
  for (const part of ["100", "200", "300", "400"]) expect(await reserve(part, 199)).toBe(true);
  // The four networks hold 796 MB of a shared 800, so 5 more do not fit. If refusals kept
  // anything, 50 of them would fill the 200 MB of this network, and the 4 below would fail.
  for (let i = 0; i < 50; i++) expect(await reserve("500", 5)).toBe(false);
  expect(await reserve("500", 4)).toBe(true);
  // Guests of more than 25 addresses have no space left. Accounts have their own.
  for (let i = 0; i < 30; i++) await archive.reserveSpace(`1.1.1.${i}`, 190 * megabyte);
  // 800 MB and 22 times 190 make 4980 of the 5000 for all guests.
  expect(await archive.reserveSpace("2.2.2.2", 190 * megabyte)).toBe(false);
  expect(await archive.reserveSpace(randomUUID(), 190 * megabyte)).toBe(true);
});

test.each(databases)("long records are complete on $database", async ({ serverOptions }) => {
  const { archive } = (await openTestServer({}, {}, serverOptions())).backend;
  // Needs four chunks of 64 kB, the last one partly filled.
  const record = randomBytes(200_000);
  await archive.add("OldFoxes", record, "DEV");
  const read = await archive.read("OldFoxes");
  expect(read && (await buffer(read)).equals(record)).toBe(true);
  expect(await archive.read("NewFoxes")).toBeUndefined();
});
