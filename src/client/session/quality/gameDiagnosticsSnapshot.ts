import type { PublicGameType } from "../../../protocol/lobby/tiers";
import { PlayerType } from "../../../protocol/vocabulary";
import type { GameView } from "../view/GameView";

export type GameDiagnosticsSnapshot = ReturnType<typeof gameDiagnosticsSnapshot>;

/** What the match asks of a device. */
export function gameDiagnosticsSnapshot(game: GameView, publicGameType?: PublicGameType) {
  const { gameMap, gameMapSize, gameMode, gameType } = game.config().gameConfig();
  const players = game.playerViews();
  const count = (type: PlayerType) => players.filter((player) => player.type() === type).length;
  return {
    tick: game.ticks(),
    pendingTurns: game.pendingTurns(),
    mapType: gameMap,
    mapSize: gameMapSize,
    gameMode,
    gameType,
    publicGameType,
    playerCount: players.length,
    humanCount: count(PlayerType.Human),
    botCount: count(PlayerType.Bot),
    nationCount: count(PlayerType.Nation),
    unitCount: game.units().length,
    activeAttackCount: players.reduce((sum, player) => sum + player.outgoingAttacks().length, 0),
    animatedPlayerCount: players.filter(
      (player) => player.hasAnimatedPalette() && player.numTilesOwned() > 0,
    ).length,
  };
}
