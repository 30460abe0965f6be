import { once } from "node:events";
import { MessageChannel, type MessagePort } from "node:worker_threads";

/** Returns a port from which another thread reads the pages one by one, with `readPages`. */
export function sendPages<Item>(pages: AsyncIterable<Item[]>): MessagePort {
  const { port1, port2 } = new MessageChannel();
  const iterator = pages[Symbol.asyncIterator]();
  port1.on("message", () => {
    // When the port closes, the thread that waits for a page ends, and its job fails.
    iterator.next().then(
      (page) => port1.postMessage(page),
      () => port1.close(),
    );
  });
  // An open port must not keep the server from ending.
  port1.unref();
  return port2;
}

export async function* readPages<Item>(port: MessagePort): AsyncGenerator<Item> {
  for (;;) {
    port.postMessage("next");
    const [{ done, value }] = await once(port, "message");
    if (done) return;
    yield* value;
  }
}
