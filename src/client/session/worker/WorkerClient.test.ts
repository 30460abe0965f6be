/*
 * Runs WorkerClient against the real SimulationHost, with the browser's Worker replaced by a class
 * that works on the same thread. The tests follow a match from its start through turns and
 * queries, then the two ways in which a start can fail, and last the address of the worker's
 * script.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { GameUpdate, TickErrorRecord } from "../../../protocol/match/gameUpdates";
import type { MessageFromWorker, MessageToWorker } from "../../../protocol/match/workerMessages";
import { SimulationHost } from "../../../simulation/match/worker/SimulationHost";
import { plains } from "../../../simulation/testing/drawnMaps";
import { drawnTerrain, testStartInfo } from "../../../simulation/testing/testMatch";
import { openFakePage } from "../../api/testing/fakePage";
import { WorkerClient } from "./WorkerClient";
import { workerScriptUrl } from "./workerScriptUrl";

vi.spyOn(console, "log").mockImplementation(() => {});

/** Runs the simulation on the test's own thread. Copies messages as between two threads. */
class SameThreadWorker {
  /**
   * WorkerClient's constructor assigns its own handler here. The host's callback looks the
   * property up at each message, so the later assignment takes effect.
   */
  onmessage: (event: { data: MessageFromWorker }) => void = () => {};
  readonly terminate = vi.fn();
  private readonly host = new SimulationHost((data, transfer) =>
    this.onmessage({ data: structuredClone(data, { transfer }) }),
  );

  constructor(readonly url: string) {}

  postMessage(message: MessageToWorker, transfer: ArrayBuffer[]): void {
    // Cloning with the transfer list detaches the sender's buffers, as a real worker would.
    void this.host.receive(structuredClone(message, { transfer }));
  }
}

beforeEach(() => {
  openFakePage();
  // The stub must be in place before a client is built, because the constructor creates the
  // worker.
  vi.stubGlobal("Worker", SameThreadWorker);
});

/**
 * A function and not a shared object, because initialize gives the map's buffers away.
 */
const setup = () => ({
  gameStartInfo: testStartInfo(["alice"]),
  preloadedTerrainMapData: drawnTerrain(plains(40, 40)),
});

it("runs turns in order, and answers the page's queries", async () => {
  const client = new WorkerClient(setup());
  // Queries are async and reject, while sendTurn and start throw at once, hence the two forms of
  // expectation.
  await expect(client.playerProfile(1)).rejects.toThrow("Worker not initialized");
  expect(() => client.sendTurn({ turnNumber: 0, intents: [] })).toThrow("Worker not initialized");
  expect(() => client.start(() => {})).toThrow("Failed to initialize pathfinder");

  await client.initialize();
  const updates = await new Promise<(GameUpdate | TickErrorRecord)[]>((resolve) => {
    const received: (GameUpdate | TickErrorRecord)[] = [];
    // The callback is set before the first turn is sent, since updates that arrive without one are
    // dropped.
    client.start((update) => {
      received.push(update);
      if (received.length === 20) resolve(received);
    });
    for (let turnNumber = 0; turnNumber < 20; turnNumber++) {
      const spawn = { type: "spawn", clientID: "alice", tile: 820 } as const;
      client.sendTurn({ turnNumber, intents: turnNumber === 0 ? [spawn] : [] });
    }
  });
  // Turn 0 produces tick 1. A record without a tick would become false here and fail the
  // comparison.
  expect(updates.map((update) => "tick" in update && update.tick)).toEqual(
    Array.from({ length: 20 }, (_, i) => i + 1),
  );
  await expect(client.playerProfile(1)).resolves.toEqual({ alliances: [], relations: {} });
  // No attack has this id, and the client turns the missing coordinates into null.
  await expect(client.attackAveragePosition(1, "none")).resolves.toBeNull();
});

it("reports why a match can't start", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const client = new WorkerClient({ ...setup(), gameEnv: "nowhere" });
  await expect(client.initialize()).rejects.toThrow("unsupported server configuration: nowhere");

  // The fake clock has to be in use before initialize sets its timeout.
  vi.useFakeTimers();
  // Swallows the init message once, so that no reply comes and only the timeout can settle the
  // promise.
  vi.spyOn(SameThreadWorker.prototype, "postMessage").mockImplementationOnce(() => {});
  const unanswered = new WorkerClient(setup()).initialize();
  vi.advanceTimersByTime(20_000);
  vi.useRealTimers();
  await expect(unanswered).rejects.toThrow("Worker initialization timeout");
});

it("loads the worker's script only from the page's own origin", () => {
  const script = "https://game.test/src/simulation/match/worker/browserWorker.ts";
  expect(workerScriptUrl()).toContain(script);
  // Even with other hosts set for static assets, the script's address keeps the page's origin.
  openFakePage({
    staticAssetBase: "https://content.test",
    staticAssetFallbackBase: "https://spare.test",
  });
  expect(workerScriptUrl()).toContain(script);
});
