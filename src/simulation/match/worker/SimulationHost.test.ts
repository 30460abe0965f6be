/*
 * Tests the simulation host directly, through its encoder and decoder, and inside a Node worker
 * thread. The helpers build init and turn messages, and an Inbox takes the place of the page: it
 * stores each message, decodes the updates in order and wakes a waiting test. A test sends init
 * first, then turns, and waits until the expected number of updates has arrived.
 */
import { Worker } from "node:worker_threads";
import { describe, expect, it, vi } from "vitest";
import { type GameUpdate, GameUpdateType } from "../../../protocol/match/gameUpdates";
import { PlayerUpdateDecoder, PlayerUpdateEncoder } from "../../../protocol/match/playerChanges";
import type { MessageFromWorker, MessageToWorker } from "../../../protocol/match/workerMessages";
import { plains } from "../../testing/drawnMaps";
import { drawnTerrain, testMatch, testStartInfo } from "../../testing/testMatch";
import { SimulationHost } from "./SimulationHost";

vi.spyOn(console, "log").mockImplementation(() => {});

const init = (id: string, gameEnv?: string): MessageToWorker => ({
  type: "init",
  id,
  gameEnv,
  gameStartInfo: testStartInfo(["alice"]),
  preloadedTerrainMapData: drawnTerrain(plains(40, 40)),
});

/**
 * A turn without a tile has no intents but still advances the match by one tick. The check is for
 * undefined, so tile 0 would count as a spawn.
 */
const turn = (turnNumber: number, tile?: number): MessageToWorker => ({
  type: "turn",
  turn: {
    turnNumber,
    intents: tile === undefined ? [] : [{ type: "spawn", clientID: "alice", tile }],
  },
});

/** Collects the messages of a worker. `until` waits until they meet a condition. */
class Inbox {
  readonly messages: MessageFromWorker[] = [];
  readonly updates: GameUpdate[] = [];
  /**
   * One decoder reads the whole stream. The encoder leaves out what didn't change, so updates must
   * be read once each and in order.
   */
  private readonly playerChanges = new PlayerUpdateDecoder();
  private checkCondition = () => {};

  /**
   * An arrow function in a field, so that it keeps its `this` when passed as a bare callback.
   */
  readonly receive = (message: MessageFromWorker): void => {
    this.messages.push(message);
    if (message.type === "game_update_batch") {
      const updates = message.gameUpdates.filter((update) => "tick" in update);
      this.updates.push(...updates.map((update) => this.playerChanges.read(update)));
    }
    this.checkCondition();
  };

  /**
   * Holds one condition at a time: a second call replaces the first, whose promise then stays
   * open. The condition is also checked at once, in case the messages are already there.
   */
  until(condition: () => boolean): Promise<void> {
    return new Promise((resolve) => {
      this.checkCondition = () => condition() && resolve();
      this.checkCondition();
    });
  }
}

