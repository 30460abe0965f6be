import { PassThrough } from "node:stream";
import { expect, test } from "vitest";
import { Uploads } from "./Uploads";

test("received bytes count for their IP address, and in total, until the upload is handled", async () => {
  const uploads = new Uploads(1000);
  /** Sends the bytes, but does not end the upload. */
  const begin = (ipAddress: string, bytes = 8_000_000) => {
    const stream = new PassThrough();
    const answer = uploads.receive(stream, ipAddress, async ({ length }) => length);
    stream.write(Buffer.alloc(bytes));
    return { answer, end: () => stream.end() };
  };
  const send = (ipAddress: string, bytes?: number) => {
    const { answer, end } = begin(ipAddress, bytes);
    end();
    return answer.catch(({ status }) => status);
  };
  for (let i = 0; i < 20; i++) begin("slow", 0);
  const [first] = Array.from({ length: 4 }, () => begin("a"));
  expect([await send("a"), await send("a", 1000), await send("b")]).toEqual([503, 1000, 8_000_000]);
  first.end();
  expect(await first.answer).toBe(8_000_000);
  expect(await send("a")).toBe(8_000_000);
  expect(await send("a", 9_000_000)).toBe(413);

  for (let i = 0; i < 13; i++) begin(`${i}`);
  expect([await send("b"), await send("b", 1000)]).toEqual([503, 1000]);
});
