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

/** A turn whose intents are encoded as JSON. */
export interface EncodedTurn {
  turnNumber: number;
  intents: string;
}

export interface ReplayTask {
  startInfo: GameStartInfo;
  /** The other turns have no intents. */
  turns: Iterable<EncodedTurn> | AsyncIterable<EncodedTurn>;
  /** How many turns to replay. */
  numTurns: number;
  /**
   * Whether to run further turns without orders until there is a winner, or until there cannot be
   * one any more. If all human players are dead, the leader wins.
   */
  isPlayedOut?: boolean;
  siteFolders: readonly string[];
}

/** A task whose turns another thread reads with `readPages`. */
export interface ThreadReplayTask extends Omit<ReplayTask, "turns"> {
  turns: MessagePort;
}

export interface Outcome {
  winner: Winner;
  allPlayersStats: AllPlayersStats;
  gameEndTick?: number;
  /** The client ids of the three leaders by land: null for nations and players who have left. */
  podium?: (string | null)[];
}

/** What only the simulation knows. Players are given by client id. */
export interface ReplayResult {
  /** The replay stops as soon as there is a winner. */
  outcome?: Outcome;
  /** By turn. */
  hashes: Map<number, number>;
  /** The players who have not spawned. */
  unplaced: string[];
  teams: Record<string, string>;
  /** By nation id. */
  nations: Map<string, Difficulty>;
  tookOver: string[];
}

export function replayInThread({ turns, ...task }: ThreadReplayTask): Promise<ReplayResult> {
  return replayMatch({ ...task, turns: readPages(turns) });
}

export async function replayMatch(task: ReplayTask): Promise<ReplayResult> {
  const { startInfo, turns, numTurns, isPlayedOut = false } = task;
  const observer = new MatchObserver();
  const maps = mapsIn(task.siteFolders);
  const runner = await createGameRunner(startInfo, maps, (output) => observer.read(output));
  const { game } = runner;
  let turnNumber = 0;
  const run = (intents: TurnIntent[]) => {
    runner.addTurn({ turnNumber: turnNumber++, intents });
    runner.executeNextTick(0, { isWatched: false });
  };
  const runEmptyTurns = (end: number) => {
    while (turnNumber < end && !observer.outcome) run([]);
  };
  for await (const turn of turns) {
    runEmptyTurns(turn.turnNumber);
    if (observer.outcome) break;
    run(JSON.parse(turn.intents));
  }
  runEmptyTurns(numTurns);
  while (isPlayedOut && turnNumber < maxTurns(game) && !observer.outcome) {
    run([]);
    if (areHumansDead(game)) observer.outcome ??= victoryOfLeader(game);
  }
  const { outcome, hashes } = observer;
  return {
    outcome: outcome && { ...outcome, podium: podiumOf(game) },
    hashes,
    ...describePlayers(game),
    tookOver: observer.tookOver(game),
  };
}

function areHumansDead(game: Game): boolean {
  return !game.inSpawnPhase() && game.players().every((player) => player.clientID() === null);
}

function victoryOfLeader(game: Game): Outcome | undefined {
  const land = landOfTeams(game);
  // The team of the bots cannot win.
  land.delete(TeamName.Bot);
  const team = maxByValue(land);
  const player = maxByValue(
    new Map(game.players().map((living) => [living, living.numTilesOwned()])),
  );
  if (!player) return undefined;
  return {
    winner: winnerOf(game, team ?? player),
    allPlayersStats: game.stats().stats(),
    gameEndTick: game.ticks(),
  };
}

function podiumOf(game: Game): (string | null)[] {
  const byLand = [...game.players()].sort((a, b) => b.numTilesOwned() - a.numTilesOwned());
  return (
    byLand
      // A bot only has a place if it leads.
      .filter((player, index) => index === 0 || player.type() !== PlayerType.Bot)
      .slice(0, 3)
      .map((player) => (player.isDisconnected() ? null : player.clientID()))
  );
}

/** A match without a winner by then stays without one, for example because bots lead. */
function maxTurns(game: Game): number {
  const config = game.config();
  const { maxTimerValue = Number.POSITIVE_INFINITY } = config.gameConfig();
  const seconds = Math.min(maxTimerValue * 60, WinCheckExecution.HARD_TIME_LIMIT_SECONDS);
  return config.numSpawnPhaseTurns() + 10 * seconds + 20;
}

/** Collects the updates that a page would get. */
class MatchObserver {
  outcome?: Outcome;
  readonly hashes = new Map<number, number>();
  private readonly takeoverPlayers = new Set<number | null>();

  read(output: RunnerOutput): void {
    if ("errMsg" in output) throw new Error(output.stack ?? output.errMsg);
    const { updates } = output;
    for (const { tick, hash } of updates[GameUpdateType.Hash]) this.hashes.set(tick, hash);
    for (const { winner, allPlayersStats, gameEndTick } of updates[GameUpdateType.Win]) {
      this.outcome ??= { winner, allPlayersStats, gameEndTick };
    }
    for (const { message, playerID } of updates[GameUpdateType.DisplayEvent]) {
      if (message === "events_display.nation_reincarnation") this.takeoverPlayers.add(playerID);
    }
  }

  tookOver(game: Game): string[] {
    return humansOf(game)
      .filter(({ player }) => this.takeoverPlayers.has(player.smallID()))
      .map(({ clientID }) => clientID);
  }
}

function describePlayers(game: Game): Pick<ReplayResult, "unplaced" | "teams" | "nations"> {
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
