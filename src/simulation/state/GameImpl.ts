/*
 * Holds the state of one match and advances it tick by tick. Most calls go on to a part that owns
 * the matter, such as the player index, the territory, the diplomacy, the unit grid or the waters,
 * and several of these parts call back into the game. Executions change the state during a tick,
 * the changes are collected as updates, and `executeNextTick` returns them. The constructor sets
 * up the parts in an order that matters, because some need others and several receive the game
 * before it is complete.
 */
import {
  type AnyUpdate,
  type EmojiMessage,
  type GameUpdates,
  GameUpdateType,
  type MessageParams,
  type MotionPlan,
} from "../../protocol/match/gameUpdates";
import type { AllPlayersStats } from "../../protocol/match/playerStats";
import type { SpawnArea, TeamSpawnAreas } from "../../protocol/match/terrain";
import {
  GameMode,
  HumansVsNations,
  type MessageType,
  type Team,
  TeamName,
  type UnitType,
} from "../../protocol/vocabulary";
import { logClock } from "../basics/diagnostics";
import { BoardQueries } from "../board/BoardQueries";
import type { GameMap, TileRef } from "../board/GameMap";
import { UnitGrid } from "../board/UnitGrid";
import type { Alliance, AllianceRequest } from "../model/Alliance";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { Nation, PlayerInfo } from "../model/PlayerInfo";
import type { RailNetwork } from "../model/Rail";
import type { Stats } from "../model/Stats";
import { TerraNullius } from "../model/TerraNullius";
import type { Unit } from "../model/Unit";
import type { WaterNavigation } from "../model/WaterNavigation";
import type { AbstractGraph } from "../pathfinding/water/AbstractGraph";
import type { AStarWaterHierarchical } from "../pathfinding/water/AStarWaterHierarchical";
import type { Config } from "../rules/Config";
import type { UnitInfo } from "../rules/UnitInfo";
import { rewardConquest } from "./conquest";
import { Diplomacy } from "./Diplomacy";
import { PlayerImpl } from "./PlayerImpl";
import { PlayerIndex } from "./PlayerIndex";
import { Territory } from "./Territory";
import { TickLoop } from "./TickLoop";
import { TickUpdates } from "./TickUpdates";
import { assignTeams, teamNames, teamOfNewPlayer } from "./teams";
import { winnerOf } from "./winnerOf";

/** The water of a match. The game calls `tick` at the end of every tick. */
export interface Waters extends WaterNavigation {
  /**
   * Only queues the tile. The change of terrain shows up later, in the result of `tick`.
   */
  queueTile(tile: TileRef): void;
  /** Returns the tiles whose terrain changed. */
  tick(ticks: number): readonly TileRef[];
}

/**
 * What a match is built from. The rail network and the waters come as functions, because the game
 * has to exist before the first can be made, and the constructor decides when each is called.
 */
export interface GameParts {
  humans: readonly PlayerInfo[];
  nations: readonly Nation[];
  map: GameMap;
  miniMap: GameMap;
  config: Config;
  stats: Stats;
  /**
   * The key is the number of teams in the match, and the areas under it are in the order of the
   * team names.
   */
  teamSpawnAreas?: TeamSpawnAreas;
  createRailNetwork(game: Game): RailNetwork;
  createWaters(map: GameMap, miniMap: GameMap, disableNavMesh: boolean): Waters;
}

/** The state of one match. The other files of this folder hold its parts. */
export class GameImpl extends BoardQueries implements Game {
  private readonly updates: TickUpdates;
  private readonly playerIndex = new PlayerIndex<PlayerImpl>();
  private readonly territory: Territory;
  /**
   * Field initialisers run before the body of the constructor. The diplomacy and the tick loop
   * therefore receive a game without updates, territory or waters, and may only keep the reference
   * at first.
   */
  private readonly diplomacy = new Diplomacy(this);
  private readonly tickLoop = new TickLoop(this);
  private readonly unitGrid: UnitGrid<Unit>;
  private readonly railways: RailNetwork;
  private readonly waters: Waters;
  /**
   * One object for the whole match, so callers can compare an owner with `terraNullius()` by
   * identity.
   */
  private readonly noOwner = new TerraNullius();
  private readonly playerTeams: readonly Team[];
  private readonly singletons = new Map<new (game: Game) => object, object>();
  /**
   * During a tick this is the number of that tick, and between ticks the number of the next one.
   */
  private tickCount = 0;
  private lastUnitID = 0;
  private winner: Player | Team | null = null;

