/*
 * Decides when one player orders warships: now and then while it has a port and none, in answer to
 * lost ships, and against large enemy fleets. These paths all end in buildWarship, which checks
 * the gold and the tile, queues the construction and reserves the price. Lost ships are found by
 * comparing the sets of tracked ships with their present state at each call. The random numbers
 * come from a shared seeded generator, so the order of checks and draws is part of the behavior.
 */
import { AllPlayers, Difficulty, PlayerType, UnitType } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import { randomTileAround } from "../../board/randomTileAround";
import { ConstructionExecution } from "../../execution/construction/ConstructionExecution";
import { EMOJI_BOAT } from "../../execution/diplomacy/emoji";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { byDifficulty, isHardOrImpossible } from "../../rules/difficulty";
import type { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { GoldReservations } from "../GoldReservations";
import { findWarshipInfestation } from "./warshipInfestation";

const SPAWN_TRIES = 50;
const SPAWN_RADIUS = 250;
/** A nation with this many warships builds no more against other players. */
const MAX_WARSHIPS = 10;
const MAX_ACCEPTED_WARSHIPS = 10;
const RICHEST_COUNT = 3;

export class WarshipBehavior {
  private readonly difficulty: Difficulty;
  /**
   * Keeps ships after they have left the player's own list, since this is how a loss is noticed.
   * Entries go as soon as the loss is handled.
   */
  private readonly trackedTransportShips = new Set<Unit>();
  private readonly trackedTradeShips = new Set<Unit>();
  /** The player's list at the last check. Every change creates a new list. */
  private tradeShips: readonly Unit[] = [];

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
    private readonly emojiBehavior: EmojiBehavior,
  ) {
    this.difficulty = game.config().gameConfig().difficulty;
  }

  /** Sometimes builds a warship, if the player has a port and no warship. */
  maybeSpawnWarship(): boolean {
    const { random, player } = this;
    // Drawn before the other checks, so a call uses this random number even without a port. Moving
    // it would shift all later draws.
    if (!random.chance(50)) return false;
    const ports = player.units(UnitType.Port);
    if (ports.length === 0 || player.units(UnitType.Warship).length > 0) return false;
    // Gold equal to the cost is not enough here. buildWarship checks again, against the gold that
    // the reservations leave available.
    if (player.gold() <= player.costOf(UnitType.Warship)) return false;
    const tile = this.warshipSpawnTile(random.randElement(ports).tile());
    return tile !== null && this.buildWarship(tile);
  }

  /**
   * Returns the first ocean tile among up to 50 random ones, or null. A draw that gives no tile or
   * land uses up a try.
   */
  private warshipSpawnTile(port: TileRef): TileRef | null {
    const { random, game } = this;
    const place = game.cell(port);
    for (let i = 0; i < SPAWN_TRIES; i++) {
      const tile = randomTileAround(game, random, place, SPAWN_RADIUS);
      if (tile !== null && game.isOcean(tile)) return tile;
    }
    return null;
  }

  /**
   * A ship that is built and lost between two calls is never tracked, so its loss gets no answer.
   */
  trackShipsAndRetaliate(): void {
    this.trackTransportShipsAndRetaliate();
    this.trackTradeShipsAndRetaliate();
  }

  private trackTransportShipsAndRetaliate(): void {
    const tracked = this.trackedTransportShips;
    for (const ship of this.player.units(UnitType.TransportShip)) tracked.add(ship);
    for (const ship of tracked) {
      if (ship.isActive()) continue;
      tracked.delete(ship);
      // Without a known destroyer, the ship is dropped from the set and nobody is blamed.
      const enemy = ship.destroyer();
      if (enemy !== undefined) this.maybeRetaliate(ship.tile(), enemy, -15);
    }
  }

  private trackTradeShipsAndRetaliate(): void {
    const ships = this.player.units(UnitType.TradeShip);
    if (ships === this.tradeShips) return;
    this.tradeShips = ships;
    const tracked = this.trackedTradeShips;
    for (const ship of ships) tracked.add(ship);
    for (const ship of tracked) {
      // A trade ship that is active under another owner was taken over, and the new owner is the
      // enemy. One that is no longer active is only forgotten.
      if (ship.isActive() && ship.owner() === this.player) continue;
      tracked.delete(ship);
      if (ship.isActive()) this.maybeRetaliate(ship.tile(), ship.owner(), -7.5);
    }
  }

  private maybeRetaliate(tile: TileRef, enemy: Player, relationChange: number): void {
    const { random, player, difficulty } = this;
    if (enemy === player || player.units(UnitType.Warship).length >= MAX_WARSHIPS) return;
    if (difficulty === Difficulty.Easy) return;
    // With a limit of 15, the draws 0 to 14 go on and 15 to 99 stop, which is a chance of 15%. The
    // easy level has returned before the draw and uses no random number.
    if (random.nextInt(0, 100) >= byDifficulty(difficulty, [0, 15, 50, 80])) return;
    // The emoji and the worse relation follow only if a warship was really ordered.
    if (!this.buildWarship(tile)) return;
    this.emojiBehavior.maybeSendEmoji(enemy, EMOJI_BOAT);
    player.updateRelation(enemy, relationChange);
  }

  /** On higher levels, the richest computer players attack large fleets. */
  counterWarshipInfestation(): void {
    const { random, game, player } = this;
    if (!this.shouldCounterWarshipInfestation() || !this.isRichPlayer()) return;
    const warship = findWarshipInfestation(game, player, random);
    // The target was picked with a random draw, which stays used even if no warship can be built
    // at its tile.
    if (warship === null || !this.buildWarship(warship.tile())) return;
    this.emojiBehavior.sendEmoji(AllPlayers, EMOJI_BOAT);
  }

  private shouldCounterWarshipInfestation(): boolean {
    const { game, player, difficulty } = this;
    return (
      isHardOrImpossible(difficulty) &&
      player.units(UnitType.Port).length > 0 &&
      player.units(UnitType.Warship).length < MAX_WARSHIPS &&
      player.gold() >= player.costOf(UnitType.Warship) &&
      game.unitCount(UnitType.Warship) > MAX_ACCEPTED_WARSHIPS
    );
  }

  /** Compares computer players only, in team games only those of its own team. */
  private isRichPlayer(): boolean {
    const { game, player } = this;
    const team = player.team();
    // `filter` makes new arrays, so sorting leaves the game's own list in order. With gold of 500,
    // 300, 200 and 100, the player with 100 is not rich. A human player is filtered out and gets
    // false.
    return game
      .players()
      .filter((other) => other.type() !== PlayerType.Human)
      .filter((other) => team === null || other.team() === team)
      .sort((a, b) => Number(b.gold() - a.gold()))
      .slice(0, RICHEST_COUNT)
      .includes(player);
  }

  /** Orders a warship for `tile`. Returns false if the player can't build one there. */
  private buildWarship(tile: TileRef): boolean {
    const { game, player } = this;
    const goldReservations = game.singleton(GoldReservations);
    if (goldReservations.available(player) < player.costOf(UnitType.Warship)) return false;
    // Only an exact false is a refusal. Any other result, even a falsy one such as 0, allows the
    // order.
    if (player.canBuild(UnitType.Warship, tile) === false) return false;
    game.addExecution(new ConstructionExecution(player, UnitType.Warship, tile));
    // Reserved right after the order, so that later checks of the available gold can take it into
    // account.
    goldReservations.reserve(player, UnitType.Warship);
    return true;
  }
}
