/*
 * Starts the development server as a separate process and checks that a single origin answers for
 * the page, its sources and the services, over HTTP as well as WebSocket. The tests learn the
 * origin from the server's output, since the system picks the port.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { fileURLToPath } from "node:url";
import { expect, onTestFinished, test } from "vitest";
import { WebSocket } from "ws";

async function openDevServer(): Promise<string> {
  const folder = mkdtempSync(join(tmpdir(), "quellmark-dev-"));
  const program = fileURLToPath(new URL("./dev.ts", import.meta.url));
  const server = spawn(process.execPath, ["--import", "tsx", program], {
    env: { ...process.env, PORT: "0", HOST: "127.0.0.1", DATA_FOLDER: folder },
    stdio: ["ignore", "pipe", "inherit"],
  });
  onTestFinished(async () => {
    // `kill` returns false if the process has already ended. Its "exit" event would then never
    // come.
    if (server.kill("SIGKILL")) await once(server, "exit");
    rmSync(folder, { recursive: true });
  });
  // Ends without a match when the server closes its output, which leads to the error below.
  for await (const line of createInterface({ input: server.stdout })) {
    const [, origin] = /runs at (http:\S+?)\/?$/.exec(line) ?? [];
    if (origin) return origin;
  }
  throw new Error("The server has not started.");
}

test("the page's sources and the services have the same address", async () => {
  const origin = await openDevServer();
  const get = async (path: string) => (await fetch(origin + path)).text();
  const page = await get("/w1/game/abcd1234");
  expect(page).toContain("__RUNTIME_AUTH_CONFIG__");
  expect(page).toContain("/@vite/client");
  // Vite turns a stylesheet into a script that calls `updateStyle`, so this text shows that Vite
  // has answered.
  expect(await get("/src/client/kit/styles/main.css")).toContain("updateStyle");
  expect(await get("/api/env")).toContain(origin);

  // The proxy forwards the first path to the services. The second is excluded from it and reaches
  // Vite's own socket.
  const sockets = [
    new WebSocket(`${origin}/w0/lobbies`),
    new WebSocket(`${origin}/@changes`, "vite-ping"),
  ];
  await Promise.all(sockets.map((socket) => once(socket, "open")));
  for (const socket of sockets) socket.terminate();
});
