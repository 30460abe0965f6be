import type { Duplex } from "node:stream";
import type { Caller } from "./Line";

/** Short messages of this length together take about 1 ms. */
const pieceBytes = 512;

/**
 * Gives the stream's listeners one small piece of the data whenever it is the caller's turn. The
 * rest waits in the stream, which reads only a little ahead.
 */
export function readInTurn(stream: Duplex, caller: Caller): void {
  let isWaiting = false;
  const read = () => {
    isWaiting = false;
    stream.read(Math.min(pieceBytes, stream.readableLength));
    if (stream.readableLength > 0) wait();
    // An empty stream tells of its end only when it is read again.
    else stream.read(0);
  };
  const wait = () => {
    if (!isWaiting) caller.do(read);
    isWaiting = true;
  };

  stream.on("readable", wait);
  // The WebSocket would read the whole rest at once. A closed stream gives it to no listener.
  stream.prependListener("close", () => stream.read());
}