  readonly nearbyUnits: Game["nearbyUnits"];
  readonly hasUnitNearby: Game["hasUnitNearby"];
  readonly anyUnitNearby: Game["anyUnitNearby"];

  constructor(private readonly parts: GameParts) {
    super(parts.map);
    const start = logClock();
    const { config, humans, nations, map, miniMap } = parts;
    this.updates = new TickUpdates(map);
    this.territory = new Territory(this, map, this.playerIndex, this.updates);
    this.unitGrid = new UnitGrid<Unit>(map);
    // The three queries are handed out as plain functions. Without `bind` they would run with the
    // game as `this` instead of the grid.
    this.nearbyUnits = this.unitGrid.nearbyUnits.bind(this.unitGrid);
    this.hasUnitNearby = this.unitGrid.hasUnitNearby.bind(this.unitGrid);
    this.anyUnitNearby = this.unitGrid.anyUnitNearby.bind(this.unitGrid);
    // The game has no players, team names or waters yet, so the function must not ask for them
    // while it builds the network.
    this.railways = parts.createRailNetwork(this);
    // Has to come before the first players are added, because they are spread over these teams.
    // Humans and nations both count towards the number of players.
    this.playerTeams = this.inTeams()
      ? teamNames(config.playerTeams(), humans.length + nations.length)
      : [];
    this.addFirstPlayers();
    this.waters = parts.createWaters(map, miniMap, config.disableNavMesh());
    console.log(`[GameImpl] Constructor total: ${Math.round(logClock() - start)}ms`);
  }

  config(): Config {
    return this.parts.config;
  }

  stats(): Stats {
    return this.parts.stats;
  }

  map(): GameMap {
    return this.parts.map;
  }

  miniMap(): GameMap {
    return this.parts.miniMap;
  }

  railNetwork(): RailNetwork {
    return this.railways;
  }

  unitInfo(type: UnitType): UnitInfo {
    return this.config().unitInfo(type);
  }

  /**
   * Gives each class one instance per match, made on first use. The instance is stored only after
   * its constructor returns, so a constructor that asks for its own class would recurse without
   * end.
   */
  singleton<T extends object>(kind: new (game: Game) => T): T {
    const known = this.singletons.get(kind);
    // The check also narrows the stored `object` to `T`, which the map's type can't express.
    if (known instanceof kind) return known;
    const made = new kind(this);
    this.singletons.set(kind, made);
    return made;
  }

  // Time.

  ticks(): number {
    return this.tickCount;
  }

  inSpawnPhase(): boolean {
    // The limit itself still belongs to the phase: with 100 turns, ticks 0 to 100 are in it and
    // 101 is the first after it.
    return this.tickCount <= this.config().numSpawnPhaseTurns();
  }

  isSpawnImmunityActive(): boolean {
    return this.isWithinAfterSpawn(this.config().spawnImmunityDuration());
  }

  isNationSpawnImmunityActive(): boolean {
    return this.isWithinAfterSpawn(this.config().nationSpawnImmunityDuration());
  }

  private isWithinAfterSpawn(duration: number): boolean {
    // With 100 spawn turns and a duration of 50, this holds up to tick 149 and ends at 150. For a
    // duration above 0 it also holds during the whole spawn phase.
    return this.config().numSpawnPhaseTurns() + duration > this.tickCount;
  }

  /**
   * Runs one tick and returns its updates. Executions come first, then the snapshots of the
   * players, the hash, the waters and the changed units, so each report shows the results of the
   * steps before it.
   */
  executeNextTick(withPlayers = true): GameUpdates {
    const tick = this.tickCount;
    const updates = this.updates.startTick();
    this.tickLoop.run(tick);
    if (withPlayers) {
      // Takes the players after the executions, so the snapshots hold what this tick did. Players
      // without land are included, and `withPlayers` set to false leaves out all of them.
      for (const player of this.playerIndex.all()) this.addUpdate(player.toUpdate());
    }
    // Ticks 0, 10, 20 and so on carry a hash. It is taken before the waters change the terrain in
    // this tick.
    if (tick % 10 === 0) this.addUpdate({ type: GameUpdateType.Hash, tick, hash: this.hash() });
    // Runs after the executions, so tiles queued during this tick are already known to the waters.
    const changed = this.waters.tick(tick);
    // Changed terrain needs both steps: the territory is told once that land has changed, and each
    // tile is reported by itself.
    if (changed.length > 0) this.territory.landChanged();
    for (const tile of changed) this.updates.addTile(tile);
    this.updates.reportChangedUnits();
    // Raised last, so that all steps above see the same number through `ticks()`.
    this.tickCount++;
    return updates;
  }

