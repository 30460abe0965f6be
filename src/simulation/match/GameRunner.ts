/*
 * Drives a match tick by tick. `init` adds the starting executions and has to run before the first
 * turn. After that, `addTurn` queues turns, and `executeNextTick` takes the oldest, adds its
 * executions to the game, runs one tick, refreshes the name labels and hands the result to the
 * `output` callback. A thrown `Error` goes out through the same callback as a record. The label
 * data and the set of labelled players are kept from tick to tick.
 */
import type {
  GameUpdate,
  GameUpdates,
  NameViewData,
  TickErrorRecord,
} from "../../protocol/match/gameUpdates";
import type { Turn } from "../../protocol/match/intents";
import { PlayerType, UnitType } from "../../protocol/vocabulary";
import { logClock } from "../basics/diagnostics";
import { AutoSpawnExecution } from "../execution/player/AutoSpawnExecution";
import { WinCheckExecution } from "../execution/player/WinCheckExecution";
import { RecomputeRailClusterExecution } from "../execution/rail/RecomputeRailClusterExecution";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { ExecutionManager } from "./ExecutionManager";
import { placeNameLabel } from "./nameLabels";

const LABEL_UPDATE_TICKS = 30;

export type RunnerOutput = GameUpdate | TickErrorRecord;

/** Runs a match. Each turn is one tick, and each tick gives one update for the page. */
export class GameRunner {
  private readonly turns: Turn[] = [];
  private isExecuting = false;
  private readonly playerViewData: Record<string, NameViewData> = {};
  private readonly labeledPlayers = new Set<Player>();
  private lastLabelInterval = 0;

  constructor(
    readonly game: Game,
    private readonly execManager: ExecutionManager,
    private readonly output: (output: RunnerOutput) => void,
    private readonly match: { gameID: string; aiControlledClientIDs: readonly string[] },
  ) {}

  /** Adds the executions that start without an order. Their sequence affects the match's state. */
  init(): void {
    const { game, execManager } = this;
    const { gameID, aiControlledClientIDs } = this.match;
    const config = game.config();
    if (config.isRandomSpawn()) this.add(execManager.spawnPlayers());
    this.add(execManager.spawnBots(config.bots()));
    if (config.spawnNations()) this.add(execManager.nationExecutions());
    this.add(execManager.humanAiExecutions(aiControlledClientIDs));
    if (config.autoSpawnUnplacedHumans()) this.add([new AutoSpawnExecution(gameID)]);
    this.add([new WinCheckExecution()]);
    if (!config.isUnitDisabled(UnitType.Factory)) {
      this.add([new RecomputeRailClusterExecution(game.railNetwork())]);
    }
  }

  private add(executions: readonly Execution[]): void {
    for (const execution of executions) this.game.addExecution(execution);
  }

  addTurn(turn: Turn): void {
    this.turns.push(turn);
  }

  pendingTurns(): number {
    return this.turns.length;
  }

  /**
   * Returns whether a tick ran without an error. To save time, a tick that no page shows
   * (`isWatched: false`) has no player updates and moves no name labels.
   */
  executeNextTick(pendingTurns = 0, { isWatched = true } = {}): boolean {
    // Stops a nested call, for example from the `output` callback, before it takes a turn from the
    // queue.
    if (this.isExecuting) return false;
    const turn = this.turns.shift();
    if (turn === undefined) return false;

    this.isExecuting = true;
    try {
      // The executions are created before the tick, so the tick that ends the spawn phase comes
      // too late to release deferred orders. They start with the next turn.
      this.add(this.execManager.createExecs(turn));
      const start = logClock();
      const updates = this.game.executeNextTick(isWatched);
      // Covers only the game's own tick, without the creation of executions or the labels.
      const duration = logClock() - start;
      if (isWatched) this.placeNameLabels();
      this.report(updates, duration, pendingTurns);
      return true;
    } catch (error) {
      // Other thrown values needn't have a message or stack to send, so they are only logged and
      // the page gets no output for this turn.
      if (!(error instanceof Error)) {
        console.error("Game tick error:", error);
        return false;
      }
      console.error("Game tick error:", error.message);
      this.output({ errMsg: error.message, stack: error.stack });
      return false;
    } finally {
      this.isExecuting = false;
    }
  }

  private report(updates: GameUpdates, tickExecutionDuration: number, pendingTurns: number): void {
    const { game } = this;
    const packedTileUpdates = game.drainPackedTileUpdates();
    const packedMotionPlans = game.drainPackedMotionPlans();
    // If `packedMotionPlans` is falsy, its key is left out of the update. The label record is the
    // same object each time, so labels from earlier ticks go out again.
    this.output({
      tick: game.ticks(),
      packedTileUpdates,
      ...(packedMotionPlans && { packedMotionPlans }),
      updates,
      playerNameViewData: this.playerViewData,
      tickExecutionDuration,
      pendingTurns,
    });
  }

  /**
   * Updates all labels every 30 ticks. In the spawn phase, updates humans and nations every second
   * tick, because these players may still change their spawn.
   */
  private placeNameLabels(): void {
    const { game, labeledPlayers } = this;
    const ticks = game.ticks();
    const inSpawnPhase = game.inSpawnPhase();
    const interval = Math.floor(ticks / LABEL_UPDATE_TICKS);
    // Compares intervals instead of testing `ticks % 30`, because unwatched ticks skip this
    // method. If the last watched tick was 28 (interval 0) and the next is 31 (interval 1), the
    // update is still made.
    const isDue = ticks < 3 || interval > this.lastLabelInterval;
    this.lastLabelInterval = interval;
    const isSpawnUpdate = inSpawnPhase && ticks % 2 === 0;
    for (const player of game.allPlayers()) {
      if (!player.isAlive()) {
        // Forgetting the player makes them count as new if they are alive again after the spawn
        // phase.
        labeledPlayers.delete(player);
        continue;
      }
      // Gives players who first appear after the spawn phase a label at once, instead of up to 30
      // ticks later.
      const isNew = !inSpawnPhase && !labeledPlayers.has(player);
      labeledPlayers.add(player);
      if (isDue || isNew || (isSpawnUpdate && player.type() !== PlayerType.Bot)) {
        this.playerViewData[player.id()] = placeNameLabel(game, player);
      }
    }
  }
}
