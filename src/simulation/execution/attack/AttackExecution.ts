/*
 * Carries out an order to attack a player or unowned land. `init` checks the order, then either
 * refuses it, adds its troops to an attack begun in the same tick, or creates an attack with a
 * front of its own. Each `tick` then takes tiles from the front until the troops, the land or the
 * hostility run out, or a retreat is complete. Other executions can change or delete the attack in
 * between, so its state is read anew in each tick.
 */
import { MessageType, PlayerType } from "../../../protocol/vocabulary";
import { formatTroops } from "../../basics/formatNumber";
import { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import type { Attack } from "../../model/Attack";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";
import { retreatLoss } from "../../rules/combat";
import { byDifficulty } from "../../rules/difficulty";
import { divideRemainingLand, MIN_TILES_TO_SURVIVE } from "./divideRemainingLand";
import { Front } from "./Front";

/**
 * Each attack makes its own generator from this seed, so its random numbers don't depend on how
 * many attacks ran before.
 */
const SEED = 123;

interface AttackContext {
  game: Game;
  attack: Attack;
  front: Front;
}

/** One attack over land, from the order to the return of the last troops. */
export class AttackExecution implements Execution {
  /**
   * Shared by the front and `advance`. An extra draw in one changes the numbers that the other
   * gets.
   */
  private readonly random = new SeededRandom(SEED);
  private active = true;
  /**
   * Stays null if the order is refused or merged into a running attack; the execution is then
   * inactive, and `tick` must not be called.
   */
  private context: AttackContext | null = null;

  constructor(
    /** Null lets the rules choose the number. */
    private readonly startTroops: number | null,
    private readonly attacker: Player,
    /** Null attacks unowned land. */
    private readonly targetPlayerID: string | null,
    /** The tile where a boat landed the troops. Null attacks along the whole border. */
    private readonly sourceTile: TileRef | null = null,
    /** False for troops that have left the player before, such as those on a boat. */
    private readonly removeTroops = true,
  ) {}

  isActive(): boolean {
    return this.active;
  }

  init(game: Game): void {
    const target = this.findTarget(game);
    const troops = this.availableTroops(game);
    // `prepareAttackOn` comes last because it can end trade. The comparison is also false for NaN,
    // so such an order is refused.
    if (target !== null && troops >= 1 && this.prepareAttackOn(target)) {
      this.begin(game, target, troops);
    } else {
      this.refuse();
    }
  }

  /** Returns the troops that were taken from the player before this execution. */
  private refuse(): void {
    this.active = false;
    // With `removeTroops` true, nothing has been taken yet when this runs, and adding troops would
    // create new ones.
    if (!this.removeTroops) this.attacker.addTroops(this.startTroops ?? 0);
  }

  private findTarget(game: Game): Player | TerraNullius | null {
    const { targetPlayerID } = this;
    if (targetPlayerID === null) return game.terraNullius();
    if (game.hasPlayer(targetPlayerID)) return game.player(targetPlayerID);
    console.warn(`target ${targetPlayerID} not found`);
    return null;
  }

  /**
   * Only counts. An order for 5000 with 3000 at home gives 3000; troops from a boat aren't capped,
   * as they are no longer at home.
   */
  private availableTroops(game: Game): number {
    const { attacker, startTroops } = this;
    const wanted = startTroops ?? game.config().attackAmount(attacker);
    return this.removeTroops ? Math.min(wanted, attacker.troops()) : wanted;
  }

  /**
   * The checks without effect on the game come first. Immunity is asked last, after trade has
   * ended.
   */
  private prepareAttackOn(target: Player | TerraNullius): boolean {
    if (target.isPlayer() && !this.isEnemy(target)) return false;
    // An order against a player out of reach must not end trade.
    if (this.frontTiles(target).length === 0) return false;
    if (!target.isPlayer()) return true;
    this.endTradeAndRequests(target);
    return this.attacker.canAttackPlayer(target);
  }

  /**
   * A landing has its one tile whether or not a target is near, so `begin` must still check for an
   * empty border.
   */
  private frontTiles(target: Player | TerraNullius): readonly TileRef[] {
    return this.sourceTile === null ? this.attacker.frontierWith(target) : [this.sourceTile];
  }

  private isEnemy(target: Player): boolean {
    const { attacker } = this;
    if (target === attacker) {
      console.error(`Player ${attacker} cannot attack itself`);
      return false;
    }
    if (attacker.isFriendly(target)) {
      console.warn(
        `${attacker.displayName()} cannot attack ${target.displayName()} because they are friendly (allied or same team)`,
      );
      return false;
    }
    return true;
  }

  /** Happens even if the attack is then refused because of immunity. */
  private endTradeAndRequests(target: Player): void {
    const { attacker } = this;
    if (target.type() === PlayerType.Bot || attacker.type() === PlayerType.Bot) return;
    target.addEmbargo(attacker, true);
    const requests = attacker.incomingAllianceRequests();
    // Rejects only the request from the target; those of other players stay open.
    requests.find((request) => request.requestor() === target)?.reject();
  }

  private begin(game: Game, target: Player | TerraNullius, available: number): void {
    const { attacker, sourceTile } = this;
    const running = this.attackOfThisTick(game, target);
    if (running) {
      // The attack that runs already gets the troops, and its own execution carries on. This one
      // has nothing left to do.
      running.setTroops(running.troops() + this.takeTroops(game, target, available));
      this.active = false;
      return;
    }
    const front = new Front(game, attacker, target, this.random);
    for (const tile of this.frontTiles(target)) front.advanceFrom(tile);
    // Checked before any troops are taken, because `refuse` doesn't give back troops removed from
    // home.
    if (front.border.size === 0) {
      this.refuse();
      return;
    }
    const troops = this.takeTroops(game, target, available);
    const attack = attacker.createAttack(target, troops, sourceTile, front.border);
    this.context = { game, attack, front };

    // Runs before the absorbing, so only the troops of this order count against opposite attacks.
    // If they lose, the player's other attacks on the target remain.
    if (target.isPlayer() && !this.survivesOppositeAttacks(attack, target)) return;
    if (sourceTile === null) this.absorbOtherAttacks(attack);
    if (target.isPlayer()) {
      const { difficulty } = game.config().gameConfig();
      // Reached only by an attack that goes on, so refused, merged and cancelled orders don't
      // lower the relation here.
      target.updateRelation(attacker, -byDifficulty(difficulty, [60, 70, 80, 100]));
    }
  }

  /** Several orders in one tick become one attack, since their fronts would be equal. */
  private attackOfThisTick(game: Game, target: Player | TerraNullius): Attack | undefined {
    // A landing has a front around its own tile, so it stays separate.
    if (this.sourceTile !== null) return undefined;
    return this.attacker
      .outgoingAttacks()
      .find(
        (attack) =>
          attack.target() === target &&
          attack.sourceTile() === null &&
          attack.startTick() === game.ticks(),
      );
  }

  private takeTroops(game: Game, target: Player | TerraNullius, available: number): number {
    // Uses the number that was really removed, which can be lower than asked: the attack must not
    // gain what the player didn't lose.
    const troops = this.removeTroops ? this.attacker.removeTroops(available) : available;
    game.stats().attack(this.attacker, target, troops);
    return troops;
  }

  /** Attacks of two players on each other cancel out: only the stronger one goes on. */
  private survivesOppositeAttacks(attack: Attack, target: Player): boolean {
    // Troops shrink from one opposite attack to the next. With 3000 against 1000 and then 2500,
    // 2000 are left after the first, and the second goes on with 500.
    for (const opposite of this.attacker.incomingAttacks()) {
      if (opposite.attacker() !== target) continue;
      // At equal strength this attack stays with 0 troops, and `advance` ends it in the next tick.
      if (opposite.troops() > attack.troops()) {
        opposite.setTroops(opposite.troops() - attack.troops());
        this.end(attack);
        return false;
      }
      attack.setTroops(attack.troops() - opposite.troops());
      opposite.delete();
    }
    return true;
  }

  /**
   * Landings are absorbed too. Only troops move over; the fronts of the others are dropped, since
   * this attack starts along the whole border.
   */
  private absorbOtherAttacks(attack: Attack): void {
    for (const other of this.attacker.outgoingAttacks()) {
      if (other === attack || other.target() !== attack.target()) continue;
      attack.setTroops(attack.troops() + other.troops());
      other.delete();
    }
  }

  tick(): void {
    if (this.context === null) throw new Error("Attack not initialized");
    const { attack } = this.context;
    const target = attack.target();
    // Must come before the retreat checks: an absorbed attack can be marked as retreated, and its
    // troops now belong to another attack.
    if (!attack.isActive()) {
      // Another attack has defeated or absorbed this one.
      this.active = false;
    } else if (attack.retreated()) {
      this.returnTroops(this.context, retreatLoss(target.isPlayer()));
    } else if (attack.retreating()) {
      // A retreating attack takes no more tiles.
    } else if (target.isPlayer() && this.attacker.isFriendly(target)) {
      // The two became friends during the attack, so the troops return without loss.
      this.returnTroops(this.context);
    } else {
      this.advance(this.context);
    }
  }

  private advance(context: AttackContext): void {
    const { game, attack, front } = context;
    const { attacker } = this;
    const rules = game.config();
    const target = attack.target();
    let troops = attack.troops();
    // `attackTilesPerTick` would return NaN if neither side had troops.
    let budget = 0;
    if (troops >= 1) {
      const borderTiles = attack.borderSize() + this.random.nextInt(0, 5);
      budget = rules.attackTilesPerTick(troops, target, borderTiles);
    }
    // The last tile may cost more than the budget that is left. A budget of 0.5 still pays for a
    // tile that uses 2, and the debt isn't carried into the next tick.
    while (budget > 0 && troops >= 1) {
      const tile = front.nextTile();
      if (tile === null) {
        this.returnTroops(context);
        return;
      }
      front.advanceFrom(tile);
      const battle = rules.attackLogic(game, troops, attacker, target, tile);
      budget -= battle.tilesPerTickUsed;
      troops -= battle.attackerTroopLoss;
      // Stored after each tile, because `returnTroops` reads the troops from the attack and not
      // from the local variable.
      attack.setTroops(troops);
      if (target.isPlayer()) target.removeTroops(battle.defenderTroopLoss);
      attacker.conquer(tile);
      // Checked after each tile, so a player beaten in the middle of a tick loses land in that
      // same tick.
      if (target.isPlayer() && target.numTilesOwned() < MIN_TILES_TO_SURVIVE) {
        divideRemainingLand(game, attacker, target);
      }
    }
    // A remaining fraction of a soldier is dropped, not sent home.
    if (troops < 1) this.end(attack);
  }

  private returnTroops({ game, attack }: AttackContext, lossShare = 0): void {
    const { attacker } = this;
    // With 20,000 troops and a share of 0.25, 5000 are lost and 15,000 return. Without a share
    // there is no loss and no message.
    const lost = attack.troops() * lossShare;
    const returned = attack.troops() - lost;
    if (lost > 0) {
      game.displayMessage(
        "events_display.attack_cancelled_retreat",
        MessageType.ATTACK_CANCELLED,
        attacker.id(),
        undefined,
        { troops: formatTroops(lost) },
      );
    }
    attacker.addTroops(returned);
    // Counts only retreats that were ordered, not returns for lack of land or because of a new
    // friendship.
    if (attack.retreated()) game.stats().attackCancel(attacker, attack.target(), returned);
    this.end(attack);
  }

  /**
   * Gives no troops back. A caller that wants them home must add them first.
   */
  private end(attack: Attack): void {
    attack.delete();
    this.active = false;
  }
}
