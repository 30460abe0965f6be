/*
 * Receives messages for one match and posts the results through a callback, so it doesn't depend
 * on the kind of worker. An init message creates the runner, and all other messages wait for it.
 * Turns are queued and run in batches by a scheduled drain, while queries are answered as soon as
 * the runner is ready. During a drain, the runner's callback collects outputs in `batch`, which
 * are then encoded and posted as one message.
 */
import { PlayerUpdateEncoder } from "../../../protocol/match/playerChanges";
import type {
  InitMessage,
  MessageFromWorker,
  MessageToWorker,
} from "../../../protocol/match/workerMessages";
import { runSoon } from "../../basics/runSoon";
import { MapLoader } from "../../board/MapLoader";
import { answerQuery } from "../answerQuery";
import { createGameRunner } from "../createGameRunner";
import type { GameRunner, RunnerOutput } from "../GameRunner";

type Post = (message: MessageFromWorker, transfer: ArrayBuffer[]) => void;

/**
 * The keys are also the list of accepted types: `receive` treats a type without its own entry here
 * as unknown. The Record type demands an entry for each new message type.
 */
const failureTexts: Record<Exclude<MessageToWorker["type"], "init">, string> = {
  turn: "Failed to process turn:",
  player_actions: "Failed to get actions:",
  player_buildables: "Failed to get buildables:",
  player_profile: "Failed to get profile:",
  player_border_tiles: "Failed to get border tiles:",
  attack_average_position: "Failed to get attack average position:",
  transport_ship_spawn: "Failed to spawn transport ship:",
};

/** Runs one match in a worker for a page. Logs requests that fail, and doesn't answer them. */
export class SimulationHost {
  /**
   * Null before init and after a failed one.
   */
  private runner: Promise<GameRunner> | null = null;
  private batch: RunnerOutput[] = [];
  private isDrainScheduled = false;
  /**
   * Kept for the whole match, because it writes only changes since earlier updates. Each output
   * must pass through it once, in order.
   */
  private readonly playerChanges = new PlayerUpdateEncoder();

  constructor(private readonly post: Post) {}

  async receive(message: MessageToWorker): Promise<void> {
    if (message.type === "init") {
      await this.init(message);
    } else if (Object.hasOwn(failureTexts, message.type)) {
      try {
        if (this.runner === null) throw new Error("Game runner not initialized");
        // Calls that wait for the same promise continue in the order they began, so turns stay in
        // order. If init fails, each waiting message is logged with its own text.
        this.handle(await this.runner, message);
      } catch (error) {
        console.error(failureTexts[message.type], error);
      }
    } else {
      console.warn("Unknown message :", message);
    }
  }

  private async init(message: InitMessage): Promise<void> {
    const { id, gameStartInfo, gameEnv, mapsBaseUrl = "/maps", preloadedTerrainMapData } = message;
    const maps =
      preloadedTerrainMapData ??
      new MapLoader(mapsBaseUrl, "", (url, options) => fetch(url, options));
    // Not awaited here, so that turns and queries that arrive meanwhile can wait for it too.
    this.runner = createGameRunner(
      gameStartInfo,
      maps,
      (output) => this.batch.push(output),
      gameEnv,
    );
    try {
      await this.runner;
      // Init began waiting before any later message could, so this goes out before their results.
      this.post({ type: "initialized", id }, []);
    } catch (error) {
      console.error("Worker init failed:", error);
      // Lets a later init try again.
      this.runner = null;
      const text = error instanceof Error ? error.message : String(error);
      this.post({ type: "init_error", id, error: text }, []);
    }
  }

  private handle(runner: GameRunner, message: Exclude<MessageToWorker, InitMessage>): void {
    if (message.type === "turn") {
      runner.addTurn(message.turn);
      this.scheduleDrain(runner);
    } else {
      this.post(answerQuery(runner.game, message), []);
    }
  }

  private scheduleDrain(runner: GameRunner): void {
    if (this.isDrainScheduled) return;
    this.isDrainScheduled = true;
    runSoon(() => {
      // Reset first, or the call below that schedules the next drain would return at once.
      this.isDrainScheduled = false;
      try {
        this.drainTurns(runner);
      } catch (error) {
        console.error("Worker drain failed:", error);
      }
      if (runner.pendingTurns() > 0) this.scheduleDrain(runner);
    });
  }

  /** Runs one batch of the pending turns. Between two batches, the worker answers queries. */
  private drainTurns(runner: GameRunner): void {
    this.batch = [];
    // Fixed for the batch. Turns that arrive later count for the next one.
    let ticksLeft = ticksPerBatch(runner.pendingTurns());
    while (ticksLeft > 0) {
      const pendingTurns = runner.pendingTurns();
      // The page shows only the state after the last tick of a batch.
      const isWatched = ticksLeft === 1 || pendingTurns === 1;
      // With 2 turns left and 4 ticks allowed, the second tick is the watched one, because only
      // one turn is pending by then. A false result ends the batch early, and the outputs so far
      // are still posted.
      if (!runner.executeNextTick(pendingTurns, { isWatched })) break;
      ticksLeft--;
    }
    this.postGameUpdateBatch(this.batch);
  }

  private postGameUpdateBatch(gameUpdates: RunnerOutput[]): void {
    if (gameUpdates.length === 0) return;
    const transfer: ArrayBuffer[] = [];
    const messages = gameUpdates.map((output) => {
      if ("errMsg" in output) return output;
      const update = this.playerChanges.write(output);
      // Transferred buffers move to the receiver without a copy and can't be used here after the
      // post. A buffer may be listed only once.
      transfer.push(update.packedTileUpdates.buffer, update.playerChanges.numbers.buffer);
      if (update.packedMotionPlans) transfer.push(update.packedMotionPlans.buffer);
      return update;
    });
    this.post({ type: "game_update_batch", gameUpdates: messages }, transfer);
  }
}

/**
 * A long backlog gets large batches, which need fewer messages and player updates. A short one
 * gets small batches, so queries wait less. For example, 41 turns give 16, 40 give 12, 16 give 8
 * and 6 give 4.
 */
function ticksPerBatch(pendingTurns: number): number {
  if (pendingTurns > 40) return 16;
  if (pendingTurns > 16) return 12;
  return pendingTurns > 6 ? 8 : 4;
}