  /** Only tells the page. The game stands still because no more turns arrive. */
  setPaused(paused: boolean): void {
    this.addUpdate({ type: GameUpdateType.GamePaused, paused });
  }

  hash(): number {
    // The sum starts at 1, which is the hash of a match without players. Players without land
    // count too.
    let hash = 1;
    for (const player of this.playerIndex.all()) hash += player.hash();
    return hash;
  }

  addExecution(...executions: Execution[]): void {
    this.tickLoop.add(executions);
  }

  executions(): Execution[] {
    return this.tickLoop.executions();
  }

  // Players.

  private addFirstPlayers(): void {
    // Without assigned teams, humans are added before nations, so they come first in the index and
    // in the small ids.
    const { humans, nations, config } = this.parts;
    const nationPlayers = nations.map((nation) => nation.playerInfo);
    if (!this.inTeams()) {
      for (const info of [...humans, ...nationPlayers]) this.addPlayer(info, null);
    } else if (config.playerTeams() === HumansVsNations) {
      for (const info of humans) this.addPlayer(info, TeamName.Humans);
      for (const info of nationPlayers) this.addPlayer(info, TeamName.Nations);
    } else {
      for (const [info, team] of assignTeams([...humans, ...nationPlayers], this.playerTeams)) {
        // The assignment can return "kicked" in place of a team. Such a person gets no player at
        // all, so `player` throws for the id and `hasPlayer` returns false.
        if (team === "kicked") console.warn(`Player ${info.name} was kicked from team`);
        else this.addPlayer(info, team);
      }
    }
  }

  /**
   * The default applies only when the argument is left out. An explicit `null` is kept and means a
   * player without a team, even in a team match.
   */
  addPlayer(info: PlayerInfo, team: Team | null = this.teamOfNewPlayer(info)): Player {
    const troops = this.config().startManpower(info);
    // The land and the player must get the same small id, because `owner` turns the number stored
    // for a tile into a player through the index.
    const smallID = this.playerIndex.nextSmallID();
    const land = this.territory.createLand(smallID);
    const player = new PlayerImpl(this, smallID, info, troops, team, land);
    this.playerIndex.add(player);
    return player;
  }

  hasPlayer(id: string): boolean {
    return this.playerIndex.withID(id) !== undefined;
  }

  player(id: string): Player {
    const player = this.playerIndex.withID(id);
    // Use `hasPlayer` first if the id may be unknown. The lookup by client id returns `null`
    // instead of throwing.
    if (player === undefined) throw new Error(`Player with id ${id} not found`);
    return player;
  }

  playerByClientID(clientID: string): Player | null {
    return this.playerIndex.withClientID(clientID) ?? null;
  }

  playerBySmallID(smallID: number): Player | TerraNullius {
    // Tiles without an owner carry 0, which belongs to no player, so `owner` also works for them.
    if (smallID === 0) return this.noOwner;
    const player = this.playerIndex.withSmallID(smallID);
    if (player === undefined) throw new Error(`Player with small id ${smallID} not found`);
    return player;
  }

  players(): readonly Player[] {
    return this.playerIndex.living();
  }

  allPlayers(): readonly Player[] {
    // Includes players who have lost all their land, whom `players` leaves out. The hash, the
    // snapshots and the unit lists use the full index.
    return this.playerIndex.all();
  }

  terraNullius(): TerraNullius {
    return this.noOwner;
  }

  owner(tile: TileRef): Player | TerraNullius {
    return this.playerBySmallID(this.ownerID(tile));
  }

  nations(): readonly Nation[] {
    return this.parts.nations;
  }

  private inTeams(): boolean {
    return this.config().gameConfig().gameMode === GameMode.Team;
  }

  private teamOfNewPlayer(info: PlayerInfo): Team | null {
    return this.inTeams() ? teamOfNewPlayer(info, this.playerTeams) : null;
  }

  teamSpawnArea(team: Team | null): SpawnArea | undefined {
    if (team === null) return undefined;
    // In a match with three teams, the second team gets entry 1 of the list under key 3. If there
    // is no list for that number of teams, or the team is not in the match, the result is
    // `undefined`.
    const areas = this.parts.teamSpawnAreas?.[this.playerTeams.length];
    return areas?.[this.playerTeams.indexOf(team)];
  }

