import type { PlayerCosmetics } from "../../../protocol/cosmetics/cosmetics";
import type { PlayerRecord } from "../../../protocol/match/gameStart";
import {
  type GameUpdate,
  type GameUpdates,
  GameUpdateType,
  type PlayerUpdate,
} from "../../../protocol/match/gameUpdates";
import type { SpawnArea, TileRef } from "../../../protocol/match/terrain";
import type { Team, UnitType } from "../../../protocol/vocabulary";
import { BoardQueries } from "../../../simulation/board/BoardQueries";
import type { TerrainMapData } from "../../../simulation/board/terrainMap";
import type { NearbyUnit } from "../../../simulation/board/UnitGrid";
import type { UnitInfo } from "../../../simulation/rules/UnitInfo";
import type { MatchQueries } from "./MatchQueries";
import type { MatchRules } from "./MatchRules";
import type { GridPlan } from "./PlannedMotion";
import { PlayerView } from "./PlayerView";
import { RecordLog } from "./RecordLog";
import { teamSpawnAreaFor } from "./spawnAreas";
import { TerraNulliusView } from "./TerraNulliusView";
import type { UnitRenderRecord } from "./UnitRenders";
import type { UnitView } from "./UnitView";
import { UnitViews } from "./UnitViews";
import { unpackMotionPlans } from "./unpackMotionPlans";

/**
 * The page's mirror of the running match, which every update of the simulation changes. The map and
 * all screens read the match from here, but must not change anything.
 */
export class GameView extends BoardQueries {
  /** Recent updates, for screens that don't read every one when it arrives. */
  readonly records = new RecordLog();
  private lastUpdate: GameUpdate | null = null;

  private readonly playersByID = new Map<string, PlayerView>();
  private readonly playersBySmall: (PlayerView | undefined)[] = [];
  private readonly unknownSmallIDs = new Set<number>();
  private readonly cosmetics = new Map<string, PlayerCosmetics>();
  private me: PlayerView | null = null;

  private readonly unitViews: UnitViews;

  private updatedTiles: TileRef[] = [];
  private pendingTiles = new Set<TileRef>();
  private pendingTerrain = new Set<TileRef>();

  private readonly standingRailroads = new Map<number, readonly TileRef[]>();
  private paused = false;

  constructor(
    readonly worker: MatchQueries,
    private readonly rules: MatchRules,
    private readonly terrain: TerrainMapData,
    private readonly clientID: string | null,
    username: string,
    private readonly id: string,
    humans: PlayerRecord[],
  ) {
    super(terrain.gameMap);
    this.unitViews = new UnitViews(this);
    for (const human of humans) {
      // Changes the shared start information, so that all screens show the name as it was typed.
      if (human.clientID === clientID) human.username = username;
      this.cosmetics.set(human.clientID, human.cosmetics ?? {});
    }
    for (const { name, flag } of terrain.nations) this.cosmetics.set(name, { flag });
  }

  // Updates from the simulation.

  update(update: GameUpdate): void {
    this.unitViews.removeInactive();
    this.lastUpdate = update;
    this.updateTiles(update.packedTileUpdates);
    // Must be done before the units are updated, because a plan may arrive together with its unit.
    if (update.packedMotionPlans) {
      this.unitViews.motion.addPlans(unpackMotionPlans(update.packedMotionPlans));
    }
    const { updates } = update;
    if (!updates) throw new Error("lastUpdate.updates not initialized");
    for (const data of updates[GameUpdateType.Player]) this.updatePlayer(data, update);
    if (this.clientID !== null) this.me ??= this.playerByClientID(this.clientID);
    this.unitViews.update(updates[GameUpdateType.Unit], update.tick);
    this.updateStanding(updates);
    this.records.append(update.tick, updates);
  }

  private updateTiles(words: Uint32Array): void {
    this.updatedTiles = [];
    for (let i = 0; i + 1 < words.length; i += 2) {
      const tile = words[i];
      const hasNewTerrain = this.board.updateTile(tile, words[i + 1]);
      this.updatedTiles.push(tile);
      this.pendingTiles.add(tile);
      if (hasNewTerrain) this.pendingTerrain.add(tile);
    }
  }

