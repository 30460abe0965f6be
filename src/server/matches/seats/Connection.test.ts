import { once } from "node:events";
import type { IncomingMessage } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, onTestFinished, test } from "vitest";
import { WebSocket, WebSocketServer } from "ws";
import { Connection } from "./Connection";

test("who reads too slowly is dropped, but may take time for the turns missed", async () => {
  const server = new WebSocketServer({ port: 0, host: "127.0.0.1" });
  onTestFinished(() => server.close());
  await once(server, "listening");
  const client = new WebSocket(`ws://127.0.0.1:${(server.address() as AddressInfo).port}`);
  const [socket, request] = (await once(server, "connection")) as [WebSocket, IncomingMessage];
  await once(client, "open");
  client.pause();

  const connection = new Connection(socket, request.socket);
  const turn = Buffer.alloc(10_000, " ");
  // Far more than the system's own buffers take.
  connection.sendCatchUp(Buffer.alloc(30_000_000, " "));
  for (let i = 0; i < 50; i++) connection.send(turn);
  expect(connection.isOpen).toBe(true);
  for (let i = 0; i < 100; i++) connection.send(turn);
  expect(connection.isOpen).toBe(false);
});
