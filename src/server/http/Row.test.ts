/*
 * Checks that the row shares the server's time fairly between lines and between the callers on a
 * line, that a full line makes room, and that a stream is read in pieces. The tests use a real row
 * and the real clock. Tasks therefore burn actual time, and the order in which they finish shows
 * whom the row has preferred.
 */
import { once } from "node:events";
import type { IncomingMessage } from "node:http";
import { PassThrough } from "node:stream";
import { expect, test, vi } from "vitest";
import type { Settings } from "../settings";
import { Caller, type Line } from "./Line";
import { Row } from "./Row";
import { readInTurn } from "./readInTurn";

function openRow(): (address: string) => Line {
  const row = new Row({ isBehindProxy: false } as Settings);
  return (remoteAddress) =>
    row.ipAddressOf({ headers: {}, socket: { remoteAddress } } as IncomingMessage);
}

/**
 * Blocks the thread on purpose. The row measures a task only until it waits for something, so a
 * timer would cost the caller almost nothing.
 */
function takeTime(ms: number): void {
  const end = performance.now() + ms;
  while (performance.now() < end);
}

test("who takes much time waits behind the others, on the line and among the lines", async () => {
  const lineAt = openRow();
  const heard: string[] = [];
  const say = (who: string, line: Line, ms: number) => {
    const caller = new Caller(line);
    for (let i = 1; i <= 4; i++) {
      caller.do(() => {
        takeTime(ms);
        heard.push(`${who}${i}`);
      });
    }
  };
  say("loud", lineAt("1.1.1.1"), 10);
  say("neighbour", lineAt("1.1.1.1"), 0.1);
  say("other", lineAt("2.2.2.2"), 0.1);
  await vi.waitFor(() => expect(heard).toHaveLength(12));
  expect(heard[0]).toBe("loud1");
  expect(heard.slice(1, 5)).toEqual(["other1", "other2", "other3", "other4"]);
  expect(heard.slice(5, 9)).toEqual(["neighbour1", "neighbour2", "neighbour3", "neighbour4"]);
});

test("timers go on beside endless work, and new callers keep nobody out", async () => {
  const line = openRow()("1.1.1.1");
  let isOver = false;
  const crowd = () => {
    if (isOver) return;
    new Caller(line).do(() => takeTime(0.5));
    new Caller(line).do(crowd);
  };
  crowd();
  const player = new Caller(line);
  for (let i = 0; i < 10; i++) {
    await player.turn();
    // This still counts as the player's time, since the row stops its clock only after the code
    // behind the await has run.
    takeTime(0.1);
  }
  const startedAt = performance.now();
  await new Promise((resolve) => setTimeout(resolve, 1));
  expect(performance.now() - startedAt).toBeLessThan(50);
  // Without this, the crowd would keep calling itself after the test.
  isOver = true;
});

test("a full line has room for whoever wants to play, until all on it do", () => {
  const line = openRow()("1.1.1.1");
  const end = vi.fn();
  const join = (isSeated: boolean) => {
    const caller = new Caller(line, () => {
      line.sockets.delete(caller);
      end();
    });
    caller.isSeated = isSeated;
    line.sockets.add(caller);
  };
  // 999 seated callers and one without a seat fill the line. Ending the latter leaves 999, and the
  // next seated one fills it for good.
  for (let i = 1; i < 1000; i++) join(true);
  join(false);
  expect(line.makeRoom()).toBe(true);
  expect(end).toHaveBeenCalledOnce();
  join(true);
  expect(line.makeRoom()).toBe(false);
});

test("a stream is read in small pieces, to its end", async () => {
  const stream = new PassThrough();
  const lengths: number[] = [];
  stream.on("data", (piece: Buffer) => lengths.push(piece.length));
  readInTurn(stream, new Caller(openRow()("1.1.1.1")));
  stream.end(Buffer.alloc(1000));
  await once(stream, "end");
  expect(lengths).toEqual([512, 488]);
});
