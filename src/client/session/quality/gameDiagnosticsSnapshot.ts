/*
 * Condenses a `GameView` into a flat object of counts and settings. It goes through the players
 * once for the totals and reads the rest directly from the view. The result holds the values of
 * the moment of the call and doesn't follow the match.
 */
import type { PublicGameType } from "../../../protocol/lobby/tiers";
import { PlayerType } from "../../../protocol/vocabulary";
import type { GameView } from "../view/GameView";

export type GameDiagnosticsSnapshot = ReturnType<typeof gameDiagnosticsSnapshot>;

/** The facts about a match that affect the load on the device. */
export function gameDiagnosticsSnapshot(game: GameView, publicGameType?: PublicGameType) {
  const { gameMap, gameMapSize, gameMode, gameType } = game.config().gameConfig();
  const players = game.playerViews();
  // Each type has to start at 0, because `++` on a missing key would give `NaN`.
  const counts = { [PlayerType.Human]: 0, [PlayerType.Bot]: 0, [PlayerType.Nation]: 0 };
  let activeAttackCount = 0;
  let animatedPlayerCount = 0;
  for (const player of players) {
    counts[player.type()]++;
    activeAttackCount += player.outgoingAttacks().length;
    // An animated palette counts only while its player owns tiles.
    if (player.hasAnimatedPalette() && player.numTilesOwned() > 0) animatedPlayerCount++;
  }
  return {
    tick: game.ticks(),
    pendingTurns: game.pendingTurns(),
    mapType: gameMap,
    mapSize: gameMapSize,
    gameMode,
    gameType,
    publicGameType,
    playerCount: players.length,
    humanCount: counts[PlayerType.Human],
    botCount: counts[PlayerType.Bot],
    nationCount: counts[PlayerType.Nation],
    unitCount: game.units().length,
    activeAttackCount,
    animatedPlayerCount,
  };
}