describe("a simulation for a page", () => {
  it("runs pending turns in batches and answers queries", async () => {
    const inbox = new Inbox();
    const host = new SimulationHost(inbox.receive);
    void host.receive(init("start"));
    // These calls aren't awaited. All of them wait for the runner that init is still creating, so
    // the 50 turns are queued before the first batch starts.
    for (let i = 0; i < 50; i++) void host.receive(turn(i, i === 0 ? 820 : undefined));
    await inbox.until(() => inbox.updates.length === 50);

    const batches = inbox.messages.filter(({ type }) => type === "game_update_batch");
    expect(inbox.messages[0]).toEqual({ type: "initialized", id: "start" });
    // The batch size follows the backlog: 50 pending turns give 16, then 34 and 22 give 12 each,
    // 10 give 8, and the last 2 fit into a batch of up to 4.
    expect(batches.map((batch) => "gameUpdates" in batch && batch.gameUpdates.length)).toEqual([
      16, 12, 12, 8, 2,
    ]);
    expect(inbox.updates.map(({ tick }) => tick)).toEqual(
      Array.from({ length: 50 }, (_, i) => i + 1),
    );
    // The count is taken before the tick runs, so the first update still includes its own turn.
    expect(inbox.updates.map(({ pendingTurns }) => pendingTurns).slice(0, 2)).toEqual([50, 49]);

    // Only the last update of each batch contains player updates.
    const reports = inbox.updates.map(({ updates }) => updates[GameUpdateType.Player]);
    // Turns the index of each update with player data into its tick. The ticks are the running
    // sums of the batch sizes: 16, 16 + 12 = 28, and so on.
    expect(reports.flatMap((players, i) => (players.length > 0 ? [i + 1] : []))).toEqual([
      16, 28, 40, 48, 50,
    ]);
    // Index 15 is tick 16, the first update that has player data.
    const [{ id: playerID }] = reports[15];
    // The host posts an answer before `receive` resolves, so awaiting the call is enough.
    await host.receive({ type: "player_actions", id: "q1", playerID, x: 20, y: 20, units: null });
    await host.receive({ type: "player_border_tiles", id: "q2", playerID });
    await host.receive({ type: "player_profile", id: "q3", playerID: 1 });
    expect(inbox.messages.slice(-3)).toMatchObject([
      {
        type: "player_actions_result",
        id: "q1",
        result: { canAttack: false, buildableUnits: [], interaction: { canTarget: false } },
      },
      { type: "player_border_tiles_result", id: "q2", result: { borderTiles: expect.any(Set) } },
      { type: "player_profile_result", id: "q3", result: { alliances: [] } },
    ]);
  });

  it("reports why it can't start, and doesn't answer invalid queries", async () => {
    const errors = vi.spyOn(console, "error").mockImplementation(() => {});
    const inbox = new Inbox();
    const host = new SimulationHost(inbox.receive);
    // No init came before this turn, so there is no runner yet and the turn is only logged.
    await host.receive(turn(0));
    await host.receive(init("start", "nowhere"));
    expect(inbox.messages).toEqual([
      { type: "init_error", id: "start", error: "unsupported server configuration: nowhere" },
    ]);
    // A failed init leaves the host without a runner, so a second init can succeed.
    await host.receive(init("again"));
    await host.receive({ type: "player_profile", id: "q", playerID: 0 });
    expect(inbox.messages.slice(1)).toEqual([{ type: "initialized", id: "again" }]);
    expect(errors.mock.calls.map(([text, error]) => [text, error.message])).toEqual([
      ["Failed to process turn:", "Game runner not initialized"],
      ["Worker init failed:", "unsupported server configuration: nowhere"],
      ["Failed to get profile:", "player with id 0 not found"],
    ]);
  });

  it("gives complete player data for every tick, but copies only changes", async () => {
    const writer = new PlayerUpdateEncoder();
    const reader = new PlayerUpdateDecoder();
    // This `turn` hides the helper above. It takes a bare intent instead of a message.
    const { turn, idle, outputs, runner } = await testMatch(
      plains(90, 60),
      testStartInfo(["alice", "bob"], { bots: 12 }),
    );
    turn({ type: "spawn", clientID: "alice", tile: 1530 });
    turn({ type: "spawn", clientID: "bob", tile: 1560 });
    idle(400);
    const [alice, bob] = ["alice", "bob"].map((id) => runner.game.playerByClientID(id)!);
    turn({ type: "attack", clientID: "alice", targetID: null, troops: 9000 });
    turn({ type: "embargo", clientID: "alice", targetID: bob.id(), action: "start" });
    turn({ type: "allianceRequest", clientID: "bob", recipient: alice.id() });
    idle(400);

    let copied = 0;
    for (const output of outputs) {
      if ("errMsg" in output) throw new Error(output.errMsg);
      // The clone copies the message as postMessage would. Without it, the decoder could share
      // objects with the encoder, and the comparison below would prove less.
      const message = structuredClone(writer.write(output));
      copied += message.playerChanges.records.size;
      const { updates, playerNameViewData } = reader.read(message);
      // The decoded data must equal the full output at every tick, even where the message carried
      // no record for a player.
      expect(updates[GameUpdateType.Player]).toEqual(output.updates[GameUpdateType.Player]);
      expect(playerNameViewData).toEqual(output.playerNameViewData);
    }
    // On average, less than one record per output was copied, although the match has many players.
    expect(copied).toBeLessThan(outputs.length);
  });

  it("works in a worker thread", async () => {
    const script = new URL("./nodeWorker.ts", import.meta.url);
    // The worker starts from a line of plain JavaScript, which lets tsx load the TypeScript file.
    // JSON.stringify turns its URL into a quoted string literal. With `stdout: true`, the worker's
    // output isn't piped into the test output.
    const worker = new Worker(
      `import("tsx/esm/api").then((tsx) => tsx.tsImport(${JSON.stringify(script.href)}, "file:///"))`,
      { eval: true, stdout: true },
    );
    const inbox = new Inbox();
    worker.on("message", inbox.receive);
    // Messages sent while the script is still loading wait in the port until nodeWorker adds its
    // listener.
    worker.postMessage(init("start"));
    // The spawn is in turn 3, and its tiles arrive in the update at index 4.
    for (let i = 0; i < 10; i++) worker.postMessage(turn(i, i === 3 ? 820 : undefined));
    await inbox.until(() => inbox.updates.length === 10);
    // Stops the thread before the check, so that a failed expectation doesn't leave it running.
    await worker.terminate();
    // The spawn gave alice 52 tiles, and each takes two words.
    expect(inbox.updates.map((update) => update.packedTileUpdates.length)).toEqual([
      0, 0, 0, 0, 104, 0, 0, 0, 0, 0,
    ]);
  });
});
