/*
 * Checks how Uploads shares its memory: who has to make room when the total runs out, and when a
 * single body is too large.
 */
import { PassThrough, Readable } from "node:stream";
import { setImmediate as nextRound } from "node:timers/promises";
import { expect, test } from "vitest";
import { Uploads } from "./Uploads";

test("the oldest uploads of the busiest IP address make room, except over slow lines", async () => {
  const uploads = new Uploads(1000);
  let startReading = () => {};
  const isReading = new Promise<void>((resolve) => {
    startReading = resolve;
  });
  /** Sends the bytes, but does not end the upload. */
  const begin = async (ipAddress: string, bytes = 8_000_000) => {
    const stream = new PassThrough();
    const answer = uploads
      .receive(stream, ipAddress, async (takeBody) => {
        // Holds every body back, so that all of them count at the same time.
        await isReading;
        return takeBody().length;
      })
      .catch(({ status }) => status);
    stream.write(Buffer.alloc(bytes));
    // Lets the chunk reach Uploads before the next upload begins, which fixes their order by age.
    await nextRound();
    return { stream, answer };
  };
  const begun = [await begin("other"), await begin("a", 1_000_000)];
  // The total is 134,217,728 bytes, and 9 million are in use. Fifteen of these make 129 million;
  // the sixteenth, the seventeenth and the one after the loop each exceed the total, so uploads 2,
  // 3 and 4 go.
  for (let i = 0; i < 17; i++) begun.push(await begin("a"));
  // A complete body takes as much memory until it is read.
  begun[4].stream.end();
  begun.push(await begin("a"));
  for (const { stream } of begun) stream.end();
  startReading();
  const answers = await Promise.all(begun.map(({ answer }) => answer));
  expect(answers.slice(0, 6)).toEqual([8_000_000, 1_000_000, 503, 503, 503, 8_000_000]);
  expect(answers.slice(6)).not.toContain(503);
});

test.each([
  { pieces: 1, bytes: 9_000_000 },
  { pieces: 20_000, bytes: 1 },
])("a body with $pieces times $bytes bytes takes too much memory", async ({ pieces, bytes }) => {
  // The second case holds only 20,000 bytes, so it is refused only if each piece counts for more
  // than its length.
  const stream = Readable.from(Array(pieces).fill(Buffer.alloc(bytes)));
  const answer = new Uploads(1000).receive(stream, "a", async (takeBody) => takeBody());
  await expect(answer).rejects.toMatchObject({ status: 413 });
});
