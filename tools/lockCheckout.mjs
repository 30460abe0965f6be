import { createHash } from "node:crypto";
import { once } from "node:events";
import { rmSync } from "node:fs";
import { connect, createServer } from "node:net";
import { setTimeout as wait } from "node:timers/promises";

const retryMs = 250;

const checkout = createHash("sha256")
  .update(import.meta.url)
  .digest("hex");
/** Only macOS needs a file for the socket. It remains when the process is killed. */
const file = `/tmp/quellmark-${checkout}`;
const names = { linux: `\0quellmark-${checkout}`, win32: `\\\\.\\pipe\\quellmark-${checkout}` };
const name = names[process.platform] ?? file;

/**
 * Runs work that two processes must not do to this checkout at the same time. The lock is the name
 * of a local socket, which the system frees when the process ends, even after a crash. `work`
 * receives the socket's file descriptor: a program that inherits it keeps the lock until that
 * program ends, too.
 */
export async function lockCheckout(work) {
  const socket = createServer((connection) => connection.destroy());
  for (let attempts = 0; !(await isFree(socket)); attempts++) {
    if (attempts === 0) console.error("Waiting for another process that prepares this folder ...");
    await wait(retryMs);
  }
  try {
    // Node has no public property for the descriptor, and Windows has no descriptor.
    const { fd } = socket._handle ?? {};
    return await work(fd >= 0 ? fd : undefined);
  } finally {
    socket.close();
  }
}

async function isFree(socket) {
  try {
    socket.listen(name);
    await once(socket, "listening");
    return true;
  } catch (error) {
    if (error.code !== "EADDRINUSE") throw error;
    if (name === file && !(await isAlive())) rmSync(file, { force: true });
    return false;
  }
}

async function isAlive() {
  const connection = connect(file);
  try {
    await once(connection, "connect");
    return true;
  } catch {
    return false;
  } finally {
    connection.destroy();
  }
}
