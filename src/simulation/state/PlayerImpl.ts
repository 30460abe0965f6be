/*
 * Holds everything one participant of a match owns or remembers: troops, gold, units, attacks,
 * diplomacy and cooldowns. The game object stays the authority on land ownership, alliances and
 * the tick counter, so changes to those go through it and this class reads the results back.
 * Methods that ask whether an action is allowed are separate from those that carry it out, and
 * most of the latter do not repeat the check, so the question has to be asked first. Cooldowns and
 * durations are measured in ticks, by comparing a stored tick or a timed history with the current
 * tick.
 */
import {
  type EmojiMessage,
  GameUpdateType,
  type PlayerUpdate,
} from "../../protocol/match/gameUpdates";
import type {
  AllianceInfo,
  BuildableUnit,
  PlayerProfile,
} from "../../protocol/match/workerMessages";
import { stringHash } from "../../protocol/textHash";
import {
  AllPlayers,
  buildableTypesWithTransport,
  PlayerType,
  type Relation,
  type Team,
  TeamName,
  UnitType,
} from "../../protocol/vocabulary";
import { bigMin, clamp } from "../basics/numbers";
import { SeededRandom } from "../basics/SeededRandom";
import type { TileRef } from "../board/GameMap";
import type { BoundingBox } from "../board/geometry";
import type { TileSet } from "../board/TileSet";
import type { Alliance, AllianceRequest } from "../model/Alliance";
import type { Attack, FrontTiles } from "../model/Attack";
import type { Game } from "../model/Game";
import type { Embargo, Player } from "../model/Player";
import type { PlayerInfo } from "../model/PlayerInfo";
import type { TerraNullius } from "../model/TerraNullius";
import type { Unit, UnitParams } from "../model/Unit";
import { bestTransportShipSpawnTile } from "../pathfinding/transportRoutes";
import { retreatLoss } from "../rules/combat";
import { AttackImpl } from "./AttackImpl";
import { allianceInfo, canSendAllianceRequest } from "./player/alliances";
import { buildMenu } from "./player/buildMenu";
import { announceGold, announceTroops } from "./player/donations";
import { Embargoes } from "./player/Embargoes";
import { canMarchTo, shareBorder } from "./player/frontier";
import { PlayerItems } from "./player/PlayerItems";
import { hasRoomNear, spawnTile, validStructureSpawnTiles } from "./player/placement";
import { playerUpdate } from "./player/playerUpdate";
import { RecentActions } from "./player/RecentActions";
import { Relations } from "./player/Relations";
import { UnitList } from "./player/UnitList";
import type { Land } from "./Territory";
import { UnitImpl } from "./UnitImpl";

/** The state of a player. Longer operations, and those with their own state, are in `player/`. */
export class PlayerImpl implements Player {
  /**
   * Only the reference is fixed. The array can still be filled from outside, and no method of this
   * class adds to it.
   */
  readonly pastOutgoingAllianceRequests: AllianceRequest[] = [];
  largestClusterBoundingBox: BoundingBox | null = null;

  /**
   * Derived once from the player id, then used both to seed the random generator and to weight the
   * player's part of the match hash.
   */
  private readonly idHash: number;
  private readonly random: SeededRandom;
  private disconnected = false;
  private chosenSpawnTile: TileRef | undefined;
  private troopCount: number;
  private goldHeld: bigint;
  private lastTileChangeTick = 0;
  private lastTileLossTick = 0;
  private readonly ownUnits = new UnitList();
  /**
   * How many units of a type were recorded as built. Nothing in this class lowers a count, so
   * losing a unit does not reduce it.
   */
  private readonly constructed = new Map<UnitType, number>();
  private lastDeleteUnitTick = -1;
  /**
   * Both attack lists are replaced, never changed in place. A loop over an array obtained earlier
   * therefore keeps its elements even when an attack ends during the loop.
   */
  private attacksOut: readonly Attack[] = [];
  private attacksIn: readonly Attack[] = [];

