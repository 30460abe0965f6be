/*
 * Holds the latest update of one player and answers the page's questions from it. `update` swaps
 * the whole record, so getters read the new state without any copying of fields. Relations and
 * units are looked up through `GameView`, which turns ids into views, and colours come from a
 * `PlayerColors` that is built once. What the page can't know is asked of `game.worker` and
 * arrives as a promise.
 */
import type { PlayerCosmetics } from "../../../protocol/cosmetics/cosmetics";
import type {
  AllianceView,
  AttackUpdate,
  EmojiMessage,
  NameViewData,
  PlayerUpdate,
} from "../../../protocol/match/gameUpdates";
import type { TileRef } from "../../../protocol/match/terrain";
import type {
  BuildableUnit,
  PlayerActions,
  PlayerProfile,
} from "../../../protocol/match/workerMessages";
import { type PlayerType, type Team, UnitType } from "../../../protocol/vocabulary";
import type { Cell } from "../../../simulation/board/Cell";
import { anonymousHumanName } from "../../../simulation/match/playerNames";
import { retreatLoss } from "../../../simulation/rules/combat";
import type { Color } from "../colors/Color";
import type { PaletteAnimationOptions } from "../colors/patternColors";
import type { ColorPair } from "../colors/Theme";
import type { GameView } from "./GameView";
import { type BorderRelations, PlayerColors } from "./PlayerColors";
import type { UnitView } from "./UnitView";

/** The page's mirror of a player in the running match. */
export class PlayerView {
  readonly cosmetics: PlayerCosmetics;
  readonly anonymousName: string | null;
  private readonly colors: PlayerColors;

  constructor(
    private readonly game: GameView,
    private data: PlayerUpdate,
    private nameData: NameViewData | undefined,
    cosmetics: PlayerCosmetics,
  ) {
    // Without the null check, a player without a client would count as the local one whenever
    // `myClientID()` is null too.
    const isMe = data.clientID !== null && data.clientID === game.myClientID();
    const rules = game.config();
    // The local player's own name is stored here, so hiding names doesn't change it. If there is
    // no anonymous name, `name()` falls back to the real one.
    this.anonymousName = isMe ? data.name : anonymousHumanName(data.name, data.playerType);
    // The setting is read only here, so a later change doesn't affect this view's colours.
    // `PlayerColors` calls `team()` on this object, which works because `data` is assigned before
    // the constructor's body runs.
    const pattern = rules.userSettings().territoryPatterns() ? cosmetics.pattern : undefined;
    this.colors = new PlayerColors(this, { pattern, color: cosmetics.color }, rules.theme(), isMe);
    this.cosmetics = { ...cosmetics, pattern: this.colors.playerPattern ?? cosmetics.pattern };
  }

  /** Called by `GameView` for each update of the player. */
  update(data: PlayerUpdate, nameData: NameViewData | undefined): void {
    // The colours aren't rebuilt, and arrays that a getter returned before still belong to the
    // previous update.
    this.data = data;
    this.nameData = nameData;
  }

  // Identity.

  isPlayer(): this is PlayerView {
    return true;
  }

  smallID(): number {
    return this.data.smallID;
  }

  id(): string {
    return this.data.id;
  }

  clientID(): string | null {
    return this.data.clientID;
  }

  type(): PlayerType {
    return this.data.playerType;
  }

  team(): Team | null {
    return this.data.team ?? null;
  }

  /** The name to show. If the local player hides names, other humans have a random one. */
  name(): string {
    const hidesNames = this.game.config().userSettings().anonymousNames();
    return (hidesNames && this.anonymousName) || this.data.name;
  }

  displayName(): string {
    return this.name();
  }

  /** The name under which the server knows the player. */
  recordedName(): string {
    return this.data.name;
  }

  /** The position and size of the name on the map. */
  nameLocation(): NameViewData | undefined {
    return this.nameData;
  }

  isMe(): boolean {
    // False for everyone while there is no local player, because undefined doesn't equal a small
    // id.
    return this.game.myPlayer()?.smallID() === this.smallID();
  }

  isLobbyCreator(): boolean {
    return this.data.isLobbyCreator;
  }

