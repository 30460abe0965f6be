import type { GameStartInfo } from "../../src/protocol/gameStart";
import { GameUpdateType, type NameViewData } from "../../src/protocol/gameUpdates";
import type { Turn } from "../../src/protocol/intents";
import type { Winner } from "../../src/protocol/winner";
import { WinCheckExecution } from "../../src/simulation/execution/player/WinCheckExecution";
import { createGameRunner } from "../../src/simulation/match/createGameRunner";
import type { Game } from "../../src/simulation/model/Game";
import { localMaps } from "./localMaps";

/** How often a record holds the state of the match. */
const HASH_PERIOD = 100;

export interface MatchScript {
  startInfo: GameStartInfo;
  /** Of a match that is played again; it ends with them. */
  turns?: readonly Turn[];
}

export interface Match {
  startInfo: GameStartInfo;
  game: Game;
  /** As they were played, with the hashes of this time. */
  turns: Turn[];
  winner: Winner | null;
  nameLabels: Record<string, NameViewData>;
  tickMs: number[];
  loadMs: number;
  /** How many hashes of the record were compared, and the first tick that was not the same. */
  comparison: { hashes: number; firstDifference: number | null };
}

/** Plays a match as fast as it goes: to its winner, to a number of ticks or to its last turn. */
export async function runMatch(
  { startInfo, turns: script }: MatchScript,
  ticks: number,
  onTick: (match: Match) => void,
): Promise<Match> {
  const start = performance.now();
  const maps = await localMaps(startInfo.config.gameMap);
  let failure: Error | null = null;
  const runner = await createGameRunner(startInfo, maps, (output) => {
    if ("errMsg" in output) {
      failure = new Error(`tick ${match.turns.length - 1}: ${output.stack ?? output.errMsg}`);
      return;
    }
    match.nameLabels = output.playerNameViewData;
    for (const { winner } of output.updates[GameUpdateType.Win]) match.winner = winner;
    for (const { tick, hash } of output.updates[GameUpdateType.Hash]) note(match, tick, hash);
  });
  const note = (match: Match, tick: number, hash: number) => {
    if (tick % HASH_PERIOD === 0) match.turns[tick].hash = hash;
    const recorded = script?.[tick].hash;
    if (typeof recorded !== "number") return;
    match.comparison.hashes++;
    if (recorded !== hash) match.comparison.firstDifference ??= tick;
  };

  const { game } = runner;
  const match: Match = {
    startInfo,
    game,
    turns: [],
    winner: null,
    nameLabels: {},
    tickMs: [],
    loadMs: performance.now() - start,
    comparison: { hashes: 0, firstDifference: null },
  };
  const end = Math.min(ticks, script?.length ?? hardEnd(game));
  while (match.turns.length < end && (script || match.winner === null)) {
    const turnNumber = match.turns.length;
    const turn = { turnNumber, intents: script?.[turnNumber].intents ?? [] };
    match.turns.push(turn);
    runner.addTurn(turn);
    const start = performance.now();
    runner.executeNextTick();
    match.tickMs.push(performance.now() - start);
    if (failure) throw failure;
    onTick(match);
  }
  return match;
}

/** A team match that the bots lead goes on without a winner. */
function hardEnd(game: Game): number {
  const seconds = WinCheckExecution.HARD_TIME_LIMIT_SECONDS;
  return game.config().numSpawnPhaseTurns() + 10 * seconds + 10;
}