  private readonly ownAlliances: PlayerItems<Alliance>;
  private readonly requestsOut: PlayerItems<AllianceRequest>;
  private readonly requestsIn: PlayerItems<AllianceRequest>;
  private readonly relations = new Relations();
  private readonly embargoes: Embargoes;
  private lastEmbargoAllTick = -1;
  private readonly recentTargets: RecentActions<Player>;
  private readonly recentEmojis: RecentActions<EmojiMessage>;
  private readonly recentDonations: RecentActions<Player>;
  /**
   * A negative value means the player was never marked, which getTraitorRemainingTicks checks
   * before calculating.
   */
  private markedTraitorTick = -1;
  private betrayalCount = 0;

  constructor(
    private readonly game: Game,
    private readonly ownSmallID: number,
    private readonly playerInfo: PlayerInfo,
    startTroops: number,
    private readonly ownTeam: Team | null,
    private readonly land: Land,
  ) {
    const config = game.config();
    const now = () => game.ticks();
    this.idHash = stringHash(playerInfo.id);
    // The seed depends only on the player id, so the same id gives the same sequence of attack
    // ids, provided attacks are created in the same order.
    this.random = new SeededRandom(this.idHash);
    this.troopCount = wholeTroops(startTroops);
    this.goldHeld = config.startingGold(playerInfo);
    // The game holds one list for all players. Each of these three collections gets a function
    // that reads such a list and a test that picks this player's entries, compared by object
    // identity.
    this.ownAlliances = new PlayerItems(
      () => game.alliances(),
      (alliance) => alliance.requestor() === this || alliance.recipient() === this,
    );
    this.requestsOut = new PlayerItems(
      () => game.allianceRequests(),
      (request) => request.requestor() === this,
    );
    this.requestsIn = new PlayerItems(
      () => game.allianceRequests(),
      (request) => request.recipient() === this,
    );
    this.embargoes = new Embargoes(game, this);
    // One history answers two questions: targets() looks back over the duration and canTarget()
    // over the cooldown. It is given the longer span to cover both, so a duration of 100 ticks and
    // a cooldown of 150 give 150.
    this.recentTargets = new RecentActions(
      now,
      Math.max(config.targetDuration(), config.targetCooldown()),
    );
    this.recentEmojis = new RecentActions(
      now,
      Math.max(config.emojiMessageDuration(), config.emojiMessageCooldown()),
    );
    // Gold and troop donations share this history, so one kind of gift also starts the cooldown
    // for the other.
    this.recentDonations = new RecentActions(now, config.donateCooldown());
  }

  isPlayer(): this is Player {
    return true;
  }

  smallID(): number {
    return this.ownSmallID;
  }

  id(): string {
    return this.playerInfo.id;
  }

  clientID(): string | null {
    return this.playerInfo.clientID;
  }

  name(): string {
    return this.playerInfo.name;
  }

  displayName(): string {
    return this.playerInfo.name;
  }

  type(): PlayerType {
    return this.playerInfo.playerType;
  }

  info(): PlayerInfo {
    return this.playerInfo;
  }

  team(): Team | null {
    return this.ownTeam;
  }

  isLobbyCreator(): boolean {
    return this.playerInfo.isLobbyCreator;
  }

  isDisconnected(): boolean {
    return this.disconnected;
  }

  markDisconnected(isDisconnected: boolean): void {
    this.disconnected = isDisconnected;
  }

  /**
   * Derived from the land, with no flag of its own: a player without tiles counts as not alive,
   * whether it has yet to spawn or has lost everything.
   */
  isAlive(): boolean {
    return this.land.tiles.size > 0;
  }

  /**
   * Compares with undefined instead of testing for truthiness, so that a tile reference of 0 would
   * also count as a spawn.
   */
  hasSpawned(): boolean {
    return this.chosenSpawnTile !== undefined;
  }

