import { once } from "node:events";
import type { IncomingMessage } from "node:http";
import { PassThrough } from "node:stream";
import { expect, test, vi } from "vitest";
import type { Settings } from "../settings";
import { type Address, Client } from "./Client";
import { readInTurn } from "./readInTurn";
import { WorkQueue } from "./WorkQueue";

function openQueue(): (ipAddress: string) => Address {
  const queue = new WorkQueue({ isBehindProxy: false } as Settings);
  return (remoteAddress) =>
    queue.addressOf({ headers: {}, socket: { remoteAddress } } as IncomingMessage);
}

function takeTime(ms: number): void {
  const end = performance.now() + ms;
  while (performance.now() < end);
}

test("a client that takes much time waits behind its neighbours, and its IP address behind the others", async () => {
  const addressAt = openQueue();
  const heard: string[] = [];
  const say = (who: string, address: Address, ms: number) => {
    const client = new Client(address);
    for (let i = 1; i <= 4; i++) {
      client.do(() => {
        takeTime(ms);
        heard.push(`${who}${i}`);
      });
    }
  };
  say("loud", addressAt("1.1.1.1"), 10);
  say("neighbour", addressAt("1.1.1.1"), 0.1);
  say("other", addressAt("2.2.2.2"), 0.1);
  await vi.waitFor(() => expect(heard).toHaveLength(12));
  expect(heard[0]).toBe("loud1");
  expect(heard.slice(1, 5)).toEqual(["other1", "other2", "other3", "other4"]);
  expect(heard.slice(5, 9)).toEqual(["neighbour1", "neighbour2", "neighbour3", "neighbour4"]);
});

test("timers go on beside endless work, and new clients keep no player out", async () => {
  const address = openQueue()("1.1.1.1");
  let isOver = false;
  const crowd = () => {
    if (isOver) return;
    new Client(address).do(() => takeTime(0.5));
    new Client(address).do(crowd);
  };
  crowd();
  const player = new Client(address);
  for (let i = 0; i < 10; i++) {
    await player.turn();
    takeTime(0.1);
  }
  const startedAt = performance.now();
  await new Promise((resolve) => setTimeout(resolve, 1));
  expect(performance.now() - startedAt).toBeLessThan(50);
  isOver = true;
});

test("a full IP address has room for players, until all its sockets have a seat", () => {
  const address = openQueue()("1.1.1.1");
  const end = vi.fn();
  const join = (isSeated: boolean) => {
    const client = new Client(address, () => {
      address.sockets.delete(client);
      end();
    });
    client.isSeated = isSeated;
    address.sockets.add(client);
  };
  for (let i = 1; i < 1000; i++) join(true);
  join(false);
  expect(address.makeRoom()).toBe(true);
  expect(end).toHaveBeenCalledOnce();
  join(true);
  expect(address.makeRoom()).toBe(false);
});

test("a stream is read in small pieces, to its end", async () => {
  const stream = new PassThrough();
  const lengths: number[] = [];
  stream.on("data", (piece: Buffer) => lengths.push(piece.length));
  readInTurn(stream, new Client(openQueue()("1.1.1.1")));
  stream.end(Buffer.alloc(1000));
  await once(stream, "end");
  expect(lengths).toEqual([512, 488]);
});
