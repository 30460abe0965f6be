/*
 * Attacks a running test server with raw TCP connections, because a proper WebSocket client would
 * not send broken requests, unfinished messages or single bytes. One helper does the handshake and
 * returns the socket with the status line, and another builds a message by hand. The tests then
 * watch whether the server answers, closes the socket or stays up.
 */
import { once } from "node:events";
import { connect, type Socket } from "node:net";
import { setTimeout as pause } from "node:timers/promises";
import { expect, onTestFinished, test, vi } from "vitest";
import { openTestServer } from "../testing/openTestServer";

/** Sends a request for a socket as raw text, and returns the first line of the response. */
async function upgrade(port: number, path: string, host = "localhost"): Promise<[Socket, string]> {
  // With allowHalfOpen, the client does not close its side when the server ends, so the server
  // cannot count on its help.
  const socket = connect({ port, host: "127.0.0.1", allowHalfOpen: true });
  onTestFinished(() => void socket.destroy());
  // A reset by the server is expected here, and an error event without a listener would be thrown.
  socket.on("error", () => {});
  socket.write(
    `GET ${path} HTTP/1.1\r\nHost: ${host}\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n` +
      "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n",
  );
  const [answer] = await once(socket, "data");
  return [socket, String(answer).split("\r\n")[0]];
}

function messageOf(bytes: number): Buffer {
  // The head of a client's message with a 64-bit length has 14 bytes: two to start, eight for the
  // length and four for the mask.
  const head = Buffer.alloc(14);
  head.set([0x81, 0xff]);
  head.writeBigUInt64BE(BigInt(bytes), 2);
  return Buffer.concat([head, Buffer.alloc(bytes)]);
}

test("strangers can neither end the server, nor delay its stop, nor use up its sockets", async () => {
  const { port, origin, close } = await openTestServer();
  for (let i = 0; i < 30; i++) {
    const socket = connect(port, "127.0.0.1");
    await once(socket, "connect");
    socket.write("GET /nowhere HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: x\r\n\r\n");
    socket.resetAndDestroy();
  }
  expect((await upgrade(port, "/nowhere"))[1]).toContain("404");
  expect((await upgrade(port, "/w0", "a@b/c"))[1]).toContain("400");

  // All come from one address and exceed the 1000 sockets of a line by ten, yet each newcomer must
  // be let in.
  const answers = await Promise.all(Array.from({ length: 1010 }, () => upgrade(port, "/w0")));
  expect(answers.filter(([, answer]) => answer.includes("101"))).toHaveLength(1010);
  expect((await fetch(`${origin}/health`)).status).toBe(200);
  // None of the clients has closed its half of a connection.
  await close();
});

test.each([
  { path: "/w0", bytes: 120_000, isWelcome: true },
  { path: "/w0", bytes: 140_000, isWelcome: false },
  { path: "/w0/lobbies", bytes: 10_000, isWelcome: false },
])("$path takes a message of $bytes bytes: $isWelcome", async ({ path, bytes, isWelcome }) => {
  const { port } = await openTestServer();
  const [socket] = await upgrade(port, path);
  const ping = Buffer.from([0x89, 0x80, 0, 0, 0, 0]);
  // The ping follows in the same write, so a pong shows that the server has taken the message
  // before it and gone on reading.
  socket.write(Buffer.concat([messageOf(bytes), ping]));
  // A pong, or the goodbye.
  await vi.waitFor(async () => {
    const [answer] = await once(socket, "data");
    expect(answer[0]).toBe(isWelcome ? 0x8a : 0x88);
  }, 10_000);
});

test("a message in tiny pieces, which take much more memory, is refused early", async () => {
  const { port } = await openTestServer();
  const [socket] = await upgrade(port, "/w0/lobbies");
  // Otherwise the system could gather several bytes into one packet, and the server would see
  // fewer, larger pieces.
  socket.setNoDelay(true);
  socket.write(messageOf(8000).subarray(0, 14));
  let pieces = 0;
  while (!socket.readableEnded && !socket.destroyed && pieces < 500) {
    socket.write(Buffer.alloc(1));
    pieces++;
    await pause(1);
  }
  expect(pieces).toBeLessThan(500);
});

test("messages that never end do not fill the memory", async () => {
  const { port } = await openTestServer();
  const sockets: Socket[] = [];
  // The last byte is missing, so the server has to keep what it got while it waits. With 600
  // sockets, that would be about 72 MB.
  const unfinished = messageOf(120_000).subarray(0, -1);
  for (let i = 0; i < 600; i++) {
    const [socket] = await upgrade(port, "/w0");
    socket.write(unfinished);
    sockets.push(socket);
  }
  // After a normal end by the server, the half-open socket is not destroyed but only
  // readableEnded, so both must be checked.
  const isClosed = (socket: Socket) => socket.readableEnded || socket.destroyed;
  await vi.waitFor(() => expect(isClosed(sockets[0])).toBe(true), 10_000);
  expect(isClosed(sockets[599])).toBe(false);
});