  spawnTile(): TileRef | undefined {
    return this.chosenSpawnTile;
  }

  setSpawnTile(tile: TileRef): void {
    this.chosenSpawnTile = tile;
  }

  /**
   * Passes on the embargo ids and the last deletion tick separately because both come from private
   * fields that the helper cannot read from the player.
   */
  toUpdate(): PlayerUpdate {
    return playerUpdate(this.game, this, this.embargoes.ids(), this.lastDeleteUnitTick);
  }

  hash(): number {
    // Troops and tiles are added before the multiplication, and the hash of the units is added
    // after it. With an id hash of 3, 100 troops, 20 tiles and a unit hash of 7, the result is 3 *
    // 120 + 7 = 367.
    return this.idHash * (this.troopCount + this.land.tiles.size) + this.ownUnits.hash();
  }

  toString(): string {
    const { name, clientID } = this.playerInfo;
    return `Player:{name:${name},clientID:${clientID},isAlive:${this.isAlive()},troops:${this.troopCount},numTileOwned:${this.land.tiles.size}}]`;
  }

  // Resources.

  troops(): number {
    return this.troopCount;
  }

  setTroops(troops: number): void {
    this.troopCount = wholeTroops(troops);
  }

  addTroops(troops: number): void {
    // Negative amounts become a removal, which rounds the positive amount down. Both directions
    // thus round towards zero: adding 2.5 gives 2 troops, and adding -2.5 takes 2.
    if (troops < 0) this.removeTroops(-troops);
    else this.troopCount += wholeTroops(troops);
  }

  removeTroops(troops: number): number {
    if (troops <= 0) return 0;
    // Takes no more than the player has and returns the amount really taken. With 50 troops, a
    // request for 80.9 is rounded to 80 and then capped at 50. A request for 0.5 takes nothing.
    const removed = Math.min(this.troopCount, wholeTroops(troops));
    this.troopCount -= removed;
    return removed;
  }

  /**
   * Estimates what will come home from attacks that are already retreating; the others are
   * skipped. The sum is not rounded.
   */
  returningTroops(): number {
    let troops = 0;
    for (const attack of this.attacksOut) {
      if (!attack.retreating()) continue;
      // The loss rate depends on whether the target is a player or unowned land. At a rate of
      // 0.25, an attack with 100 troops counts as 75.
      troops += attack.troops() * (1 - retreatLoss(attack.target().isPlayer()));
    }
    return troops;
  }

  gold(): bigint {
    return this.goldHeld;
  }

  addGold(amount: bigint, tile?: TileRef): void {
    this.goldHeld += amount;
    // The balance changes in either case, but the bonus event is sent only if a tile is given to
    // show it at. Donations pass no tile and so send no such event.
    if (tile === undefined) return;
    this.game.addUpdate({
      type: GameUpdateType.BonusEvent,
      player: this.id(),
      tile,
      gold: Number(amount),
      troops: 0,
    });
  }

  /**
   * Works like removeTroops: zero and negative amounts take nothing, larger ones are capped at the
   * balance, and the return value is what was really taken. Callers that pass gold on must use
   * that value.
   */
  removeGold(amount: bigint): bigint {
    if (amount <= 0n) return 0n;
    const removed = bigMin(this.goldHeld, amount);
    this.goldHeld -= removed;
    return removed;
  }

  // Land.

  numTilesOwned(): number {
    return this.land.tiles.size;
  }

  tiles(): TileSet {
    return this.land.tiles;
  }

  borderTiles(): TileSet {
    return this.land.border;
  }

  lastTileChange(): number {
    return this.lastTileChangeTick;
  }

  setLastTileChange(tick: number): void {
    this.lastTileChangeTick = tick;
  }

  lastTileLoss(): number {
    return this.lastTileLossTick;
  }

  setLastTileLoss(tick: number): void {
    this.lastTileLossTick = tick;
  }

  conquer(tile: TileRef): void {
    this.game.conquer(this, tile);
  }

