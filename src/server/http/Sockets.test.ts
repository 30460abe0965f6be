import { once } from "node:events";
import { connect, type Socket } from "node:net";
import { expect, onTestFinished, test } from "vitest";
import { openTestServer } from "../testing/openTestServer";

/** Asks for a socket, byte for byte, and gives the first line of the answer. */
async function upgrade(port: number, path: string, host = "localhost"): Promise<[Socket, string]> {
  const line = connect({ port, host: "127.0.0.1", allowHalfOpen: true });
  onTestFinished(() => void line.destroy());
  line.on("error", () => {});
  line.write(
    `GET ${path} HTTP/1.1\r\nHost: ${host}\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n` +
      "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n",
  );
  const [answer] = await once(line, "data");
  return [line, String(answer).split("\r\n")[0]];
}

test("strangers neither end the server, nor keep it from its end, nor take up all lines", async () => {
  const { port, origin, close } = await openTestServer();
  for (let i = 0; i < 30; i++) {
    const line = connect(port, "127.0.0.1");
    await once(line, "connect");
    line.write("GET /nowhere HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: x\r\n\r\n");
    line.resetAndDestroy();
  }
  expect((await upgrade(port, "/nowhere"))[1]).toContain("404");
  expect((await upgrade(port, "/w0", "a@b/c"))[1]).toContain("400");

  const answers = await Promise.all(Array.from({ length: 1010 }, () => upgrade(port, "/w0")));
  expect(answers.filter(([, answer]) => answer.includes("429"))).toHaveLength(10);
  answers.find(([, answer]) => answer.includes("101"))?.[0].destroy();
  await expect.poll(async () => (await upgrade(port, "/w0"))[1]).toContain("101");
  expect((await fetch(`${origin}/health`)).status).toBe(200);
  // None of them has closed its half of a line.
  await close();
});
