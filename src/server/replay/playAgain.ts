import type { MessagePort } from "node:worker_threads";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import type { TurnIntent } from "../../protocol/match/intents";
import type { AllPlayersStats } from "../../protocol/match/playerStats";
import type { Winner } from "../../protocol/match/winner";
import { type Difficulty, PlayerType, TeamName } from "../../protocol/vocabulary";
import { maxByValue } from "../../simulation/basics/maxByValue";
import {
  landOfTeams,
  WinCheckExecution,
} from "../../simulation/execution/player/WinCheckExecution";
import { createGameRunner } from "../../simulation/match/createGameRunner";
import type { RunnerOutput } from "../../simulation/match/GameRunner";
import type { Game } from "../../simulation/model/Game";
import { winnerOf } from "../../simulation/state/winnerOf";
import { readPages } from "../threads/pages";
import { mapsIn } from "./mapsIn";

export interface ReplayTask {
  startInfo: GameStartInfo;
  /** The intents of every turn, as JSON. */
  turns: Iterable<string> | AsyncIterable<string>;
  /**
   * Goes on without anybody's orders until there is a winner, or cannot be one any more. When no
   * player has land any more, whoever leads has won.
   */
  isPlayedOut?: boolean;
  siteFolders: readonly string[];
}

/** A task as another thread gets it. */
export interface SentReplayTask extends Omit<ReplayTask, "turns"> {
  turns: MessagePort;
}

export interface Outcome {
  winner: Winner;
  allPlayersStats: AllPlayersStats;
  gameEndTick?: number;
  /** Who has most land, by client id: null for a nation, and for whoever has left. */
  podium?: (string | null)[];
}

/** What only the simulation knows. Players go by their client ids. */
export interface Finding {
  /** The match is played no further than this. */
  outcome?: Outcome;
  hashes: Map<number, number>;
  /** Who has found no place on the map. */
  unplaced: string[];
  teams: Record<string, string>;
  nations: Map<string, Difficulty>;
  /** Who has gone on in the place of a nation. */
  tookOver: string[];
}

export function playSentAgain({ turns, ...task }: SentReplayTask): Promise<Finding> {
  return playAgain({ ...task, turns: readPages(turns) });
}

export async function playAgain(task: ReplayTask): Promise<Finding> {
  const { startInfo, turns, isPlayedOut = false } = task;
  const watch = new Watch();
  const maps = mapsIn(task.siteFolders);
  const runner = await createGameRunner(startInfo, maps, (output) => watch.read(output));
  const { game } = runner;
  let turnNumber = 0;
  const run = (intents: TurnIntent[]) => {
    runner.addTurn({ turnNumber: turnNumber++, intents });
    runner.executeNextTick(0, { isWatched: false });
  };
  for await (const intents of turns) {
    run(JSON.parse(intents));
    if (watch.outcome) break;
  }
  while (isPlayedOut && turnNumber < lastTurn(game) && !watch.outcome) {
    run([]);
    if (isLost(game)) watch.outcome ??= victoryOfLeader(game);
  }
  const { outcome, hashes } = watch;
  return {
    outcome: outcome && { ...outcome, podium: podiumOf(game) },
    hashes,
    ...describePlayers(game),
    tookOver: watch.tookOver(game),
  };
}

function isLost(game: Game): boolean {
  return !game.inSpawnPhase() && game.players().every((player) => player.clientID() === null);
}

function victoryOfLeader(game: Game): Outcome | undefined {
  const land = landOfTeams(game);
  // Tribes win no match.
  land.delete(TeamName.Bot);
  const team = maxByValue(land);
  const player = maxByValue(new Map(game.players().map((one) => [one, one.numTilesOwned()])));
  if (!player) return undefined;
  return {
    winner: winnerOf(game, team ?? player),
    allPlayersStats: game.stats().stats(),
    gameEndTick: game.ticks(),
  };
}

function podiumOf(game: Game): (string | null)[] {
  return game
    .players()
    .filter((player) => player.type() !== PlayerType.Bot)
    .sort((a, b) => b.numTilesOwned() - a.numTilesOwned())
    .slice(0, 3)
    .map((player) => (player.isDisconnected() ? null : player.clientID()));
}

/** Who has not won by then never will: bots can lead for ever. */
function lastTurn(game: Game): number {
  const config = game.config();
  const { maxTimerValue = Number.POSITIVE_INFINITY } = config.gameConfig();
  const seconds = Math.min(maxTimerValue * 60, WinCheckExecution.HARD_TIME_LIMIT_SECONDS);
  return config.numSpawnPhaseTurns() + 10 * seconds + 20;
}

/** Listens to a match as a page would. */
class Watch {
  outcome?: Outcome;
  readonly hashes = new Map<number, number>();
  private readonly returned = new Set<number | null>();

  read(output: RunnerOutput): void {
    if ("errMsg" in output) throw new Error(output.stack ?? output.errMsg);
    const { updates } = output;
    for (const { tick, hash } of updates[GameUpdateType.Hash]) this.hashes.set(tick, hash);
    for (const { winner, allPlayersStats, gameEndTick } of updates[GameUpdateType.Win]) {
      this.outcome ??= { winner, allPlayersStats, gameEndTick };
    }
    for (const { message, playerID } of updates[GameUpdateType.DisplayEvent]) {
      if (message === "events_display.nation_reincarnation") this.returned.add(playerID);
    }
  }

  tookOver(game: Game): string[] {
    return humansOf(game)
      .filter(({ player }) => this.returned.has(player.smallID()))
      .map(({ clientID }) => clientID);
  }
}

function describePlayers(game: Game): Pick<Finding, "unplaced" | "teams" | "nations"> {
  const humans = humansOf(game);
  const nations = game.allPlayers().filter((player) => player.type() === PlayerType.Nation);
  return {
    unplaced: humans.filter(({ player }) => !player.hasSpawned()).map(({ clientID }) => clientID),
    teams: Object.fromEntries(
      humans.flatMap(({ clientID, player }) => {
        const team = player.team();
        return team === null ? [] : [[clientID, team]];
      }),
    ),
    nations: new Map(
      nations.map((nation) => [
        nation.id(),
        game.config().nationAIDifficultyForNationId(nation.id()),
      ]),
    ),
  };
}

function humansOf(game: Game) {
  return game.allPlayers().flatMap((player) => {
    const clientID = player.clientID();
    return clientID === null ? [] : [{ clientID, player }];
  });
}