  // Land.

  conquer(player: Player, tile: TileRef): void {
    this.territory.conquer(player, tile);
  }

  relinquish(tile: TileRef): void {
    this.territory.relinquish(tile);
  }

  setFallout(tile: TileRef, hasFallout: boolean): void {
    this.territory.setFallout(tile, hasFallout);
  }

  /**
   * Turns land into water, or into fallout if the rules don't let nukes make water. Water tiles
   * are ignored, and an owned tile is an error, so callers must relinquish it first.
   */
  queueWaterConversion(tile: TileRef): void {
    if (!this.isLand(tile)) return;
    if (this.hasOwner(tile)) {
      throw new Error(`cannot queue water conversion, tile ${tile} has owner`);
    }
    if (this.config().waterNukes()) this.waters.queueTile(tile);
    else this.setFallout(tile, true);
  }

  conquerPlayer(conqueror: Player, conquered: Player): void {
    rewardConquest(this, conqueror, conquered);
  }

  /**
   * Visits left, right, above and below in this fixed order, so that results which depend on the
   * order are the same in each run.
   */
  forEachNeighbor(tile: TileRef, visit: (neighbor: TileRef) => void): void {
    const width = this.width();
    const x = this.x(tile);
    const y = this.y(tile);
    // Tiles are numbered row by row, so the checks at the sides prevent a jump to another row. In
    // a map 3 wide, tile 2 is the end of the first row, and tile 3 is not its neighbour.
    if (x > 0) visit(tile - 1);
    if (x < width - 1) visit(tile + 1);
    if (y > 0) visit(tile - width);
    if (y < this.height() - 1) visit(tile + width);
  }

  // Waters.

  waterGraphVersion(): number {
    return this.waters.waterGraphVersion();
  }

  miniWaterHPA(): AStarWaterHierarchical | null {
    return this.waters.miniWaterHPA();
  }

  miniWaterGraph(): AbstractGraph | null {
    return this.waters.miniWaterGraph();
  }

  getWaterComponent(tile: TileRef): number | null {
    return this.waters.getWaterComponent(tile);
  }

  hasWaterComponent(tile: TileRef, component: number): boolean {
    return this.waters.hasWaterComponent(tile, component);
  }

  // Units.

  units(...types: UnitType[]): Unit[] {
    // Builds a new list, so units can be deleted while the caller loops over the result. Without
    // types, it contains all units.
    const found: Unit[] = [];
    for (const player of this.playerIndex.all()) {
      for (const unit of player.units()) {
        if (types.length === 0 || types.includes(unit.type())) found.push(unit);
      }
    }
    return found;
  }

  unitCount(type: UnitType): number {
    // Upgradable types are counted through the players, whose count includes levels: a city of
    // level 2 counts as two. For other types the count of units in the grid is enough.
    if (!this.unitInfo(type).upgradable) return this.unitGrid.count(type);
    let count = 0;
    for (const player of this.playerIndex.all()) count += player.unitCount(type);
    return count;
  }

  nextUnitID(): number {
    // Raised before it is returned, so the first unit gets 1 and no unit gets 0.
    return ++this.lastUnitID;
  }

  addUnit(unit: Unit): void {
    this.unitGrid.addUnit(unit);
  }

  removeUnit(unit: Unit): void {
    // The grid, the collected updates and the railways can each know the unit, so all three have
    // to let go of it here.
    this.unitGrid.removeUnit(unit);
    this.updates.forgetUnit(unit.id());
    if (unit.hasTrainStation()) this.railways.removeStation(unit);
  }

  onUnitMoved(unit: Unit): void {
    // The grid is brought up to date at once, so that searches for nearby units later in the same
    // tick use the new position.
    this.unitGrid.updateUnitCell(unit);
    this.maybeAddUnitUpdate(unit);
  }

  /** The page gets the unit only once, at the end of the tick. */
  onUnitChanged(unit: Unit): void {
    this.updates.addChangedUnit(unit);
  }

  // Diplomacy.

  alliances(): readonly Alliance[] {
    return this.diplomacy.alliances();
  }

  allianceRequests(): readonly AllianceRequest[] {
    return this.diplomacy.requests();
  }

  createAllianceRequest(requestor: Player, recipient: Player): AllianceRequest | null {
    return this.diplomacy.request(requestor, recipient);
  }