  relinquish(tile: TileRef): void {
    // The game call below receives only the tile, not the player, so this is the place where
    // ownership is checked.
    if (this.game.ownerID(tile) !== this.ownSmallID) {
      throw new Error("Cannot relinquish tile not owned by this player");
    }
    this.game.relinquish(tile);
  }

  sharesBorderWith(other: Player | TerraNullius): boolean {
    return shareBorder(this.game, this, other);
  }

  neighbors(): (Player | TerraNullius)[] {
    // The frontier map is keyed by small id, and the game turns each key into its owner. A
    // neighbour can therefore be unowned land as well as a player.
    return Array.from(this.land.frontiers().keys(), (id) => this.game.playerBySmallID(id));
  }

  frontierWith(other: Player | TerraNullius): readonly TileRef[] {
    // Without a common border there is no entry, and the result is an empty list.
    return this.land.frontiers().get(other.smallID()) ?? [];
  }

  // Units.

  units(...types: UnitType[]): readonly Unit[] {
    return this.ownUnits.ofTypes(types);
  }

  structures(): readonly Unit[] {
    return this.ownUnits.structures();
  }

  /**
   * Adds up levels, not units: two cities at levels 3 and 1 count as 4. Units under construction
   * are included with the level they have.
   */
  unitCount(type: UnitType): number {
    let levels = 0;
    for (const unit of this.ownUnits.ofType(type)) levels += unit.level();
    return levels;
  }

  cityLevels(): number {
    return this.unitCount(UnitType.City);
  }

  unitsOwned(type: UnitType): number {
    let owned = 0;
    for (const unit of this.ownUnits.ofType(type)) {
      // A unit under construction counts as 1 whatever its level; a finished one counts with its
      // full level. A finished city at level 3 and one being built give 4.
      owned += unit.isUnderConstruction() ? 1 : unit.level();
    }
    return owned;
  }

  unitsConstructed(type: UnitType): number {
    let constructed = this.constructed.get(type) ?? 0;
    for (const unit of this.ownUnits.ofType(type)) if (unit.isUnderConstruction()) constructed++;
    return constructed;
  }

  recordUnitConstructed(type: UnitType): void {
    this.constructed.set(type, (this.constructed.get(type) ?? 0) + 1);
  }

  addUnit(unit: Unit): void {
    this.ownUnits.add(unit);
  }

  removeUnit(unit: Unit): void {
    this.ownUnits.remove(unit);
  }

  // Construction.

  costOf(type: UnitType): bigint {
    return this.game.unitInfo(type).cost(this.game, this);
  }

  canBuildUnitType(type: UnitType, knownCost?: bigint): boolean {
    if (this.game.config().isUnitDisabled(type)) return false;
    // Warheads are exempt, so a player who has lost all land can still pass this check for them.
    // The gold check below applies to them too.
    if (!this.isAlive() && type !== UnitType.MIRVWarhead) return false;
    // A caller that already has the price can pass it in and spare a second calculation. A known
    // price of 0n is respected, because ?? replaces only null and undefined.
    return this.goldHeld >= (knownCost ?? this.costOf(type));
  }

  /**
   * Checks the type and the gold first, so the tile search is skipped if either rules the unit
   * out. The result is the tile where the unit would start, which need not be the tile asked for.
   */
  canBuild(type: UnitType, tile: TileRef, validTiles?: readonly TileRef[]): TileRef | false {
    return this.canBuildUnitType(type) && this.canSpawnUnitType(type, tile, validTiles);
  }

  canSpawnUnitType(
    type: UnitType,
    tile: TileRef,
    validTiles?: readonly TileRef[],
  ): TileRef | false {
    return spawnTile(this.game, this, type, tile, validTiles);
  }

  hasRoomNear(type: UnitType, tile: TileRef): boolean {
    return hasRoomNear(this.game, this, type, tile);
  }

