/*
 * Runs a real WebSocket pair but gives the connection a stream that never finishes a write, so
 * that each frame stays unread.
 */
import { once } from "node:events";
import type { AddressInfo } from "node:net";
import { Writable } from "node:stream";
import { expect, onTestFinished, test, vi } from "vitest";
import { WebSocket, WebSocketServer } from "ws";
import { Connection } from "./Connection";

// The first client passes 1,048,576 bytes after 105 frames of 10,000, and the next send drops it.
// The second is dropped at the eighth send, after 21,000 ms without progress.
test.each([
  ["leaves too much unread", 200, 0],
  ["reads nothing for long", 10, 3000],
])("a client that %s is disconnected", async (_title, turns, turnMs) => {
  const server = new WebSocketServer({ port: 0, host: "127.0.0.1" });
  onTestFinished(() => server.close());
  await once(server, "listening");
  const client = new WebSocket(`ws://127.0.0.1:${(server.address() as AddressInfo).port}`);
  const [socket] = (await once(server, "connection")) as [WebSocket];
  await once(client, "open");
  vi.useFakeTimers({ toFake: ["performance"] });
  onTestFinished(() => void vi.useRealTimers());

  // `write` never calls its callback, so `writableLength` only grows.
  const connection = new Connection(socket, new Writable({ write: () => {} }), {
    ask: (work) => work(),
  });
  const send = (count: number) => {
    for (let i = 0; i < count; i++) {
      connection.sendFrame(Buffer.alloc(10_000));
      vi.advanceTimersByTime(turnMs);
    }
  };
  send(turns / 2);
  expect(connection.isOpen).toBe(true);
  send(turns / 2);
  expect(connection.isOpen).toBe(false);
});
