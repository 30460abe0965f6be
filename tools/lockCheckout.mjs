import { createHash } from "node:crypto";
import { once } from "node:events";
import { rmSync } from "node:fs";
import { connect, createServer } from "node:net";
import { setTimeout as wait } from "node:timers/promises";

const lookMs = 250;

const checkout = createHash("sha256")
  .update(import.meta.url)
  .digest("hex");
/** Only macOS has a file for such a name, which stays when the process is killed. */
const file = `/tmp/quellmark-${checkout}`;
const names = { linux: `\0quellmark-${checkout}`, win32: `\\\\.\\pipe\\quellmark-${checkout}` };
const name = names[process.platform] ?? file;

/**
 * Does what two processes must not do to this checkout at the same time. The lock is the name of a
 * local socket, which the system frees when the process ends, however it ends. The work gets the
 * socket's file descriptor: a program that inherits it keeps the lock until that program ends, too.
 */
export async function lockCheckout(work) {
  const socket = createServer((visitor) => visitor.destroy());
  for (let looks = 0; !(await isFree(socket)); looks++) {
    if (looks === 0) console.error("Waiting for another process that prepares this folder ...");
    await wait(lookMs);
  }
  try {
    // Node shows it nowhere else, and Windows has none.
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
  const visitor = connect(file);
  try {
    await once(visitor, "connect");
    return true;
  } catch {
    return false;
  } finally {
    visitor.destroy();
  }
}