  validStructureSpawnTiles(tile: TileRef): TileRef[] {
    return validStructureSpawnTiles(this.game, this, tile);
  }

  bestTransportShipSpawn(tile: TileRef): TileRef | false {
    // Only null and undefined become false here. Using || instead would also reject a tile
    // reference of 0.
    return bestTransportShipSpawnTile(this.game, this, tile) ?? false;
  }

  buildableUnits(
    tile: TileRef | null,
    types: readonly UnitType[] = buildableTypesWithTransport.types,
  ): BuildableUnit[] {
    return buildMenu(this.game, this, tile, types);
  }

  /**
   * Checks only that the type is enabled. Gold, land and placement must have been checked with
   * canBuild, since removeGold simply stops at zero if the player has too little.
   */
  buildUnit(type: UnitType, tile: TileRef, params: UnitParams = {}): Unit {
    if (this.game.config().isUnitDisabled(type)) {
      throw new Error(
        `Attempted to build disabled unit ${type} at tile ${tile} by player ${this.name()}`,
      );
    }
    // Read before the unit is added and recorded. The price function receives this player, so a
    // price based on the number of units would otherwise already include the new one.
    const cost = this.costOf(type);
    const unit = new UnitImpl(this.game, type, this.game.nextUnitID(), this, tile, params);
    this.addUnit(unit);
    this.recordUnitConstructed(type);
    this.removeGold(cost);
    // The troops the unit carries come out of the player's own count, again capped at what is
    // there.
    this.removeTroops(unit.troops());
    unit.touch();
    this.game.addUnit(unit);
    return unit;
  }

  captureUnit(unit: Unit): void {
    if (unit.owner() === this) {
      throw new Error(`Cannot capture unit, ${this} already owns ${unit}`);
    }
    unit.setOwner(this);
  }

  canUpgradeUnitType(type: UnitType): boolean {
    // The comparison with true turns a missing setting into false.
    return this.game.unitInfo(type).upgradable === true;
  }

  isUnitValidToUpgrade(unit: Unit): boolean {
    return !unit.isUnderConstruction() && !unit.isMarkedForDeletion() && unit.owner() === this;
  }

  canUpgradeUnit(unit: Unit): boolean {
    return (
      this.canUpgradeUnitType(unit.type()) &&
      this.canBuildUnitType(unit.type()) &&
      this.isUnitValidToUpgrade(unit)
    );
  }

  /**
   * Finds the nearest unit of the type within the minimum distance between structures. Whether
   * this player may upgrade it is not decided here; canUpgradeUnit checks that.
   */
  findExistingUnitToUpgrade(type: UnitType, tile: TileRef): Unit | false {
    const range = this.game.config().structureMinDist();
    const found = this.game.nearbyUnits(tile, range, type, undefined, true);
    if (found.length === 0) return false;
    // The strict comparison keeps the earlier unit on a tie: squared distances of 9, 4 and 4 give
    // the second. The empty case has to be handled above, because reduce without a start value
    // throws on an empty array.
    return found.reduce((a, b) => (b.distSquared < a.distSquared ? b : a)).unit;
  }

  upgradeUnit(unit: Unit): void {
    // The price is taken before the level rises, for the same reason as in buildUnit. An upgrade
    // is also recorded as a construction, so it raises unitsConstructed by one.
    this.removeGold(this.costOf(unit.type()));
    unit.increaseLevel();
    this.recordUnitConstructed(unit.type());
  }

  canDeleteUnit(): boolean {
    // With a cooldown of 10, a deletion at tick 50 allows the next one at tick 60. The start value
    // of -1 counts like a deletion at that tick, so the first is possible at tick 9.
    const sinceLast = this.game.ticks() - this.lastDeleteUnitTick;
    return sinceLast >= this.game.config().deleteUnitCooldown();
  }

  recordDeleteUnit(): void {
    this.lastDeleteUnitTick = this.game.ticks();
  }

