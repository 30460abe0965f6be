/*
 * Plays a match along with a `TestClient`, so that tests can compare its state with the server's.
 * Turns from the client's messages go through `read` and `run` into a real game runner. What the
 * runner puts out collects in a shared array, which `run` empties after each turn to send hashes
 * and winners back.
 */
import { randomUUID } from "node:crypto";
import type { ServerMessage } from "../../protocol/connection/serverMessages";
import { bigintReplacer } from "../../protocol/match/gameRecord";
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import type { Turn } from "../../protocol/match/intents";
import { createGameRunner } from "../../simulation/match/createGameRunner";
import type { GameRunner, RunnerOutput } from "../../simulation/match/GameRunner";
import type { Player } from "../../simulation/model/Player";
import { mapsIn } from "../replay/mapsIn";
import type { TestClient } from "./TestClient";

/** Runs the turns that a client receives, and reports hashes and winners like a page. */
export class SimulatedPage {
  /**
   * The key is the tick for which the runner reported the hash.
   */
  readonly hashes = new Map<number, number>();
  /** How many turns have been run. */
  turns = 0;

  static async open(client: TestClient): Promise<SimulatedPage> {
    const { gameStartInfo, myClientID = "" } = await client.receive("start");
    const outputs: RunnerOutput[] = [];
    const runner = await createGameRunner(gameStartInfo, mapsIn(["public"]), (output) =>
      outputs.push(output),
    );
    return new SimulatedPage(client, runner, myClientID, outputs);
  }

  private constructor(
    private readonly client: TestClient,
    readonly runner: GameRunner,
    private readonly clientID: string,
    private readonly outputs: RunnerOutput[],
  ) {
    // First the messages that came while the runner was being created, then the new ones. Nothing
    // is awaited in between, so none is lost or read twice.
    for (const message of client.messages) this.read(message);
    client.onMessage = (message) => this.read(message);
  }

  /** Called after every turn. */
  onTurn: (me: Player) => void = () => {};

  get me(): Player {
    return this.runner.game.playerByClientID(this.clientID) as Player;
  }

  private read(message: ServerMessage): void {
    if ("turns" in message) for (const turn of message.turns) this.run(turn);
    if (message.type === "turn") this.run(message.turn);
  }

  private run(turn: Turn): void {
    // Fills gaps with empty turns: if 3 turns have run and turn 5 arrives, turns 3 and 4 run
    // first.
    while (this.turns < turn.turnNumber) this.run({ turnNumber: this.turns, intents: [] });
    // A turn that has already run, as after a rejoin, is skipped.
    if (this.turns !== turn.turnNumber) return;
    this.turns++;
    this.runner.addTurn(turn);
    this.runner.executeNextTick();
    // `splice(0)` also empties the array, so no output is reported twice.
    for (const output of this.outputs.splice(0)) this.report(output);
    this.onTurn(this.me);
  }

  private report(output: RunnerOutput): void {
    if ("errMsg" in output) throw new Error(output.errMsg);
    for (const { tick, hash } of output.updates[GameUpdateType.Hash]) {
      this.hashes.set(tick, hash);
      this.client.send({ type: "hash", turnNumber: tick, hash });
    }
    // Drops the update's own `type`, which would otherwise overwrite "winner" in the spread below.
    for (const { type: _, ...win } of output.updates[GameUpdateType.Win]) {
      const report = { type: "winner", ...win, reportId: randomUUID(), outcomeDigest: "digest" };
      // JSON has no bigints, so the replacer converts them here, and `send` can then write the
      // plain copy without it.
      this.client.send(JSON.parse(JSON.stringify(report, bigintReplacer)));
    }
  }
}
