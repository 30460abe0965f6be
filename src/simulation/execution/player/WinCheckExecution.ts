/*
 * Decides when a match is over and who has won it. On ticks divisible by ten it adds up the land
 * per player or, in team mode, per team, then measures the largest owner against a share of the
 * land and two time limits. A win is reported to the game together with the statistics and makes
 * the execution inactive. `init` has to run before the first check, which otherwise throws.
 */
import type { AllPlayersStats } from "../../../protocol/match/playerStats";
import {
  GameMode,
  PlayerType,
  RankedType,
  type Team,
  TeamName,
} from "../../../protocol/vocabulary";
import { maxByValue } from "../../basics/maxByValue";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

export class WinCheckExecution implements Execution {
  /**
   * Counted from the end of the spawn phase: 2 hours and 50 minutes, or 102,000 ticks at ten ticks
   * per second.
   */
  static readonly HARD_TIME_LIMIT_SECONDS = 10_200;
  private active = true;
  private game: Game | null = null;

  init(game: Game): void {
    this.game = game;
  }

  tick(ticks: number): void {
    if (ticks % 10 !== 0) return;
    if (this.game === null) throw new Error("Not initialized");
    if (this.game.config().gameConfig().gameMode === GameMode.Team) this.checkTeams(this.game);
    else this.checkPlayers(this.game);
  }

  isActive(): boolean {
    return this.active;
  }

  private checkPlayers(game: Game): void {
    const land = new Map<Player, number>();
    for (const player of game.players()) land.set(player, player.numTilesOwned());
    const leader = maxByValue(land);
    if (leader === null) return;

    if (game.config().gameConfig().rankedType === RankedType.OneVOne) {
      const present = [...land.keys()].filter(
        (player) => player.type() === PlayerType.Human && !player.isDisconnected(),
      );
      // If both humans have disconnected, the list is empty and the land and time rules below
      // decide.
      if (present.length === 1) {
        game.setWinner(present[0], game.stats().stats());
        this.end(present[0].name());
        return;
      }
    }
    if (!this.isDecided(game, leader.numTilesOwned())) return;
    const { stats, gameEndTick } = endGameStats(game);
    game.setWinner(leader, stats, gameEndTick);
    this.end(leader.name());
  }

  private checkTeams(game: Game): void {
    const land = landOfTeams(game);
    const leader = maxByValue(land);
    // While the bots hold the most land no team wins, even after a time limit, because the limits
    // are tested only after this line.
    if (leader === null || leader === TeamName.Bot) return;
    if (!this.isDecided(game, land.get(leader) ?? 0)) return;
    const { stats, gameEndTick } = endGameStats(game);
    game.setWinner(leader, stats, gameEndTick);
    this.end(leader);
  }

  private isDecided(game: Game, tiles: number): boolean {
    const config = game.config();
    const playableLand = game.numLandTiles() - game.numTilesWithFallout();
    // Fallout shrinks the land that counts. With 1000 land tiles and 200 under fallout, 640 tiles
    // are exactly 80 percent, so a threshold of 80 needs 641.
    if ((tiles / playableLand) * 100 > config.percentageTilesOwnedToWin()) return true;
    const elapsedSeconds = (game.ticks() - config.numSpawnPhaseTurns()) / 10;
    const minutes = config.gameConfig().maxTimerValue;
    // A timer of 30 minutes runs out 18,000 ticks after the spawn phase. Without a timer, the hard
    // limit still ends the match.
    if (minutes !== undefined && elapsedSeconds >= minutes * 60) return true;
    return elapsedSeconds >= WinCheckExecution.HARD_TIME_LIMIT_SECONDS;
  }

  private end(winner: string): void {
    console.log(`${winner} has won the game`);
    this.active = false;
  }
}

/** The number of tiles that each team owns. */
export function landOfTeams(game: Game): Map<Team, number> {
  const land = new Map<Team, number>();
  for (const player of game.players()) {
    const team = player.team();
    if (team !== null) land.set(team, (land.get(team) ?? 0) + player.numTilesOwned());
  }
  return land;
}

/** The statistics, including the final land of all living players. */
function endGameStats(game: Game): { stats: AllPlayersStats; gameEndTick: number } {
  const stats = game.stats().stats();
  for (const player of game.players()) {
    const clientID = player.clientID();
    if (clientID === null) continue;
    stats[clientID] ??= {};
    stats[clientID].finalTiles = player.numTilesOwned();
    stats[clientID].playerType = player.type();
  }
  return { stats, gameEndTick: game.ticks() };
}
