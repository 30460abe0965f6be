/*
 * Answers every question about the rules of a match from three inputs: the server config, the game
 * config from the lobby and the options of the local copy. Simple rules are constants or small
 * formulas here, while combat, growth, nukes, trade and the unit table have modules of their own
 * to which the methods delegate. Some of those receive the config itself, so that they can read
 * other rules from it. Apart from the cache of unit infos, nothing is stored after construction.
 */
import type { GameConfig } from "../../protocol/match/gameConfig";
import type { ServerConfig } from "../../protocol/site/serverConfig";
import {
  type Difficulty,
  GameMode,
  GameType,
  PlayerType,
  type TeamCountConfig,
  UnitType,
} from "../../protocol/vocabulary";
import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { PlayerInfo } from "../model/PlayerInfo";
import type { TerraNullius } from "../model/TerraNullius";
import * as combat from "./combat";
import * as growth from "./growth";
import * as nukes from "./nukes";
import * as trade from "./trade";
import type { UnitInfo } from "./UnitInfo";
import { createUnitInfo } from "./unitTable";

/**
 * The least that the settings of a page must offer, because `theme` calls it. It is a method, so a
 * player can switch the mode during a match.
 */
interface PageSettings {
  darkMode(): boolean;
}

/** Used only by the page, whose code reads settings and themes from its copy of the rules. */
export interface Appearance<Settings, Theme> {
  userSettings: Settings;
  lightTheme: Theme;
  darkTheme: Theme;
}

export interface ConfigOptions<Settings, Theme> {
  /**
   * Without it, `theme` and `userSettings` throw, but all the other rules work.
   */
  appearance?: Appearance<Settings, Theme>;
  isReplay?: boolean;
  /** The difficulty of each nation, by player id. */
  nationDifficultyTiers?: ReadonlyMap<string, Difficulty>;
}

/**
 * The rules of one match. They never change during the match, and are the same on the page and in
 * the worker.
 *
 * Durations are in ticks, ranges in tiles.
 */
export class Config<Settings extends PageSettings = PageSettings, Theme = unknown> {
  /**
   * Filled by `unitInfo` on first use, one entry per unit type.
   */
  private readonly unitInfos = new Map<UnitType, UnitInfo>();
  /**
   * Computed once, since the multiplier is fixed for the match. The initializer reads `this.game`
   * through `multiplyGold`, so the parameter properties must be assigned before it runs.
   */
  private readonly goldPerTick = this.multiplyGold(100);
  private readonly botGoldPerTick = this.multiplyGold(50);

  constructor(
    private readonly server: ServerConfig,
    private readonly game: GameConfig,
    private readonly options: ConfigOptions<Settings, Theme> = {},
  ) {}

  // Settings of the match.

  gameConfig(): GameConfig {
    return this.game;
  }

  serverConfig(): ServerConfig {
    return this.server;
  }

  isReplay(): boolean {
    return this.options.isReplay ?? false;
  }

  nationDifficultyTiersMap(): ReadonlyMap<string, Difficulty> | undefined {
    return this.options.nationDifficultyTiers;
  }

  nationAIDifficultyForNationId(id: string): Difficulty {
    // A nation without an entry, or a match without the map, gets the difficulty of the game.
    return this.options.nationDifficultyTiers?.get(id) ?? this.game.difficulty;
  }

  playerTeams(): TeamCountConfig {
    return this.game.playerTeams ?? 0;
  }

  spawnNations(): boolean {
    // Any value other than "disabled" lets nations spawn, so a new value of this setting would do
    // so too.
    return this.game.nations !== "disabled";
  }

  isUnitDisabled(type: UnitType): boolean {
    return this.game.disabledUnits?.includes(type) ?? false;
  }

  bots(): number {
    return this.game.bots;
  }

  instantBuild(): boolean {
    return this.game.instantBuild;
  }

  disableNavMesh(): boolean {
    return this.game.disableNavMesh ?? false;
  }

  isRandomSpawn(): boolean {
    return this.game.randomSpawn;
  }

  autoSpawnUnplacedHumans(): boolean {
    return this.game.autoSpawnUnplacedHumans === true;
  }

  infiniteGold(): boolean {
    return this.game.infiniteGold;
  }

  infiniteTroops(): boolean {
    return this.game.infiniteTroops;
  }

  donateGold(): boolean {
    return this.game.donateGold;
  }

  donateTroops(): boolean {
    return this.game.donateTroops;
  }

  goldMultiplier(): number {
    return this.game.goldMultiplier ?? 1;
  }

