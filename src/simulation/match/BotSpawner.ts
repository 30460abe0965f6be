/*
 * Turns a match ID into bots: names and ids come from one generator seeded by it, so the same
 * match ID and the same calls give the same bots.
 */
import { stringHash } from "../../protocol/textHash";
import { PlayerType } from "../../protocol/vocabulary";
import { BotExecution } from "../ai/BotExecution";
import { SeededRandom } from "../basics/SeededRandom";
import { SpawnExecution } from "../execution/player/SpawnExecution";
import { PlayerInfo } from "../model/PlayerInfo";
import { randomBotName } from "./playerNames";

/** Creates bots with random names. A bot joins the match when its `SpawnExecution` runs. */
export class BotSpawner {
  private readonly random: SeededRandom;

  constructor(private readonly gameID: string) {
    // `createGameRunner` seeds its generator for player ids with the bare hash. The offset keeps
    // the bots from drawing that same sequence.
    this.random = new SeededRandom(stringHash(gameID) + 2);
  }

  spawnBots(count: number): SpawnExecution[] {
    return Array.from({ length: count }, () => this.spawnBot(randomBotName(this.random)));
  }

  spawnBot(name: string): SpawnExecution {
    const info = new PlayerInfo(name, PlayerType.Bot, null, this.random.nextID());
    return new SpawnExecution(this.gameID, info, undefined, (bot) => new BotExecution(bot));
  }
}