  private updatePlayer(data: PlayerUpdate, { playerNameViewData }: GameUpdate): void {
    const nameData = playerNameViewData[data.id];
    let player = this.playersByID.get(data.id);
    if (player) {
      player.update(data, nameData);
    } else {
      const cosmetics =
        this.cosmetics.get(data.clientID ?? "") ?? this.cosmetics.get(data.name) ?? {};
      player = new PlayerView(this, data, nameData, cosmetics);
      this.playersByID.set(data.id, player);
    }
    this.playersBySmall[data.smallID] = player;
  }

  private updateStanding(updates: GameUpdates): void {
    for (const { id, tiles } of updates[GameUpdateType.RailroadConstructionEvent]) {
      this.standingRailroads.set(id, tiles);
    }
    for (const snap of updates[GameUpdateType.RailroadSnapEvent]) {
      this.standingRailroads.delete(snap.originalId);
      this.standingRailroads.set(snap.newId1, snap.tiles1);
      this.standingRailroads.set(snap.newId2, snap.tiles2);
    }
    for (const { id } of updates[GameUpdateType.RailroadDestructionEvent]) {
      this.standingRailroads.delete(id);
    }
    this.paused = updates[GameUpdateType.GamePaused].at(-1)?.paused ?? this.paused;
  }

  // The match.

  gameID(): string {
    return this.id;
  }

  config(): MatchRules {
    return this.rules;
  }

  mapData(): TerrainMapData {
    return this.terrain;
  }

  unitInfo(type: UnitType): UnitInfo {
    return this.rules.unitInfo(type);
  }

  teamSpawnArea(team: Team | null): SpawnArea | undefined {
    return teamSpawnAreaFor(this.rules, this.terrain, team);
  }

  // The progress of the match.

  ticks(): number {
    return this.lastUpdate?.tick ?? 0;
  }

  inSpawnPhase(): boolean {
    return this.ticks() <= this.rules.numSpawnPhaseTurns();
  }

  isSpawnImmunityActive(): boolean {
    const { rules } = this;
    return rules.numSpawnPhaseTurns() + rules.spawnImmunityDuration() > this.ticks();
  }

  isNationSpawnImmunityActive(): boolean {
    const { rules } = this;
    return rules.numSpawnPhaseTurns() + rules.nationSpawnImmunityDuration() > this.ticks();
  }

  isPaused(): boolean {
    return this.paused;
  }

  /** The turns that were not completed before the last update, including that update's own turn. */
  pendingTurns(): number {
    return this.lastUpdate?.pendingTurns ?? 0;
  }

  isCatchingUp(): boolean {
    return this.pendingTurns() > 1;
  }

  /** The map shows the past, so drawing it would only take time from the simulation. */
  isFarBehind(): boolean {
    return this.pendingTurns() > 40;
  }

  /** Only the last update. Screens that must not miss one have to read `records`. */
  updatesSinceLastTick(): GameUpdates | null {
    return this.lastUpdate?.updates ?? null;
  }

  /** The tiles of each railroad from one station to the other, by the railroad's id. */
  railroads(): ReadonlyMap<number, readonly TileRef[]> {
    return this.standingRailroads;
  }

  // The players.

  myClientID(): string | null {
    return this.clientID;
  }

  /** Null if the player only watches, and before the first update. */
  myPlayer(): PlayerView | null {
    return this.me;
  }

  focusedPlayer(): PlayerView | null {
    return this.me;
  }

  hasPlayer(id: string): boolean {
    return this.playersByID.has(id);
  }

  player(id: string): PlayerView {
    const player = this.playersByID.get(id);
    if (!player) throw new Error(`player id ${id} not found`);
    return player;
  }

  players(): PlayerView[] {
    return [...this.playersByID.values()];
  }

  playerViews(): PlayerView[] {
    return this.players();
  }

  playerByClientID(clientID: string): PlayerView | null {
    for (const player of this.playersByID.values()) {
      if (player.clientID() === clientID) return player;
    }
    return null;
  }

  hasSmallID(smallID: number): boolean {
    return smallID === 0 || this.playersBySmall[smallID] !== undefined;
  }

  /** Null for the id of unowned land, and for a player without an update yet. */
  playerOrNull(smallID: number): PlayerView | null {
    return this.playersBySmall[smallID] ?? null;
  }

  playersBySmallIDs(smallIDs: readonly number[]): PlayerView[] {
    return smallIDs.map((smallID) => {
      const player = this.playerOrNull(smallID);
      if (!player) throw new Error(`small id ${smallID} not found`);
      return player;
    });
  }

