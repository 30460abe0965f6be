import type { AllPlayersStats, PlayerStatsRecord } from "../../protocol/match/playerStats";
import type { UnitType } from "../../protocol/vocabulary";
import type { Player } from "./Player";
import type { TerraNullius } from "./TerraNullius";

/** Statistics of every human player, for the result and the archive. */
export interface Stats {
  attack(player: Player, target: Player | TerraNullius, troops: number): void;
  attackCancel(player: Player, target: Player | TerraNullius, troops: number): void;
  betray(player: Player): void;
  boatSendTrade(player: Player): void;
  boatArriveTrade(player: Player, other: Player, gold: bigint): void;
  boatCapturedTrade(player: Player, gold: bigint): void;
  boatDestroyTrade(player: Player): void;
  boatSendTroops(player: Player): void;
  boatArriveTroops(player: Player): void;
  boatDestroyTroops(player: Player): void;
  bombLaunch(player: Player, type: UnitType): void;
  bombLand(player: Player, type: UnitType): void;
  bombIntercept(player: Player, type: UnitType, count: number): void;
  goldWork(player: Player, gold: bigint): void;
  goldWar(player: Player, conquered: Player, gold: bigint): void;
  unitBuild(player: Player, type: UnitType): void;
  unitDestroy(player: Player, type: UnitType): void;
  unitCapture(player: Player, type: UnitType): void;
  unitLose(player: Player, type: UnitType): void;
  playerKilled(player: Player, tick: number): void;
  trainSelfTrade(player: Player, gold: bigint): void;
  trainExternalTrade(player: Player, gold: bigint): void;
  /** Of all players, also nations. The price of the next MIRV depends on it. */
  numMirvsLaunched(): bigint;
  getPlayerStats(player: Player): PlayerStatsRecord | undefined;
  /** The records by client id. They change as the match goes on. */
  stats(): AllPlayersStats;
}