  /** Whether nukes turn land into water. Otherwise they leave fallout. */
  waterNukes(): boolean {
    return this.game.waterNukes ?? false;
  }

  /** The percentage refers to the land without fallout. */
  percentageTilesOwnedToWin(): number {
    return this.game.gameMode === GameMode.Team ? 95 : 80;
  }

  // Appearance.

  userSettings(): Settings {
    return this.appearance().userSettings;
  }

  theme(): Theme {
    const { userSettings, lightTheme, darkTheme } = this.appearance();
    // The mode is read at every call, so callers that keep the result won't notice a switch.
    return userSettings.darkMode() ? darkTheme : lightTheme;
  }

  private appearance(): Appearance<Settings, Theme> {
    if (!this.options.appearance) throw new Error("userSettings is null");
    return this.options.appearance;
  }

  // Spawn phase.

  numSpawnPhaseTurns(): number {
    // Only single player matches get the short phase. Every other game type waits 300 ticks.
    return this.game.gameType === GameType.Singleplayer ? 100 : 300;
  }

  spawnImmunityDuration(): number {
    return this.game.spawnImmunityDuration ?? 50;
  }

  nationSpawnImmunityDuration(): number {
    // Fixed, even if the lobby chose another duration for `spawnImmunityDuration`.
    return 50;
  }

  hasExtendedSpawnImmunity(): boolean {
    // The 50 is the default of `spawnImmunityDuration` and has to change along with it. Otherwise,
    // a match with default settings could count as extended.
    return this.spawnImmunityDuration() > 50;
  }

  minDistanceBetweenPlayers(): number {
    return 30;
  }

  startManpower(player: PlayerInfo): number {
    return growth.startManpower(this, player.playerType);
  }

  startingGold(player: PlayerInfo): bigint {
    // Bots start with nothing, whatever the lobby chose. The setting must be a whole number,
    // because `BigInt` throws a RangeError for a fraction.
    return player.playerType === PlayerType.Bot ? 0n : BigInt(this.game.startingGold ?? 0);
  }

  // Growth.

  maxTroops(player: growth.TroopOwner): number {
    // The config passes itself along, as `growth` takes the rules as its first argument.
    return growth.maxTroops(this, player);
  }

  troopIncreaseRate(player: growth.TroopOwner): number {
    return growth.troopIncreaseRate(this, player);
  }

  cityTroopIncrease(): number {
    return 250_000;
  }

  goldAdditionRate(player: Player): bigint {
    // Nations earn the same as humans here, only bots get the lower rate.
    return player.type() === PlayerType.Bot ? this.botGoldPerTick : this.goldPerTick;
  }

  private multiplyGold(gold: number): bigint {
    // Rounding down has to come before the conversion, because `BigInt` throws for a fraction.
    // With a multiplier of 0.25, the 50 gold of a bot become 12.5 and then 12n. A small enough
    // multiplier therefore leaves no gold at all.
    return BigInt(Math.floor(gold * this.goldMultiplier()));
  }

  // Land attacks.

  attackLogic(
    game: Game,
    attackTroops: number,
    attacker: Player,
    defender: Player | TerraNullius,
    tile: TileRef,
  ): combat.TileBattle {
    return combat.attackLogic(game, attackTroops, attacker, defender, tile);
  }

  /** An attack's budget for one tick. Each conquered tile costs its `tilesPerTickUsed`. */
  attackTilesPerTick(
    attackTroops: number,
    defender: Player | TerraNullius,
    borderTiles: number,
  ): number {
    return combat.attackTilesPerTick(attackTroops, defender, borderTiles);
  }

  attackAmount(attacker: Player): number {
    return combat.attackAmount(attacker);
  }

  boatAttackAmount(attacker: Player): number {
    // A fifth of the troops, rounded down: 1004 troops send 200, and fewer than 5 send none.
    return Math.floor(attacker.troops() / 5);
  }

  traitorDefenseDebuff(): number {
    return 0.5;
  }

  traitorSpeedDebuff(): number {
    return 0.8;
  }

  traitorDuration(): number {
    return 300;
  }

  defensePostRange(): number {
    return 30;
  }

  defensePostDefenseBonus(): number {
    return 5;
  }

  defensePostSpeedBonus(): number {
    return 3;
  }

  falloutDefenseModifier(falloutShare: number): number {
    // The share runs from 0 to 1, which lowers the modifier from 5 to 3. At a share of 0.5 it is
    // 4.
    return 5 - falloutShare * 2;
  }

  // Diplomacy.

  allianceRequestDuration(): number {
    return 200;
  }

  allianceRequestCooldown(): number {
    return 300;
  }

  allianceDuration(): number {
    return 3000;
  }