  acceptAllianceRequest(request: AllianceRequest): void {
    this.diplomacy.accept(request);
  }

  rejectAllianceRequest(request: AllianceRequest): void {
    this.diplomacy.reject(request);
  }

  breakAlliance(breaker: Player, alliance: Alliance): void {
    this.diplomacy.break(breaker, alliance);
  }

  expireAlliance(alliance: Alliance): void {
    this.diplomacy.expire(alliance);
  }

  /**
   * Sends no update and marks nobody as a traitor, unlike breaking or expiring an alliance.
   */
  removeAlliancesByPlayerSilently(player: Player): void {
    this.diplomacy.removeAlliancesOf(player);
  }

  removeAllianceRequestsInvolving(player: Player): void {
    this.diplomacy.removeRequestsOf(player);
  }

  target(player: Player, target: Player): void {
    this.addUpdate({
      type: GameUpdateType.TargetPlayer,
      playerID: player.smallID(),
      targetID: target.smallID(),
    });
  }

  sendEmojiUpdate(emoji: EmojiMessage): void {
    this.addUpdate({ type: GameUpdateType.Emoji, emoji });
  }

  // Updates for the page.

  addUpdate(update: AnyUpdate): void {
    this.updates.add(update);
  }

  maybeAddUnitUpdate(unit: Unit): void {
    this.updates.addMovedUnit(unit);
  }

  recordMotionPlan(plan: MotionPlan): void {
    this.updates.addMotionPlan(plan);
  }

  /**
   * Changed tiles and motion plans are packed into number arrays and fetched by calls of their
   * own, apart from the result of `executeNextTick`.
   */
  drainPackedTileUpdates(): Uint32Array<ArrayBuffer> {
    return this.updates.drainTiles();
  }

  drainPackedMotionPlans(): Uint32Array<ArrayBuffer> | null {
    return this.updates.drainMotionPlans();
  }

  displayMessage(
    message: string,
    messageType: MessageType,
    playerID: string | null,
    goldAmount?: bigint,
    params?: MessageParams,
  ): void {
    this.addUpdate({
      type: GameUpdateType.DisplayEvent,
      messageType,
      message,
      playerID: this.smallIDOf(playerID),
      goldAmount,
      params,
    });
  }

  displayChat(
    key: string,
    category: string,
    target: string | undefined,
    playerID: string | null,
    isFrom: boolean,
    recipient: string,
  ): void {
    this.addUpdate({
      type: GameUpdateType.DisplayChatEvent,
      key,
      category,
      target,
      playerID: this.smallIDOf(playerID),
      isFrom,
      recipient,
    });
  }

  displayIncomingUnit(
    unitID: number,
    message: string,
    messageType: MessageType,
    playerID: string,
    params: MessageParams,
  ): void {
    this.addUpdate({
      type: GameUpdateType.UnitIncoming,
      unitID,
      message,
      params,
      messageType,
      playerID: this.player(playerID).smallID(),
    });
  }

  private smallIDOf(playerID: string | null): number | null {
    // `null` is passed on as it is, but an unknown id throws instead of turning into `null`.
    return playerID === null ? null : this.player(playerID).smallID();
  }

  /**
   * Only stores and reports the winner; the ticks go on. A later call replaces the winner and
   * sends another update.
   */
  setWinner(winner: Player | Team, allPlayersStats: AllPlayersStats, gameEndTick?: number): void {
    this.winner = winner;
    this.addUpdate({
      type: GameUpdateType.Win,
      winner: winnerOf(this, winner),
      allPlayersStats: copyOf(allPlayersStats),
      gameEndTick,
    });
  }

  getWinner(): Player | Team | null {
    return this.winner;
  }
}

/**
 * The live statistics change after the end, but the page must report the final ones. Some engines
 * of `npm run engines` have no `structuredClone`.
 */
function copyOf<T>(data: T): T {
  // Numbers, strings and bigints can't change, so they are returned as they are.
  if (typeof data !== "object" || data === null) return data;
  // Suits plain objects and arrays only: a `Map` or `Set` would come out as an empty object, and
  // data that contains itself would recurse without end.
  const copy = Object.assign(Array.isArray(data) ? [] : {}, data);
  // The copy still shares its nested values with the original at first, and each one is replaced
  // here by a copy of its own.
  for (const key in copy) copy[key] = copyOf(copy[key]);
  return copy;
}
