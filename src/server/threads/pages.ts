import { once } from "node:events";
import { MessageChannel, type MessagePort } from "node:worker_threads";

/** Gives a port on which another thread reads the pages one by one, however many there are. */
export function sendPages<Item>(pages: AsyncIterator<Item[]>): MessagePort {
  const { port1, port2 } = new MessageChannel();
  port1.on("message", () => {
    // When the port closes, the thread has nothing to wait for: it ends, and its job fails.
    pages.next().then(
      (page) => port1.postMessage(page),
      () => port1.close(),
    );
  });
  // A server that ends does not wait for threads that still read.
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
