/*
 * Carries messages between the page and the simulation's worker. The constructor creates the
 * worker, and initialize must succeed before start, sendTurn or a query is used. Requests that
 * expect a reply store a handler under their id, and receive passes the reply to it. Batches of
 * updates have no handler and go to the callback given to start, which should be set before the
 * first turn.
 */
import { generateID } from "../../../protocol/generateID";
import type { GameUpdate, TickErrorRecord } from "../../../protocol/match/gameUpdates";
import type { Turn } from "../../../protocol/match/intents";
import { PlayerUpdateDecoder } from "../../../protocol/match/playerChanges";
import type { TileRef } from "../../../protocol/match/terrain";
import type {
  BuildableUnit,
  InitMessage,
  MessageFromWorker,
  MessageToWorker,
  PlayerActions,
  PlayerProfile,
  QueryMessage,
  QueryResultMessage,
  QueryType,
} from "../../../protocol/match/workerMessages";
import type { UnitType } from "../../../protocol/vocabulary";
import { Cell } from "../../../simulation/board/Cell";
import type { MatchQueries } from "../view/MatchQueries";
import { workerScriptUrl } from "./workerScriptUrl";

const initTimeoutMs = 20_000;

/** The data for the simulation's start. The page can't use the map's buffers afterwards. */
export type SimulationSetup = Omit<InitMessage, "type" | "id">;

type UpdateCallback = (update: GameUpdate | TickErrorRecord) => void;
/**
 * All messages that answer a request by its id, which leaves out the batches.
 */
type Reply = Exclude<MessageFromWorker, { type: "game_update_batch" }>;

/** Connects the page to the worker that simulates one match. */
export class WorkerClient implements MatchQueries {
  private readonly worker: Worker;
  /**
   * Becomes true only with the worker's "initialized" reply. Until then, start, sendTurn and the
   * queries refuse to work.
   */
  private isInitialized = false;
  private updateCallback: UpdateCallback | null = null;
  /** The handlers by message id. Each handles one reply. */
  private readonly messageHandlers = new Map<string, (reply: Reply) => void>();
  /**
   * One decoder reads the updates of the whole match, in the order of their arrival.
   */
  private readonly playerChanges = new PlayerUpdateDecoder();

  constructor(private readonly setup: SimulationSetup) {
    this.worker = new Worker(workerScriptUrl(), { type: "module" });
    this.worker.onerror = (event) => console.error("Game worker failed to load:", event);
    this.worker.onmessage = ({ data }: MessageEvent<MessageFromWorker>) => this.receive(data);
  }

  initialize(): Promise<void> {
    return new Promise((resolve, reject) => {
      const id = generateID();
      const timeout = setTimeout(() => {
        // Without its handler, a reply that comes after the timeout finds nothing to call and is
        // ignored.
        this.messageHandlers.delete(id);
        reject(new Error("Worker initialization timeout"));
      }, initTimeoutMs);
      this.messageHandlers.set(id, (reply) => {
        clearTimeout(timeout);
        if (reply.type === "initialized") {
          this.isInitialized = true;
          resolve();
        } else {
          // An error text from the worker is passed on. An empty one, or a reply of an unexpected
          // type, gives the general message.
          reject(new Error((reply.type === "init_error" && reply.error) || "Worker init failed"));
        }
      });
      const { gameMap, miniGameMap } = this.setup.preloadedTerrainMapData ?? {};
      // The terrain's buffers are moved to the worker and not copied, which leaves the page's
      // arrays detached. Maps that are absent add nothing to the list.
      const transfer = [gameMap, miniGameMap].flatMap((map) => (map ? [map.terrain.buffer] : []));
      this.post({ ...this.setup, type: "init", id }, transfer);
    });
  }

  /** The callback receives all later updates in order. */
  start(callback: UpdateCallback): void {
    if (!this.isInitialized) throw new Error("Failed to initialize pathfinder");
    this.updateCallback = callback;
  }

