import type { GameStartInfo } from "../../src/protocol/match/gameStart";
import type { Turn, TurnIntent } from "../../src/protocol/match/intents";
import { WinCheckExecution } from "../../src/simulation/execution/player/WinCheckExecution";
import { createGameRunner } from "../../src/simulation/match/createGameRunner";
import type { Game } from "../../src/simulation/model/Game";
import { localMaps } from "./localMaps";
import { MatchLog } from "./MatchLog";

export interface MatchScript {
  startInfo: GameStartInfo;
  /** The turns of a recorded match, which ends after the last one. */
  turns?: readonly Turn[];
  /** Returns the humans' orders in a new match. Called before every tick. */
  commands?(game: Game): TurnIntent[];
}

export interface Match {
  startInfo: GameStartInfo;
  game: Game;
  log: MatchLog;
  loadMs: number;
}

/** Plays a match at full speed: to its winner, to a number of ticks or to its last turn. */
export async function runMatch(
  { startInfo, turns: script, commands = () => [] }: MatchScript,
  ticks: number,
  onTick: (match: Match) => void,
): Promise<Match> {
  const start = performance.now();
  const log = new MatchLog(script);
  const maps = await localMaps(startInfo.config.gameMap);
  const runner = await createGameRunner(startInfo, maps, (output) => log.read(output));
  const { game } = runner;
  const match = { startInfo, game, log, loadMs: performance.now() - start };

  const end = Math.min(ticks, script?.length ?? hardEnd(game));
  for (let turnNumber = 0; turnNumber < end; turnNumber++) {
    if (!script && log.winner !== null) break;
    const turn = { turnNumber, intents: script?.[turnNumber].intents ?? commands(game) };
    log.turns.push(turn);
    runner.addTurn(turn);
    const start = performance.now();
    if (!runner.executeNextTick(0, { isWatched: false }))
      throw new Error(`tick ${turnNumber} failed`);
    log.tickMs.push(performance.now() - start);
    onTick(match);
  }
  return match;
}

/** The latest end of a match. A team match that bots lead has no winner. */
function hardEnd(game: Game): number {
  const seconds = WinCheckExecution.HARD_TIME_LIMIT_SECONDS;
  return game.config().numSpawnPhaseTurns() + 10 * seconds + 10;
}