  // Attacks.

  isImmune(): boolean {
    if (this.type() === PlayerType.Human) return this.game.isSpawnImmunityActive();
    return this.type() === PlayerType.Nation && this.game.isNationSpawnImmunityActive();
  }

  canAttackPlayer(other: Player, countDisconnected = false): boolean {
    // Bots skip the immunity check, so they may attack a player whom others must still leave
    // alone.
    if (this.type() !== PlayerType.Bot && other.isImmune()) return false;
    return !this.isFriendly(other, countDisconnected);
  }

  canAttack(tile: TileRef): boolean {
    const owner = this.game.owner(tile);
    if (owner === this || !this.game.isLand(tile)) return false;
    // Unowned land has no player to share a border with, so it needs its own test of whether
    // troops can get there. A tile owned by a player needs permission to attack that player and a
    // common border.
    if (!owner.isPlayer()) return canMarchTo(this.game, this, tile);
    return this.canAttackPlayer(owner) && this.sharesBorderWith(owner);
  }

  outgoingAttacks(): readonly Attack[] {
    return this.attacksOut;
  }

  incomingAttacks(): readonly Attack[] {
    return this.attacksIn;
  }

  createAttack(
    target: Player | TerraNullius,
    troops: number,
    sourceTile: TileRef | null,
    border: FrontTiles,
  ): Attack {
    // Incoming attacks are kept in a private field, which only an instance of this class can
    // offer. Unowned land has no such list and gives null.
    const victim = target instanceof PlayerImpl ? target : null;
    const order = {
      id: this.random.nextID(),
      attacker: this,
      target,
      troops,
      sourceTile,
      startTick: this.game.ticks(),
      border,
    };
    // Runs when the attack ends and removes it from both sides. Both lists must be updated
    // together, or one player would go on seeing an attack that the other no longer has.
    const attack = new AttackImpl(this.game, order, (ended) => {
      const isOther = (other: Attack) => other !== ended;
      this.attacksOut = this.attacksOut.filter(isOther);
      if (victim) victim.attacksIn = victim.attacksIn.filter(isOther);
    });
    this.attacksOut = [...this.attacksOut, attack];
    if (victim) victim.attacksIn = [...victim.attacksIn, attack];
    return attack;
  }

  orderRetreat(attackID: string): void {
    const attack = this.outgoingAttack(attackID);
    if (attack) attack.orderRetreat();
    else console.warn(`Didn't find outgoing attack with id ${attackID}`);
  }

  executeRetreat(attackID: string): void {
    // An unknown id is ignored without a warning, unlike in orderRetreat, so an attack that ended
    // in the meantime does no harm here.
    this.outgoingAttack(attackID)?.executeRetreat();
  }

  private outgoingAttack(id: string): Attack | undefined {
    return this.attacksOut.find((attack) => attack.id() === id);
  }

  // Friends and alliances.

  isOnSameTeam(other: Player): boolean {
    // Bots share a team value but do not count as teammates, and a player is not its own teammate.
    // Without the null test, two players without a team would match each other.
    if (other === this || this.ownTeam === null || this.ownTeam === TeamName.Bot) return false;
    return this.ownTeam === other.team();
  }

  isFriendly(other: Player, countDisconnected = false): boolean {
    // By default a disconnected player is nobody's friend, not even a teammate's or an ally's, so
    // it can be attacked and cannot receive donations. Passing true for countDisconnected keeps
    // the bond in force.
    if (other.isDisconnected() && !countDisconnected) return false;
    return this.isOnSameTeam(other) || this.isAlliedWith(other);
  }

  incomingAllianceRequests(): readonly AllianceRequest[] {
    return this.requestsIn.items();
  }

  outgoingAllianceRequests(): readonly AllianceRequest[] {
    return this.requestsOut.items();
  }

  alliances(): readonly Alliance[] {
    return this.ownAlliances.items();
  }

