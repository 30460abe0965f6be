import type { Duplex } from "node:stream";
import type { Client } from "./Client";

/** Short messages of this length together take about 1 ms. */
const pieceBytes = 512;

/**
 * Gives the stream's listeners one small piece of the data whenever it is the client's turn. The
 * rest waits in the stream, which reads only a little ahead.
 */
export function readInTurn(stream: Duplex, client: Client): void {
  let isWaiting = false;
  const read = () => {
    stream.read(Math.min(pieceBytes, stream.readableLength));
    isWaiting = stream.readableLength > 0;
    if (isWaiting) client.do(read);
    // An empty stream tells of its end only when it is read again.
    else stream.read(0);
  };

  stream.on("readable", () => {
    if (isWaiting) return;
    isWaiting = true;
    client.doSoon(read);
  });
  // The WebSocket would read the whole rest at once. A closed stream gives it to no listener.
  stream.prependListener("close", () => stream.read());
}
