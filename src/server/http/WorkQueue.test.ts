/*
 * Checks how the queue shares time between clients and IP addresses, and what it limits. The tests
 * replace `performance.now` with a clock that moves only in `takeTime`, so the length of a round
 * and the time charged to a client depend on the tasks alone. The event loop and its timers stay
 * real, which is why most results are awaited before they are compared.
 */
import { once } from "node:events";
import type { IncomingMessage } from "node:http";
import { type AddressInfo, connect as connectTo, createServer } from "node:net";
import { PassThrough } from "node:stream";
import { setImmediate as nextLoop } from "node:timers/promises";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import type { Settings } from "../settings";
import type { Client } from "./Client";
import { readInTurn } from "./readInTurn";
import { WorkQueue } from "./WorkQueue";

/** Returns a function that opens a connection from an IP address. */
function openQueue(): (remoteAddress?: string) => Client {
  const queue = new WorkQueue({ isBehindProxy: false } as Settings);
  // Each call passes a new socket object, and `clientOf` finds known clients by their socket. So
  // two calls with the same address give two clients that share one `IpAddress`.
  return (remoteAddress = "1.1.1.1") =>
    queue.clientOf({ headers: {}, socket: { remoteAddress } } as IncomingMessage);
}

/** In ms. A real clock would also count the time that other processes take. */
let time = 0;

beforeEach(() => {
  const clock = vi.spyOn(performance, "now").mockImplementation(() => time);
  return () => clock.mockRestore();
});

function takeTime(ms: number): void {
  time += ms;
}

test("a client with much work waits for its neighbours, and its IP address for the others", async () => {
  const connect = openQueue();
  const done: string[] = [];
  const work = (name: string, client: Client, ms: number) => {
    for (let i = 1; i <= 4; i++) {
      client.do(() => {
        takeTime(ms);
        done.push(`${name}${i}`);
      });
    }
  };
  work("busy", connect("1.1.1.1"), 10);
  work("neighbour", connect("1.1.1.1"), 0.1);
  work("other", connect("2.2.2.2"), 0.1);
  await vi.waitFor(() => expect(done).toHaveLength(12));
  expect(done[0]).toBe("busy1");
  // `busy1` charges 10 ms to its client and to its address. All four tasks of `other` take 0.4 ms,
  // so they come next. Then `neighbour`, which has used nothing itself, goes before the rest of
  // `busy`.
  expect(done.slice(1, 5)).toEqual(["other1", "other2", "other3", "other4"]);
  expect(done.slice(5, 9)).toEqual(["neighbour1", "neighbour2", "neighbour3", "neighbour4"]);
});

test("a new client does not wait for a crowd at the same IP address", async () => {
  const connect = openQueue();
  const crowd = 200;
  let tasksDone = 0;
  let isOver = false;
  for (let i = 0; i < crowd; i++) {
    const client = connect();
    const work = () => {
      takeTime(0.5);
      tasksDone++;
      // Adding the task again while it runs keeps the client in the queue. Without `isOver`, the
      // queue would never become empty.
      if (!isOver) client.do(work);
    };
    client.do(work);
  }
  await vi.waitUntil(() => tasksDone > 2 * crowd, 10_000);
  const tasksBefore = tasksDone;
  const player = connect();
  for (let i = 0; i < 5; i++) await player.turn();
  isOver = true;
  // If all clients took strict turns, five turns of the player would cost about 5 * 200 = 1000
  // tasks of the crowd.
  expect(tasksDone - tasksBefore).toBeLessThan(crowd);
});

test("a stream of new clients keeps no player out", async () => {
  const connect = openQueue();
  let isOver = false;
  // Each run adds two clients that have used no time yet, and the second one continues the stream.
  const crowd = () => {
    if (isOver) return;
    connect().do(() => takeTime(0.5));
    connect().do(crowd);
  };
  crowd();
  const player = connect();
  // Nothing is compared here. If newcomers always went first, a turn would never come and the test
  // would time out.
  for (let i = 0; i < 10; i++) {
    await player.turn();
    takeTime(0.1);
  }
  isOver = true;
});

test("a busy queue does not keep the server from accepting hundreds of connections", async () => {
  const queue = new WorkQueue({ isBehindProxy: false } as Settings);
  const server = createServer((socket) => {
    queue.accepted++;
    socket.destroy();
  });
  onTestFinished(() => void server.close());
  await once(server.listen(0, "127.0.0.1"), "listening");
  const { port } = server.address() as AddressInfo;
  let rounds = 0;
  const client = queue.clientOf({ headers: {}, socket: {} } as IncomingMessage);
  const work = () => {
    // This is longer than a round of 4 ms, so each round ends after one task.
    takeTime(10);
    rounds++;
    if (queue.accepted < 300) client.do(work);
  };
  // The server destroys each socket at once. A connection that is reset would throw without this
  // listener.
  for (let i = 0; i < 300; i++) connectTo(port, "127.0.0.1").on("error", () => {});
  client.do(work);
  await vi.waitUntil(() => queue.accepted === 300);
  // With one connection accepted per round, this would take about 300 rounds.
  expect(rounds).toBeLessThan(100);
});

test("at most ten requests of an IP address use the database at once, and the latest goes first", async () => {
  const client = openQueue()();
  const answers: (() => void)[] = [];
  const begun: number[] = [];
  for (let i = 1; i <= 12; i++) {
    void client.ask(() => {
      begun.push(i);
      // The promise stays open until the test resolves it, so the request keeps its place among
      // the ten.
      return new Promise<void>((resolve) => answers.push(resolve));
    });
  }
  await vi.waitFor(() => expect(begun).toHaveLength(10));
  for (const next of [12, 11]) {
    answers.shift()?.();
    await vi.waitFor(() => expect(begun.at(-1)).toBe(next));
  }
});

test("work for a hundred clients at the same moment leaves time for the turns of the matches", async () => {
  const connect = openQueue();
  let done = 0;
  for (let i = 0; i < 100; i++) {
    void connect().ask(async () => {
      takeTime(1);
      done++;
    });
  }
  await nextLoop();
  // Four tasks of 1 ms fill a round, so one pass of the event loop has time for a few, not for all
  // hundred.
  expect(done).toBeLessThan(20);
  await vi.waitFor(() => expect(done).toBe(100));
});

test("an IP address with too many sockets loses the oldest, but none that a player needs", () => {
  const connect = openQueue();
  const { address } = connect();
  const closed: string[] = [];
  const open = (name: string, isInUse = false) => {
    const client = connect();
    client.isInUse = () => isInUse;
    address.makeRoom();
    address.sockets.set(client, () => {
      address.sockets.delete(client);
      closed.push(name);
    });
  };
  for (let i = 1; i <= 2000; i++) open("player", true);
  for (let i = 1; i <= 1002; i++) open(`home screen ${i}`);
  // Of 3002 sockets, 3000 stay. The players' sockets are older but in use, so the first two home
  // screens go instead.
  expect(closed).toEqual(["home screen 1", "home screen 2"]);
});

test("a stream is read in small pieces, to its end", async () => {
  const stream = new PassThrough();
  const lengths: number[] = [];
  // Since `readInTurn` listens for `readable`, data arrives here only when it calls `read`.
  stream.on("data", (piece: Buffer) => lengths.push(piece.length));
  readInTurn(stream, openQueue()());
  stream.end(Buffer.alloc(1000));
  await once(stream, "end");
  expect(lengths).toEqual([512, 488]);
});