  // Current state.

  isAlive(): boolean {
    return this.data.isAlive;
  }

  hasSpawned(): boolean {
    return this.data.hasSpawned;
  }

  isDisconnected(): boolean {
    return this.data.isDisconnected;
  }

  isTraitor(): boolean {
    return this.data.isTraitor;
  }

  getTraitorRemainingTicks(): number {
    return Math.max(0, this.data.traitorRemainingTicks ?? 0);
  }

  /** How often the player has betrayed an ally. */
  betrayals(): number {
    return this.data.betrayals;
  }

  numTilesOwned(): number {
    return this.data.tilesOwned;
  }

  gold(): bigint {
    return this.data.gold;
  }

  troops(): number {
    return this.data.troops;
  }

  /** The troops that will return from cancelled attacks. */
  returningTroops(): number {
    // A target id of 0 stands for unowned land, for which `retreatLoss` gets false. If the loss
    // were 0.25, an attack with 1000 troops would add 750.
    return this.data.outgoingAttacks
      .filter(({ retreating }) => retreating)
      .reduce((sum, { troops, targetID }) => sum + troops * (1 - retreatLoss(targetID !== 0)), 0);
  }

  outgoingAttacks(): readonly AttackUpdate[] {
    return this.data.outgoingAttacks;
  }

  incomingAttacks(): readonly AttackUpdate[] {
    return this.data.incomingAttacks;
  }

  outgoingEmojis(): readonly EmojiMessage[] {
    return this.data.outgoingEmojis;
  }

  // Relations to other players.

  alliances(): readonly AllianceView[] {
    return this.data.alliances;
  }

  allies(): PlayerView[] {
    return this.game.playersBySmallIDs(this.data.allies);
  }

  targets(): PlayerView[] {
    return this.game.playersBySmallIDs(this.data.targets);
  }

  /** The player's targets and those of all allies. */
  transitiveTargets(): PlayerView[] {
    // A target that several of these players share appears once for each of them.
    return [this, ...this.allies()].flatMap((player) => player.targets());
  }

  isAlliedWith(other: PlayerView): boolean {
    return this.data.allies.includes(other.smallID());
  }

  isOnSameTeam(other: PlayerView): boolean {
    // Without the first check, two players without a team would be on the same one.
    return this.data.team !== undefined && this.data.team === other.data.team;
  }

  isFriendly(other: PlayerView): boolean {
    return this.isAlliedWith(other) || this.isOnSameTeam(other);
  }

  isRequestingAllianceWith(other: PlayerView): boolean {
    // Requests and embargoes hold values of `id()`, whereas the list of allies holds small ids.
    return this.data.outgoingAllianceRequests.includes(other.id());
  }

  hasEmbargoAgainst(other: PlayerView): boolean {
    return this.data.embargoes.has(other.id());
  }

  /** Whether one of the two players has an embargo against the other. */
  hasEmbargo(other: PlayerView): boolean {
    return this.hasEmbargoAgainst(other) || other.hasEmbargoAgainst(this);
  }

  // Units.

  /** All active units, or only those of the given types. */
  units(...types: UnitType[]): UnitView[] {
    return this.game.unitsOf(this.smallID(), types);
  }

  /** The sum of the levels of all finished units. */
  totalUnitLevels(type: UnitType): number {
    return levelsOf(this.units(type).filter((unit) => !unit.isUnderConstruction()));
  }

  /** The sum of the levels of all units, including those under construction. */
  unitCount(type: UnitType): number {
    return levelsOf(this.units(type));
  }

  cityLevels(): number {
    return this.unitCount(UnitType.City);
  }

  lastDeleteUnitTick(): number {
    return this.data.lastDeleteUnitTick;
  }

  /** Seconds until the player may delete another unit. */
  deleteUnitCooldown(): number {
    // The next tick already counts as passed. With a cooldown of 50 ticks, a deletion at tick 100
    // and the current tick 119, 20 ticks have passed and 30 remain, which are 3 seconds.
    const passed = this.game.ticks() + 1 - this.data.lastDeleteUnitTick;
    return Math.max(0, this.game.config().deleteUnitCooldown() - passed) / 10;
  }