  sendTurn(turn: Turn): void {
    if (!this.isInitialized) throw new Error("Worker not initialized");
    this.post({ type: "turn", turn });
  }

  playerProfile(playerID: number): Promise<PlayerProfile> {
    return this.sendQuery(
      { type: "player_profile", id: generateID(), playerID },
      ({ result }) => result,
    );
  }

  playerBorderTiles(playerID: string): Promise<{ borderTiles: ReadonlySet<TileRef> }> {
    return this.sendQuery(
      { type: "player_border_tiles", id: generateID(), playerID },
      ({ result }) => result,
    );
  }

  playerInteraction(
    playerID: string,
    x?: number,
    y?: number,
    units?: readonly UnitType[] | null,
  ): Promise<PlayerActions> {
    return this.sendQuery(
      { type: "player_actions", id: generateID(), playerID, x, y, units },
      ({ result }) => result,
    );
  }

  playerBuildables(
    playerID: string,
    x?: number,
    y?: number,
    units?: readonly UnitType[],
  ): Promise<BuildableUnit[]> {
    return this.sendQuery(
      { type: "player_buildables", id: generateID(), playerID, x, y, units },
      ({ result }) => result,
    );
  }

  attackAveragePosition(playerID: number, attackID: string): Promise<Cell | null> {
    // The reply has two separate coordinates. If either is null there is no position, so the
    // answer is null and not a cell.
    return this.sendQuery(
      { type: "attack_average_position", id: generateID(), playerID, attackID },
      ({ x, y }) => (x === null || y === null ? null : new Cell(x, y)),
    );
  }

  transportShipSpawn(playerID: string, targetTile: TileRef): Promise<TileRef | false> {
    return this.sendQuery(
      { type: "transport_ship_spawn", id: generateID(), playerID, targetTile },
      ({ result }) => result,
    );
  }

  /** Ends the worker. Promises of open queries never resolve. */
  cleanup(): void {
    this.worker.terminate();
    // An initialize that is still open loses its handler too, but its timer goes on and rejects it
    // in the end.
    this.messageHandlers.clear();
    this.updateCallback = null;
  }

  /**
   * Being async, it turns the failed check below into a rejected promise instead of an exception
   * at the call. The query's type also fixes the type of the reply that read receives.
   */
  private async sendQuery<Query extends QueryMessage, Answer>(
    query: Query,
    read: (reply: QueryResultMessage<Query["type"]>) => Answer,
  ): Promise<Answer> {
    if (!this.isInitialized) throw new Error("Worker not initialized");
    return new Promise((resolve) => {
      // The handler is stored before the query is posted, so that even a reply delivered at once
      // finds it.
      this.messageHandlers.set(query.id, (reply) => {
        if (isAnswerTo(query.type, reply)) resolve(read(reply));
      });
      this.post(query);
    });
  }

  private receive(message: MessageFromWorker): void {
    if (message.type === "game_update_batch") {
      for (const update of message.gameUpdates) {
        // Error records are passed on as they are, and other updates are decoded first. Without a
        // callback the argument isn't evaluated either, so the decoder doesn't read that update.
        this.updateCallback?.("errMsg" in update ? update : this.playerChanges.read(update));
      }
      return;
    }
    const handler = this.messageHandlers.get(message.id);
    // Removed before the call, so that a handler runs once at most, even if a second message has
    // the same id.
    this.messageHandlers.delete(message.id);
    handler?.(message);
  }

  /**
   * Whatever isn't in the transfer list is copied, so the page can go on using it.
   */
  private post(message: MessageToWorker, transfer: ArrayBuffer[] = []): void {
    this.worker.postMessage(message, transfer);
  }
}

function isAnswerTo<Type extends QueryType>(
  type: Type,
  reply: Reply,
): reply is Reply & QueryResultMessage<Type> {
  // Replies are named after their query: "player_profile" is answered by "player_profile_result".
  // The check also narrows the type for read.
  return reply.type === `${type}_result`;
}
