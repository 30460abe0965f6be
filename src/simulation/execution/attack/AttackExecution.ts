import { MessageType, PlayerType } from "../../../protocol/vocabulary";
import { formatTroops } from "../../basics/formatNumber";
import { SeededRandom } from "../../basics/SeededRandom";
import type { TileRef } from "../../board/GameMap";
import { TileSet } from "../../board/TileSet";
import type { Attack } from "../../model/Attack";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";
import { byDifficulty } from "../../rules/difficulty";
import { divideLastLand, LAST_LAND } from "./divideLastLand";
import { Front } from "./Front";

const SEED = 123;

/** What an attack on a player costs when it is called off. */
const RETREAT_LOSS = 0.25;

interface Campaign {
  game: Game;
  attack: Attack;
  front: Front;
}

/** One attack over land, from the order to the return of its last troops. */
export class AttackExecution implements Execution {
  private readonly random = new SeededRandom(SEED);
  private active = true;
  private campaign: Campaign | null = null;

  constructor(
    /** Null leaves the number to the rules. */
    private readonly startTroops: number | null,
    private readonly attacker: Player,
    /** Null for the land that nobody owns. */
    private readonly targetPlayerID: string | null,
    /** Where the troops landed; without it they set out from the whole border. */
    private readonly sourceTile: TileRef | null = null,
    /** Off for troops that have left their owner already. */
    private readonly removeTroops = true,
  ) {}

  isActive(): boolean {
    return this.active;
  }

  init(game: Game): void {
    const target = this.findTarget(game);
    if (target !== null && this.opensHostilities(target)) {
      this.begin(game, target);
    } else {
      this.active = false;
      if (!this.removeTroops) this.attacker.addTroops(this.startTroops ?? 0);
    }
  }

  private findTarget(game: Game): Player | TerraNullius | null {
    const { startTroops, targetPlayerID } = this;
    if (startTroops !== null && !(startTroops >= 0)) {
      console.warn(`cannot attack with ${startTroops} troops`);
      return null;
    }
    if (targetPlayerID === null) return game.terraNullius();
    if (game.hasPlayer(targetPlayerID)) return game.player(targetPlayerID);
    console.warn(`target ${targetPlayerID} not found`);
    return null;
  }

  private opensHostilities(target: Player | TerraNullius): boolean {
    if (!target.isPlayer()) return true;
    if (!this.isEnemy(target)) return false;
    this.affront(target);
    return this.attacker.canAttackPlayer(target);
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

  /** Even an attack that then may not begin ends trade and talks. */
  private affront(target: Player): void {
    const { attacker } = this;
    if (target.type() === PlayerType.Bot || attacker.type() === PlayerType.Bot) return;
    target.addEmbargo(attacker, true);
    const offers = attacker.incomingAllianceRequests();
    offers.find((offer) => offer.requestor() === target)?.reject();
  }

  private begin(game: Game, target: Player | TerraNullius): void {
    const { attacker, sourceTile } = this;
    const troops = this.takeTroops(game);
    const attack = attacker.createAttack(target, troops, sourceTile, new TileSet());
    const front = new Front(game, attack, this.random);
    this.campaign = { game, attack, front };
    const start = sourceTile === null ? attacker.borderTiles() : [sourceTile];
    for (const tile of start) front.advanceFrom(tile);
    game.stats().attack(attacker, target, troops);

    if (target.isPlayer() && !this.survivesClash(attack, target)) return;
    if (sourceTile === null) this.absorbOthers(attack);
    if (target.isPlayer()) {
      const { difficulty } = game.config().gameConfig();
      target.updateRelation(attacker, -byDifficulty(difficulty, [60, 70, 80, 100]));
    }
  }

  private takeTroops(game: Game): number {
    const { attacker } = this;
    const wanted = this.startTroops ?? game.config().attackAmount(attacker);
    if (!this.removeTroops) return wanted;
    const troops = Math.min(attacker.troops(), wanted);
    attacker.removeTroops(troops);
    return troops;
  }

  /** Two attacks that go against each other meet: only the stronger one goes on. */
  private survivesClash(attack: Attack, target: Player): boolean {
    for (const opposite of this.attacker.incomingAttacks()) {
      if (opposite.attacker() !== target) continue;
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

  private absorbOthers(attack: Attack): void {
    for (const other of this.attacker.outgoingAttacks()) {
      if (other === attack || other.target() !== attack.target()) continue;
      attack.setTroops(attack.troops() + other.troops());
      other.delete();
    }
  }

  tick(): void {
    if (this.campaign === null) throw new Error("Attack not initialized");
    const { attack } = this.campaign;
    const target = attack.target();
    if (!attack.isActive()) {
      // Another attack beat or absorbed it.
      this.active = false;
    } else if (attack.retreated()) {
      this.sendHome(this.campaign, target.isPlayer() ? RETREAT_LOSS : 0);
    } else if (attack.retreating()) {
      // It holds its ground until then.
    } else if (target.isPlayer() && this.attacker.isFriendly(target)) {
      this.sendHome(this.campaign);
    } else {
      this.advance(this.campaign);
    }
  }

  private advance(campaign: Campaign): void {
    const { game, attack, front } = campaign;
    const { attacker } = this;
    const rules = game.config();
    const target = attack.target();
    let troops = attack.troops();
    // The rules weigh the two sides against each other, which takes troops on one of them.
    let budget = 0;
    if (troops >= 1) {
      budget = rules.attackTilesPerTick(troops, target, attack.borderSize());
      budget += this.random.nextInt(0, 5);
    }
    while (budget > 0 && troops >= 1) {
      const tile = front.nextTile();
      if (tile === null) {
        this.sendHome(campaign);
        return;
      }
      front.advanceFrom(tile);
      const battle = rules.attackLogic(game, troops, attacker, target, tile);
      budget -= battle.tilesPerTickUsed;
      troops -= battle.attackerTroopLoss;
      attack.setTroops(troops);
      if (target.isPlayer()) target.removeTroops(battle.defenderTroopLoss);
      attacker.conquer(tile);
      if (target.isPlayer() && target.numTilesOwned() < LAST_LAND) {
        divideLastLand(game, attacker, target);
      }
    }
    if (troops < 1) this.end(attack);
  }

  private sendHome({ game, attack }: Campaign, lossShare = 0): void {
    const { attacker } = this;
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
    if (attack.retreated()) game.stats().attackCancel(attacker, attack.target(), returned);
    this.end(attack);
  }

  private end(attack: Attack): void {
    attack.delete();
    this.active = false;
  }
}
