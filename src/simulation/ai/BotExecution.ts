/*
 * Acts for one bot on the ticks that its `ActionSchedule` picks, and does nothing in between. The
 * first of these creates the `AttackBehavior` and attacks free land. Each later one accepts
 * alliances and extensions, orders the deletion of structures and then considers an attack. `init`
 * has to run before `tick`, since it supplies the game. The death of the bot is also noticed only
 * on such a tick, which makes the execution inactive.
 */
import { stringHash } from "../../protocol/textHash";
import { structureTypes } from "../../protocol/vocabulary";
import { SeededRandom } from "../basics/SeededRandom";
import { DeleteUnitExecution } from "../execution/commands/DeleteUnitExecution";
import { AllianceExtensionExecution } from "../execution/diplomacy/AllianceExtensionExecution";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { ActionSchedule, drawTroopRatios, type TroopRatios } from "./actionSchedule";
import { AttackBehavior } from "./attack/AttackBehavior";

/** Plays for a bot, which takes land, accepts all alliance requests and builds nothing. */
export class BotExecution implements Execution {
  private readonly random: SeededRandom;
  private readonly schedule: ActionSchedule;
  private readonly ratios: TroopRatios;
  private game!: Game;
  private attackBehavior: AttackBehavior | null = null;
  /**
   * Stays false once a check has found no free land next to the bot, so that later actions skip
   * the search.
   */
  private neighborsTerraNullius = true;
  private active = true;

  constructor(private readonly bot: Player) {
    // The same bot ID gives the same draws in each run. The schedule, the ratios and the attacks
    // share this generator, so the order in which they use it affects the bot's play.
    this.random = new SeededRandom(stringHash(bot.id()));
    this.schedule = new ActionSchedule(this.random, 40, 80);
    this.ratios = drawTroopRatios(this.random);
  }

  init(game: Game): void {
    this.game = game;
  }

  isActive(): boolean {
    return this.active;
  }

  tick(ticks: number): void {
    if (!this.schedule.isAttackTick(ticks)) return;
    const { random, game, bot, ratios } = this;
    if (!bot.isAlive()) {
      this.active = false;
    } else if (this.attackBehavior === null) {
      this.attackBehavior = new AttackBehavior(random, game, bot, ratios);
      this.attackBehavior.sendAttack(game.terraNullius());
    } else {
      this.acceptAllAllianceRequests();
      this.deleteAllStructures();
      this.maybeAttack(this.attackBehavior);
    }
  }

  private acceptAllAllianceRequests(): void {
    const { game, bot } = this;
    for (const request of bot.incomingAllianceRequests()) request.accept();
    for (const alliance of bot.alliances()) {
      // Skips alliances that neither or both sides want to extend, so the bot does not propose an
      // extension by itself.
      if (!alliance.onlyOneAgreedToExtend()) continue;
      game.addExecution(new AllianceExtensionExecution(bot, alliance.other(bot).id()));
    }
  }

  /**
   * A bot builds nothing, so it has captured all of its structures. Because of the cooldown, only
   * the first of these orders has an effect.
   */
  private deleteAllStructures(): void {
    const { game, bot } = this;
    // During the cooldown no orders are added, as they would have no effect.
    if (!bot.canDeleteUnit()) return;
    for (const unit of bot.units(...structureTypes.types)) {
      game.addExecution(new DeleteUnitExecution(bot, unit.id()));
    }
  }

  private maybeAttack(attackBehavior: AttackBehavior): void {
    const { random, game, bot } = this;
    const neighbors = bot.neighbors();
    const traitor = attackBehavior.getNeighborTraitorToAttack(neighbors);
    // The chance is drawn only if there is a traitor, so a traitor's presence also shifts the
    // later draws of the generator.
    if (traitor !== null && random.chance(3)) {
      // An alliance does not protect a traitor: the bot breaks it first and then attacks.
      const alliance = bot.allianceWith(traitor);
      if (alliance !== null) bot.breakAlliance(alliance);
      attackBehavior.sendAttack(traitor);
      return;
    }
    if (this.neighborsTerraNullius) {
      if (neighbors.some((neighbor) => !neighbor.isPlayer())) {
        attackBehavior.sendAttack(game.terraNullius());
        return;
      }
      this.neighborsTerraNullius = false;
    }
    // Reached only if no traitor was attacked and no free land borders the bot.
    attackBehavior.attackRandomTarget(neighbors);
  }
}