  allies(): Player[] {
    return this.alliances().map((alliance) => alliance.other(this));
  }

  allianceWith(other: Player): Alliance | null {
    return this.alliances().find((alliance) => alliance.other(this) === other) ?? null;
  }

  isAlliedWith(other: Player): boolean {
    return this.allianceWith(other) !== null;
  }

  allianceInfo(other: Player): AllianceInfo | null {
    return allianceInfo(this.game, this, other);
  }

  canSendAllianceRequest(other: Player): boolean {
    return canSendAllianceRequest(this.game, this, other);
  }

  createAllianceRequest(recipient: Player): AllianceRequest | null {
    // Being allied already is treated as a caller's mistake. The wider rules are in
    // canSendAllianceRequest and are not checked here.
    if (this.isAlliedWith(recipient)) {
      throw new Error("cannot create alliance request, already allies");
    }
    return this.game.createAllianceRequest(this, recipient);
  }

  breakAlliance(alliance: Alliance): void {
    this.game.breakAlliance(this, alliance);
  }

  removeAllAlliances(): void {
    this.game.removeAlliancesByPlayerSilently(this);
  }

  markTraitor(): void {
    this.markedTraitorTick = this.game.ticks();
    this.betrayalCount++;
    this.game.stats().betray(this);
  }

  isTraitor(): boolean {
    return this.getTraitorRemainingTicks() > 0;
  }

  getTraitorRemainingTicks(): number {
    if (this.markedTraitorTick < 0) return 0;
    // Marked at tick 100 with a duration of 300, a player has 150 ticks left at tick 250 and none
    // from tick 400 on. Being marked again restarts the period.
    const end = this.markedTraitorTick + this.game.config().traitorDuration();
    return Math.max(0, end - this.game.ticks());
  }

  betrayals(): number {
    return this.betrayalCount;
  }

  // Relations, targets and emojis.

  relation(other: Player): Relation {
    if (other === this) throw new Error(`cannot get relation with self: ${this}`);
    return this.relations.towards(other);
  }

  updateRelation(other: Player, delta: number): void {
    if (other === this) throw new Error(`cannot update relation with self: ${this}`);
    this.relations.change(other, delta);
  }

  decayRelations(): void {
    this.relations.decay();
  }

  allRelationsSorted(): { player: Player; relation: Relation }[] {
    return this.relations.sorted();
  }

  playerProfile(): PlayerProfile {
    const relations: PlayerProfile["relations"] = {};
    for (const { player, relation } of this.relations.sorted()) {
      relations[player.smallID()] = relation;
    }
    return { relations, alliances: this.allies().map((ally) => ally.smallID()) };
  }

  /**
   * The cooldown is not tied to one opponent: any recent target blocks a new one.
   */
  canTarget(other: Player): boolean {
    if (other === this || this.isFriendly(other)) return false;
    return this.recentTargets.within(this.game.config().targetCooldown()).length === 0;
  }

  target(other: Player): void {
    this.recentTargets.add(other);
    this.game.target(this, other);
  }

  targets(): Player[] {
    return this.recentTargets.within(this.game.config().targetDuration());
  }

  canSendEmoji(recipient: Player | typeof AllPlayers): boolean {
    if (recipient === this) return false;
    const recipientID = emojiRecipientID(recipient);
    // The cooldown applies per recipient, and a message to all players counts as a recipient of
    // its own. An emoji sent to one player does not delay one sent to another.
    return this.recentEmojis
      .within(this.game.config().emojiMessageCooldown())
      .every((emoji) => emoji.recipientID !== recipientID);
  }

  sendEmoji(recipient: Player | typeof AllPlayers, emoji: string): void {
    if (recipient === this) throw new Error(`Cannot send emoji to oneself: ${this}`);
    const message: EmojiMessage = {
      message: emoji,
      senderID: this.ownSmallID,
      recipientID: emojiRecipientID(recipient),
      createdAt: this.game.ticks(),
    };
    this.recentEmojis.add(message);
    this.game.sendEmojiUpdate(message);
  }

