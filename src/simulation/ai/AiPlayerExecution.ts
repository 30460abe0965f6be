import { stringHash } from "../../protocol/textHash";
import { Relation } from "../../protocol/vocabulary";
import { SeededRandom } from "../basics/SeededRandom";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { ComputerPlayer } from "./ComputerPlayer";
import { drawTroopRatios, Rhythm, type TroopRatios } from "./rhythm";

/** Plays for a human whose seat the match gave to the computer. It does not place the player. */
export class AiPlayerExecution implements Execution {
  private readonly random: SeededRandom;
  private readonly ratios: TroopRatios;
  private seat: { player: Player; mind: ComputerPlayer } | null = null;
  private active = true;

  constructor(
    gameID: string,
    private readonly clientID: string,
  ) {
    this.random = new SeededRandom(stringHash(clientID) + stringHash(gameID) + 17);
    this.ratios = drawTroopRatios(this.random);
  }

  init(game: Game): void {
    const rhythm = new Rhythm(this.random, 65, 80);
    const player = game.playerByClientID(this.clientID);
    if (player === null) {
      console.warn(`AiPlayerExecution: no player for clientID ${this.clientID}`);
      this.active = false;
      return;
    }
    const { random, ratios } = this;
    const mind = new ComputerPlayer(random, game, player, rhythm, ratios, Relation.Neutral);
    this.seat = { player, mind };
  }

  isActive(): boolean {
    return this.active;
  }

  tick(ticks: number): void {
    if (this.seat?.player.isAlive()) this.seat.mind.tick(ticks);
    else this.active = false;
  }
}
