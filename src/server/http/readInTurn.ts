import type { Duplex } from "node:stream";
import type { Client } from "./Client";

/** Handling short messages of this total length takes about 1 ms. */
const pieceBytes = 512;

/**
 * Reads one small piece of the stream's data each time it is the client's turn. The rest waits in the
 * stream's buffer, which is small, and then in the network.
 */
export function readInTurn(
  stream: Duplex,
  client: Client,
  onRead: (bytes: number) => void = () => {},
): void {
  let isWaiting = false;
  const read = () => {
    const bytes = Math.min(pieceBytes, stream.readableLength);
    stream.read(bytes);
    onRead(bytes);
    isWaiting = stream.readableLength > 0;
    if (isWaiting) client.do(read);
    // A stream emits its end only when it is read after the last data.
    else stream.read(0);
  };

  stream.on("readable", () => {
    if (isWaiting) return;
    isWaiting = stream.readableLength > 0;
    if (isWaiting) client.doSoon(read);
    else stream.read(0);
  });
  // Discards the rest, which the WebSocket would otherwise handle at once, without waiting its turn.
  stream.prependListener("close", () => stream.read());
}
