/*
 * Tests that strangers cannot take over the server that players share with them. Each test opens
 * its own server, puts load on it through raw sockets or `WebSocket`, and judges by call counts or
 * by what comes back. Mocks on the server's objects stand in for costly work, which is possible
 * because it runs in the test's own process. The module's `answers` counter links the floods to
 * the match test, which resets it before each flood.
 */
import { once } from "node:events";
import { connect } from "node:net";
import { expect, onTestFinished, test, vi } from "vitest";
import { WebSocket } from "ws";
import { generateID } from "../../protocol/generateID";
import { Connection } from "../matches/seats/Connection";
import { openTestServer, type TestServer } from "../testing/openTestServer";
import { TestClient } from "../testing/TestClient";
import { StoppableRequest } from "./answerInTurn";

let answers = 0;

/**
 * Blocks the event loop on purpose. A timer would let other work go on and so cost the server
 * nothing.
 */
function answerSlowly(ms: number): void {
  const end = performance.now() + ms;
  while (performance.now() < end);
  answers++;
}

/** Each flood causes 20 s of work. */
const floods: Record<string, (server: TestServer) => Promise<void>> = {
  async messages({ origin }) {
    // Kept before the spy replaces it, since calling `send` by name inside the mock would call the
    // mock again.
    const { send } = Connection.prototype;
    const sending = vi.spyOn(Connection.prototype, "send").mockImplementation(function (
      this: Connection,
      message,
    ) {
      // A ping costs 100 ms and gets no reply. Other messages still go out, or the player would
      // never receive a turn.
      if (message.type === "ping") answerSlowly(100);
      else send.call(this, message);
    });
    onTestFinished(() => sending.mockRestore());
    for (let i = 0; i < 4; i++) {
      const stranger = new WebSocket(`${origin.replace("http", "ws")}/w0`);
      await new Promise((resolve) => stranger.once("open", resolve));
      // Trailing spaces keep the JSON valid while each message grows to 500 characters. 4 sockets
      // with 50 pings of 100 ms make the 20 s.
      for (let j = 0; j < 50; j++) stranger.send('{"type":"ping"}'.padEnd(500));
    }
  },
  async requests({ backend, port }) {
    vi.spyOn(backend.ratings, "page").mockImplementation(async () => {
      answerSlowly(100);
      return [];
    });
    const sockets = Array.from({ length: 200 }, () => connect(port, "127.0.0.1"));
    onTestFinished(() => sockets.forEach((socket) => void socket.destroy()));
    const ask = (path: string) => {
      for (const socket of sockets) socket.write(`GET ${path} HTTP/1.1\r\nHost: localhost\r\n\r\n`);
    };
    // Listens before asking, so that no reply is missed. Once all 200 sockets have been answered,
    // they are connected, and the costly requests arrive together.
    const greetings = sockets.map((socket) => once(socket, "data"));
    ask("/health");
    await Promise.all(greetings);
    ask("/leaderboard/ranked");
  },
};

test.each(Object.keys(floods))("a match goes on while strangers send costly %s", async (kind) => {
  const server = await openTestServer();
  const player = new TestClient(server.origin, "Red Fox");
  const gameID = generateID();
  await player.signIn();
  await player.post("create_game", gameID);
  await player.join(gameID);
  await player.post("start_game", gameID);
  await player.receive("turn");

  answers = 0;
  await floods[kind](server);
  // The order must come after the flood has begun to cost time, or the test would prove nothing.
  await vi.waitFor(() => expect(answers).toBeGreaterThan(0), 10_000);
  player.order({ type: "spawn", tile: 5 });
  await player.receive("turn", ({ turn }) => turn.intents.length > 0);
  // The whole flood is 200 answers, so the player's turn must arrive before a quarter of them.
  expect(answers).toBeLessThan(50);
});

test("a request whose client has left counts until its work is done", async () => {
  const { backend, port } = await openTestServer();
  const answers: (() => void)[] = [];
  const asking = vi.spyOn(backend.ratings, "page").mockImplementation(async () => {
    // Each call hangs until the test calls its resolver, so the test decides when work ends.
    await new Promise<void>((resolve) => answers.push(resolve));
    return [];
  });
  const ask = () => {
    const socket = connect(port, "127.0.0.1");
    // The announced body never comes.
    socket.write(
      "GET /leaderboard/ranked HTTP/1.1\r\nHost: localhost\r\nContent-Length: 1\r\n\r\n",
    );
    return socket;
  };
  const leavers = Array.from({ length: 10 }, ask);
  await vi.waitFor(() => expect(answers).toHaveLength(10));
  for (const socket of leavers) socket.destroy();
  const player = ask();
  onTestFinished(() => void player.destroy());
  const answer = once(player, "data");
  // Gives the eleventh request time to reach the ratings, if the server let it through.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(asking).toHaveBeenCalledTimes(10);
  // `splice(0)` also empties the list, so the length of 1 awaited next can only be the player's
  // own call.
  for (const end of answers.splice(0)) end();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  answers[0]();
  expect(String(await answer)).toContain("200 OK");
});

test("a chunked body is refused, however many headers hide it", async () => {
  const { port } = await openTestServer();
  for (const [headers, status] of [
    [0, "411"],
    [1100, "431"],
  ] as const) {
    const socket = connect(port, "127.0.0.1");
    const head = `POST /auth/guest/token HTTP/1.1\r\nHost: localhost\r\n${"a:\r\n".repeat(headers)}`;
    socket.write(`${head}Transfer-Encoding: chunked\r\n\r\n1\r\nx\r\n`);
    expect(String(await once(socket, "data"))).toContain(`HTTP/1.1 ${status}`);
  }
});

test.each([
  { kind: "usual request", headers: "Host: localhost\r\n" },
  { kind: "request without a host", headers: "" },
  { kind: "request with expectations", headers: "Host: localhost\r\nExpect: a wonder\r\n" },
])("a client may send one $kind too early, but not many", async ({ headers }) => {
  const { port } = await openTestServer();
  const socket = connect(port, "127.0.0.1");
  const request = `GET /health HTTP/1.1\r\n${headers}\r\n`;
  let received = "";
  socket.on("data", (data) => {
    received += data;
  });
  // Three rounds of two requests in one write, with totals of 2, 4 and 6 answers, show that the
  // small excess is allowed repeatedly.
  for (let answers = 2; answers <= 6; answers += 2) {
    socket.write(request.repeat(2));
    await vi.waitFor(() => expect(received.match(/HTTP\/1.1 200/g)).toHaveLength(answers), 10_000);
  }
  // Installed after the polite rounds, so that it counts only the burst: fewer than 10 of its 100
  // requests may get this far before the socket closes.
  const reading = vi.spyOn(StoppableRequest.prototype, "upgrade", "set");
  onTestFinished(() => reading.mockRestore());
  socket.write(request.repeat(100));
  await once(socket, "close");
  expect(reading.mock.calls.length).toBeLessThan(10);
});