  // Colours.

  territoryColor(tile?: TileRef): Color {
    const { pattern, territory, border } = this.colors;
    // `pattern` is also null if its data couldn't be decoded. The territory then has a single
    // colour. Otherwise, the border colour serves as the pattern's second colour.
    if (tile === undefined || !pattern) return territory;
    return pattern.isPrimary(this.game.x(tile), this.game.y(tile)) ? territory : border;
  }

  borderColor(tile?: TileRef, defended = false): Color {
    if (tile === undefined) return this.colors.border;
    return this.colors.borderFacing(
      this.borderRelationFlags(tile),
      defended,
      this.game.x(tile),
      this.game.y(tile),
    );
  }

  /**
   * Looks at the owners of the adjacent tiles and skips unowned land, the player's own tiles and
   * owners without a view. One embargo decides the result, whereas a friendly neighbour only
   * counts if no embargo is found.
   */
  borderRelationFlags(tile: TileRef): BorderRelations {
    let hasFriendly = false;
    const count = this.game.neighborsInto(tile, neighbors);
    for (let i = 0; i < count; i++) {
      const owner = this.game.ownerID(neighbors[i]);
      if (owner === 0 || owner === this.data.smallID) continue;
      const other = this.game.playerOrNull(owner);
      if (!other) continue;
      // The search can stop here with `hasFriendly` incomplete, because `borderFacing` checks the
      // embargo first.
      if (this.hasEmbargo(other)) return { hasEmbargo: true, hasFriendly };
      // Both directions are asked, because `isFriendly` reads only the list of allies of the
      // player on which it is called.
      hasFriendly ||= this.isFriendly(other) || other.isFriendly(this);
    }
    return { hasEmbargo: false, hasFriendly };
  }

  structureColors(): ColorPair {
    return this.colors.structures;
  }

  hasAnimatedPalette(): boolean {
    return this.colors.isAnimated;
  }

  /** `time` is in milliseconds. Returns whether the colours have changed. */
  updateAnimatedColors(time: number, options?: PaletteAnimationOptions): boolean {
    return this.colors.animate(time, options);
  }

  // Queries to the simulation.

  actions(tile?: TileRef, units?: readonly UnitType[] | null): Promise<PlayerActions> {
    return this.game.worker.playerInteraction(this.id(), ...this.coordinates(tile), units);
  }

  buildables(tile?: TileRef, units?: readonly UnitType[]): Promise<BuildableUnit[]> {
    return this.game.worker.playerBuildables(this.id(), ...this.coordinates(tile), units);
  }

  borderTiles(): Promise<{ borderTiles: ReadonlySet<TileRef> }> {
    return this.game.worker.playerBorderTiles(this.id());
  }

  attackAveragePosition(playerID: number, attackID: string): Promise<Cell | null> {
    // Passes on the given `playerID`, not the id of this player.
    return this.game.worker.attackAveragePosition(playerID, attackID);
  }

  profile(): Promise<PlayerProfile> {
    return this.game.worker.playerProfile(this.smallID());
  }

  bestTransportShipSpawn(target: TileRef): Promise<TileRef | false> {
    return this.game.worker.transportShipSpawn(this.id(), target);
  }

  /**
   * Without a tile, the result still has two entries. An empty array would move `units` into the
   * place of `x` when the callers spread it into the arguments.
   */
  private coordinates(tile: TileRef | undefined): [x?: number, y?: number] {
    return tile === undefined ? [undefined, undefined] : [this.game.x(tile), this.game.y(tile)];
  }
}

/**
 * One buffer for all players, which avoids an allocation for each border tile. Only the first
 * `count` entries belong to the current tile, and the rest may be left from an earlier one.
 * Nothing called inside the loop of `borderRelationFlags` may fill it again.
 */
const neighbors = new Uint32Array(4);

/**
 * Two units of levels 1 and 3 count as 4, and an empty list gives 0.
 */
function levelsOf(units: readonly UnitView[]): number {
  return units.reduce((levels, unit) => levels + unit.level(), 0);
}