  /** Returns null for an unknown id, and logs a warning the first time. */
  tryPlayerBySmallID(smallID: number): PlayerView | TerraNulliusView | null {
    if (smallID === 0) return unowned;
    const player = this.playerOrNull(smallID);
    if (!player) this.logUnknownSmallID(smallID);
    return player;
  }

  playerBySmallID(smallID: number): PlayerView | TerraNulliusView {
    const player = this.tryPlayerBySmallID(smallID);
    if (!player) throw new Error(`small id ${smallID} not found`);
    return player;
  }

  owner(tile: TileRef): PlayerView | TerraNulliusView {
    return this.playerBySmallID(this.ownerID(tile));
  }

  tryOwner(tile: TileRef): PlayerView | TerraNulliusView | null {
    return this.tryPlayerBySmallID(this.ownerID(tile));
  }

  logUnknownSmallID(smallID: number): void {
    if (this.unknownSmallIDs.has(smallID)) return;
    this.unknownSmallIDs.add(smallID);
    const facts = { gameID: this.id, tick: this.ticks(), pendingTurns: this.pendingTurns() };
    console.warn(`[GameView] unknown small id ${smallID}`, JSON.stringify(facts));
  }

  // The units.

  units(...types: UnitType[]): UnitView[] {
    return this.unitViews.select(types);
  }

  unitsOf(ownerID: number, types: readonly UnitType[]): UnitView[] {
    return this.unitViews.selectOf(ownerID, types);
  }

  /** A unit that becomes inactive is still returned until the next update. */
  unit(id: number): UnitView | undefined {
    return this.unitViews.unit(id);
  }

  nearbyUnits(
    tile: TileRef,
    range: number,
    types: UnitType | readonly UnitType[],
    predicate?: (entry: NearbyUnit<UnitView>) => boolean,
  ): NearbyUnit<UnitView>[] {
    return this.unitViews.grid.nearbyUnits(tile, range, types, predicate);
  }

  hasUnitNearby(
    tile: TileRef,
    range: number,
    type: UnitType,
    ownerID?: string,
    includeUnderConstruction?: boolean,
  ): boolean {
    return this.unitViews.grid.hasUnitNearby(tile, range, type, ownerID, includeUnderConstruction);
  }

  anyUnitNearby(
    tile: TileRef,
    range: number,
    types: readonly UnitType[],
    predicate: (unit: UnitView) => boolean,
    ownerID?: string,
    includeUnderConstruction?: boolean,
  ): boolean {
    return this.unitViews.grid.anyUnitNearby(
      tile,
      range,
      types,
      predicate,
      ownerID,
      includeUnderConstruction,
    );
  }

  /** The routes of ships, by unit id. */
  motionPlans(): ReadonlyMap<number, GridPlan> {
    return this.unitViews.motion.shipPlans();
  }

  /** The ids of all units that move along a planned route. */
  motionPlannedUnitIds(): readonly number[] {
    return this.unitViews.motion.unitIds();
  }

  markMotionPlannedUnitIdsDirty(): void {
    this.unitViews.motion.markUnitIdsDirty();
  }

  // Changes that the map has to draw.

  recentlyUpdatedTiles(): readonly TileRef[] {
    return this.updatedTiles;
  }

  /** Returns every tile that has changed since the last call. */
  drainRenderUpdatedTiles(): ReadonlySet<TileRef> {
    const tiles = this.pendingTiles;
    this.pendingTiles = new Set();
    return tiles;
  }

  /** Returns every tile that has turned into land or water since the last call. */
  drainTerrainUpdatedTiles(): ReadonlySet<TileRef> {
    const tiles = this.pendingTerrain;
    this.pendingTerrain = new Set();
    return tiles;
  }

  /** Returns the same list to all layers until the renderer clears it. */
  pendingUnitRenderRecords(): readonly UnitRenderRecord[] {
    return this.unitViews.renders.records();
  }

  clearPendingUnitRenderRecords(): void {
    this.unitViews.renders.clear();
  }

  drainPendingUnitRenderRecords(): readonly UnitRenderRecord[] {
    const records = this.unitViews.renders.records();
    this.unitViews.renders.clear();
    return records;
  }

  pendingUnitRenderCount(): number {
    return this.unitViews.renders.count();
  }

  /** Whether to redraw all units instead of only those with a record. */
  shouldFallbackRedrawUnits(): boolean {
    return this.unitViews.renders.areTooMany();
  }
}

const unowned = new TerraNulliusView();