  allianceExtensionPromptOffset(): number {
    return 300;
  }

  targetDuration(): number {
    return 100;
  }

  targetCooldown(): number {
    return 150;
  }

  emojiMessageDuration(): number {
    return 50;
  }

  emojiMessageCooldown(): number {
    return 50;
  }

  embargoAllCooldown(): number {
    return 100;
  }

  temporaryEmbargoDuration(): number {
    return 3000;
  }

  /** In tiles. A tile outside the inner radius of the blast counts half. */
  nukeAllianceBreakThreshold(): number {
    return 100;
  }

  defaultDonationAmount(sender: Player): number {
    // A third of the troops, rounded down, so a sender with 1000 troops offers 333.
    return Math.floor(sender.troops() / 3);
  }

  donateCooldown(): number {
    return 100;
  }

  // Units and structures.

  unitInfo(type: UnitType): UnitInfo {
    let info = this.unitInfos.get(type);
    // The info is created on demand and then shared: all callers get the same object for a type,
    // so they must not modify it. Its creation gets this config, from which it can read rules such
    // as `instantBuild`.
    if (info === undefined) {
      info = createUnitInfo(type, this);
      this.unitInfos.set(type, info);
    }
    return info;
  }

  structureMinDist(): number {
    return 15;
  }

  radiusPortSpawn(): number {
    return 20;
  }

  deletionMarkDuration(): number {
    return 300;
  }

  deleteUnitCooldown(): number {
    return 300;
  }

  boatMaxNumber(): number {
    // A limit of 0 is how disabling transport ships reaches callers that only ask for the number
    // of boats.
    return this.isUnitDisabled(UnitType.TransportShip) ? 0 : 3;
  }

  safeFromPiratesCooldownMax(): number {
    return 20;
  }

  // Nukes, silos and SAM launchers.

  nukeMagnitudes(type: UnitType): nukes.NukeMagnitude {
    return nukes.nukeMagnitudes(type);
  }

  nukeDeathFactor(type: UnitType, troops: number, tilesOwned: number, maxTroops: number): number {
    return nukes.nukeDeathFactor(type, troops, tilesOwned, maxTroops);
  }

  defaultNukeSpeed(): number {
    return 6;
  }

  /** A nuke can be shot down only within this distance of its launch tile or target. */
  defaultNukeTargetableRange(): number {
    return 150;
  }

  SiloCooldown(): number {
    return 75;
  }

  SAMCooldown(): number {
    return 75;
  }

  defaultSamRange(): number {
    return 70;
  }

  maxSamRange(): number {
    return 150;
  }

  samRange(level: number): number {
    // Each level adds less than the one before, and the range approaches the maximum without
    // reaching it: 70 at level 1, 90 at level 3, 120 at level 11. Level 1 has to equal
    // `defaultSamRange`, which is a constant of its own.
    return this.maxSamRange() - 480 / (level + 5);
  }

  defaultSamMissileSpeed(): number {
    return 12;
  }

  // Warships and shells.

  warshipPatrolRange(): number {
    return 100;
  }

  warshipTargettingRange(): number {
    return 130;
  }

  warshipShellAttackRate(): number {
    return 20;
  }

  shellLifetime(): number {
    return 50;
  }

  // Trade and trains.

  tradeShipGold(distance: number): bigint {
    // The multiplier applies to the finished amount, and the result is rounded down to whole gold.
    return this.multiplyGold(trade.voyageGold(distance, this.tradeShipShortRangeDebuff()));
  }

  tradeShipSpawnRate(rejections: number, tradeShips: number): number {
    return trade.tradeShipSpawnRate(rejections, tradeShips);
  }

  tradeShipShortRangeDebuff(): number {
    // Despite the name, this is a distance and not a factor. `tradeShipGold` passes it on as the
    // parameter of the curve that turns distance into gold.
    return 300;
  }

  proximityBonusPortsNb(ports: number): number {
    return trade.proximityBonusPortsNb(ports);
  }

  trainSpawnRate(factoryLevels: number): number {
    // Grows by 18 with each factory level, from a base of 180: two levels give 216.
    return (factoryLevels + 10) * 18;
  }

  trainGold(relation: trade.TrainRelation): bigint {
    // The relation to the owner of the station sets the amount before the multiplier. With a
    // multiplier of 1, a stop at an ally's pays 35_000n.
    return this.multiplyGold(trade.trainStopGold(relation));
  }

  trainStationMinRange(): number {
    return 15;
  }

  trainStationMaxRange(): number {
    return 100;
  }

  railroadMaxSize(): number {
    return 120;
  }
}
