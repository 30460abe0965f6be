/*
 * Lets a `ComputerPlayer` act for the human with the given client ID. The constructor prepares the
 * random choices, `init` looks up the player and connects it to the computer, and each `tick` is
 * passed on while the player lives. Without a player, the execution is inactive from `init` on.
 */
import { stringHash } from "../../protocol/textHash";
import { Relation } from "../../protocol/vocabulary";
import { SeededRandom } from "../basics/SeededRandom";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { ActionSchedule, drawTroopRatios, type TroopRatios } from "./actionSchedule";
import { ComputerPlayer } from "./ComputerPlayer";

/** Plays for a human whom the match has given to the computer, but doesn't spawn the player. */
export class AiPlayerExecution implements Execution {
  private readonly random: SeededRandom;
  private readonly ratios: TroopRatios;
  private controlled: { player: Player; computerPlayer: ComputerPlayer } | null = null;
  private active = true;

  constructor(
    gameID: string,
    private readonly clientID: string,
  ) {
    // The seed depends only on the client and the match, so a replay makes the same draws. Ratios,
    // schedule and computer player share this generator, so reordering their draws changes the
    // play.
    this.random = new SeededRandom(stringHash(clientID) + stringHash(gameID) + 17);
    this.ratios = drawTroopRatios(this.random);
  }

  init(game: Game): void {
    const schedule = new ActionSchedule(this.random, 65, 80);
    const player = game.playerByClientID(this.clientID);
    if (player === null) {
      console.warn(`AiPlayerExecution: no player for clientID ${this.clientID}`);
      this.active = false;
      return;
    }
    const { random, ratios } = this;
    const computerPlayer = new ComputerPlayer(
      random,
      game,
      player,
      schedule,
      ratios,
      Relation.Neutral,
    );
    this.controlled = { player, computerPlayer };
  }

  isActive(): boolean {
    return this.active;
  }

  tick(ticks: number): void {
    // `active` is never set back to true, so one tick without a living player ends the execution
    // for good.
    if (this.controlled?.player.isAlive()) this.controlled.computerPlayer.tick(ticks);
    else this.active = false;
  }
}