  outgoingEmojis(): EmojiMessage[] {
    // Sorted by creation tick in descending order, so the newest comes first.
    return this.recentEmojis
      .within(this.game.config().emojiMessageDuration())
      .sort((a, b) => b.createdAt - a.createdAt);
  }

  // Donations and trade.

  canDonateGold(other: Player): boolean {
    return this.canDonate(other, this.game.config().donateGold());
  }

  canDonateTroops(other: Player): boolean {
    return this.canDonate(other, this.game.config().donateTroops());
  }

  private canDonate(other: Player, allowedToHumans: boolean): boolean {
    if (!this.isAlive() || !other.isAlive() || !this.isFriendly(other)) return false;
    // The match setting restricts only gifts to humans. Other friendly players can receive them
    // even when it is off.
    if (other.type() === PlayerType.Human && !allowedToHumans) return false;
    // Looks for this recipient only, so a gift to one ally does not delay a gift to another.
    return !this.recentDonations.within(this.game.config().donateCooldown()).includes(other);
  }

  donateTroops(recipient: Player, amount: number): number {
    // Everything below uses the amount really taken, not the amount asked for, so no troops are
    // created. It is already a whole number, so the recipient loses nothing to rounding. If
    // nothing could be taken, no cooldown starts and nothing is announced.
    const given = this.removeTroops(amount);
    if (given === 0) return 0;
    recipient.addTroops(given);
    this.recentDonations.add(recipient);
    announceTroops(this.game, this, recipient, given);
    return given;
  }

  donateGold(recipient: Player, amount: bigint): bigint {
    const given = this.removeGold(amount);
    if (given === 0n) return 0n;
    recipient.addGold(given);
    this.recentDonations.add(recipient);
    announceGold(this.game, this, recipient, given);
    return given;
  }

  hasEmbargoAgainst(other: Player): boolean {
    return this.embargoes.has(other);
  }

  canTrade(other: Player): boolean {
    // An embargo by either side stops trade in both directions.
    return other !== this && !this.hasEmbargoAgainst(other) && !other.hasEmbargoAgainst(this);
  }

  getEmbargoes(): readonly Embargo[] {
    return this.embargoes.list();
  }

  addEmbargo(other: Player, isTemporary: boolean): void {
    this.embargoes.start(other, isTemporary);
  }

  stopEmbargo(other: Player): void {
    this.embargoes.stop(other);
  }

  endTemporaryEmbargo(other: Player): void {
    this.embargoes.stopTemporary(other);
  }

  tradingPartners(): Player[] {
    return this.game.players().filter((other) => this.canTrade(other));
  }

  canEmbargoAll(): boolean {
    const sinceLast = this.game.ticks() - this.lastEmbargoAllTick;
    if (sinceLast < this.game.config().embargoAllCooldown()) return false;
    return this.game
      .players()
      .some(
        (other) => other !== this && other.type() !== PlayerType.Bot && !this.isOnSameTeam(other),
      );
  }

  recordEmbargoAll(): void {
    this.lastEmbargoAllTick = this.game.ticks();
  }
}

/** Rounds down to a finite number. NaN throws, because it would spread through the match. */
function wholeTroops(troops: number): number {
  if (Number.isNaN(troops)) throw new RangeError("troops must be a number");
  // 12.9 becomes 12 and -0.5 becomes -1. Infinity becomes the largest safe integer, so later sums
  // do not start from an infinite value.
  return Math.floor(clamp(troops, -Number.MAX_SAFE_INTEGER, Number.MAX_SAFE_INTEGER));
}

function emojiRecipientID(recipient: Player | typeof AllPlayers): EmojiMessage["recipientID"] {
  // Used both for storing a message and for checking its cooldown, so the two ids can be compared
  // directly.
  return recipient === AllPlayers ? AllPlayers : recipient.smallID();
}
