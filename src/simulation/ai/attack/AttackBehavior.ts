/*
 * Chooses whom a computer-controlled player attacks and with how many troops, and queues the
 * result as an execution on the game. `maybeAttack` is the way in for a nation and
 * `attackRandomTarget` the one for a bot. A nation first deals with free land, random boats and
 * bots that own structures, then runs the strategies of its difficulty, which call back into the
 * public methods here through the `AttackTurn`. Chosen targets go through `sendAttack`, which
 * picks land or sea by whether the players share a border. `botAttackTroopsSent` links the attacks
 * on several bots in one turn, so that they draw on one budget.
 */
import {
  Difficulty,
  HumansVsNations,
  PlayerType,
  structureTypes,
} from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import { AttackExecution } from "../../execution/attack/AttackExecution";
import { TransportShipExecution } from "../../execution/naval/TransportShipExecution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { TerraNullius } from "../../model/TerraNullius";
import type { TroopRatios } from "../actionSchedule";
import type { AllianceBehavior } from "../diplomacy/AllianceBehavior";
import type { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { coastOf, type Frontier, surveyFrontier } from "../frontier";
import { type AttackTurn, attackStrategies } from "./attackStrategies";
import { findRandomBoatTarget, hasFreeBoat, landingTile } from "./boatTargets";

export class AttackBehavior {
  /** The troops sent against bots in the current turn. */
  private botAttackTroopsSent = 0;

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
    private readonly ratios: TroopRatios,
    /** Undefined for bots, like `emojiBehavior`. */
    private readonly allianceBehavior?: AllianceBehavior,
    private readonly emojiBehavior?: EmojiBehavior,
  ) {}

  /** Runs the attacks of a nation's turn. */
  maybeAttack(): void {
    const { random, player, allianceBehavior } = this;
    if (!allianceBehavior) throw new Error("not initialized");
    const frontier = surveyFrontier(this.game, player);
    // Free land takes up the whole turn: no alliance request, boat or strategy follows while it
    // lasts.
    if (frontier.hasFreeLand) {
      this.sendAttack(this.game.terraNullius());
      return;
    }
    // The copy keeps `frontier.players` in its own order. Both lists filtered from the sorted copy
    // stay weakest first, which the strategies rely on when they take the first match.
    const neighbors = [...frontier.players].sort((a, b) => a.troops() - b.troops());
    const friends = neighbors.filter((neighbor) => player.isFriendly(neighbor));
    const enemies = neighbors.filter((neighbor) => !player.isFriendly(neighbor));
    // Without enemies on land, a random boat is only an extra and the turn goes on to the
    // strategies. With enemies, a boat replaces the land attack and the turn ends. The enemies are
    // excluded as landing targets there, because they can be reached on foot.
    if (enemies.length === 0) {
      if (random.chance(5)) this.attackWithRandomBoat();
    } else if (random.chance(10)) {
      this.attackWithRandomBoat(enemies);
      return;
    } else {
      allianceBehavior.maybeSendAllianceRequests(enemies);
    }
    this.attackBestTarget(frontier, friends, enemies);
  }

  private attackBestTarget(
    frontier: Frontier,
    friends: readonly Player[],
    enemies: readonly Player[],
  ): void {
    const { random, game, player, ratios, allianceBehavior, emojiBehavior } = this;
    if (!allianceBehavior || !emojiBehavior) throw new Error("not initialized");
    // Left unsorted, since `attackBots` ranks them itself.
    const bots = frontier.players.filter(
      (neighbor) => neighbor.type() === PlayerType.Bot && !player.isFriendly(neighbor),
    );
    // This comes before the fullness checks, so a nation below its reserve ratio can still go for
    // bots with structures. `sendLandAttack` keeps only the `expand` share at home for them. If no
    // troops were sent, the turn continues below.
    if (bots.some(ownsStructure) && this.attackBots(bots)) return;

    const fullness = player.troops() / game.config().maxTroops(player);
    // Below `reserve` nothing more happens. Between `reserve` and `trigger` the turn goes on only
    // with a lucky draw. With ratios of 0.3 and 0.5, for example, a nation at 0.2 stops, one at
    // 0.4 needs the draw and one at 0.6 goes on.
    if (fullness < ratios.reserve) return;
    if (fullness < ratios.trigger && !random.chance(10)) return;

    const turn: AttackTurn = {
      random,
      game,
      player,
      attackBehavior: this,
      allianceBehavior,
      emojiBehavior,
      reserveRatio: ratios.reserve,
      hasFallout: frontier.hasFallout,
      bots,
      friends,
      enemies,
    };
    // The first strategy that returns true ends the turn, so the order of the list is the order of
    // priority.
    for (const strategy of attackStrategies(game.config().gameConfig().difficulty)) {
      if (strategy(turn)) return;
    }
  }

  /** Runs the attacks of a bot's turn if it has no unowned land next to it. */
  attackRandomTarget(neighbors: readonly (Player | TerraNullius)[]): void {
    const { random, player } = this;
    // A bot waits until it has filled the `trigger` share of its maximum. Unlike for nations, no
    // draw lets it act earlier.
    if (player.troops() < this.ratios.trigger * this.game.config().maxTroops(player)) return;
    const attacker = this.findIncomingAttackPlayer();
    if (attacker !== null) {
      // Striking back is forced, so `shouldAttack` isn't asked.
      this.sendAttack(attacker, true);
      return;
    }
    const traitor = this.getNeighborTraitorToAttack(neighbors);
    if (traitor !== null && random.chance(3)) {
      this.sendAttack(traitor);
      return;
    }
    // The first neighbour that passes both checks is attacked. Neighbours that aren't bots need an
    // extra draw, so bots are hit more readily, and a turn can end without an attack.
    for (const neighbor of random.shuffleArray(neighbors)) {
      if (!neighbor.isPlayer() || player.isFriendly(neighbor)) continue;
      if (neighbor.type() !== PlayerType.Bot && !random.chance(2)) continue;
      this.sendAttack(neighbor);
      return;
    }
  }

  getNeighborTraitorToAttack(neighbors: readonly (Player | TerraNullius)[]): Player | null {
    const traitors = neighbors
      .filter((neighbor) => neighbor.isPlayer())
      .filter((neighbor) => neighbor.isTraitor() && !this.player.isFriendly(neighbor));
    return traitors.length === 0 ? null : this.random.randElement(traitors);
  }

  /** The player with the strongest attack on this one. Only bots count the attacks of bots. */
  findIncomingAttackPlayer(): Player | null {
    let strongest = 0;
    let attacker: Player | null = null;
    for (const attack of this.player.incomingAttacks()) {
      // Starting from 0 with `<=` means that an attack without troops never counts and that the
      // earlier of two equal attacks wins. An attack skipped by the next check doesn't raise
      // `strongest`, so it can't hide a weaker one that counts.
      if (attack.troops() <= strongest) continue;
      if (!this.isBot() && attack.attacker().type() === PlayerType.Bot) continue;
      strongest = attack.troops();
      attacker = attack.attacker();
    }
    return attacker;
  }

  private isBot(): boolean {
    return this.player.type() === PlayerType.Bot;
  }

  /** Returns whether any troops were sent. */
  attackBots(bots: readonly Player[]): boolean {
    if (bots.length === 0) return false;
    // The sum has to start at 0 here: `sendLandAttack` subtracts it from the free troops, and the
    // return value below depends on it.
    this.botAttackTroopsSent = 0;
    // Bots with structures come first, then those with the fewest troops per tile. Of two bots
    // without structures, one with 300 troops on 100 tiles (3 per tile) comes before one with 200
    // on 40 (5 per tile).
    const bestFirst = bots
      .map((bot) => ({
        bot,
        priority: ownsStructure(bot) ? 1 : 0,
        density: bot.troops() / bot.numTilesOwned(),
      }))
      .sort((a, b) => b.priority - a.priority || a.density - b.density);
    const maxAttacks = this.getBotAttackMaxParallelism();
    for (const { bot } of bestFirst.slice(0, maxAttacks)) this.sendAttack(bot);
    // `calculateBotAttackTroops` does the counting. The sum stays 0 if every bot was too strong
    // for the troops available, and the caller can then try something else.
    return this.botAttackTroopsSent > 0;
  }

  /**
   * The number of bots attacked in one turn. `slice` copes with a limit above the number of bots,
   * so 100 works as no limit for ordinary borders.
   */
  private getBotAttackMaxParallelism(): number {
    switch (this.game.config().gameConfig().difficulty) {
      case Difficulty.Easy:
        return 1;
      case Difficulty.Medium:
        return this.random.chance(2) ? 2 : 1;
      case Difficulty.Hard:
        return 3;
      case Difficulty.Impossible:
        return 100;
    }
  }

  private attackWithRandomBoat(excluded: readonly Player[] = []): void {
    const { random, game, player } = this;
    if (!hasFreeBoat(game, player)) return;
    const coast = coastOf(game, player);
    if (coast.length === 0) return;
    const shore = random.randElement(coast);
    // Bots are preferred. The second search, open to other owners too, runs only if the first
    // finds no tile.
    const target =
      findRandomBoatTarget(game, player, random, shore, excluded, true) ??
      findRandomBoatTarget(game, player, random, shore, excluded, false);
    if (target === null) return;
    game.addExecution(new TransportShipExecution(player, target, player.troops() / 5));
  }

  /** The first attack of a match, with half of the troops. */
  forceSendAttack(target: Player | TerraNullius): void {
    // Goes past `sendAttack`, so neither the reserve nor `shouldAttack` holds it back: of 10,000
    // troops, 5,000 leave.
    this.sendTroops(target, this.player.troops() / 2);
  }

  /** With `force`, humans are never spared. */
  sendAttack(target: Player | TerraNullius, force = false): void {
    // A spared target ends the call silently. The same goes for unowned land without a shared
    // border, since boats are sent here only against players.
    if (!force && !this.shouldAttack(target)) return;
    if (this.player.sharesBorderWith(target)) this.sendLandAttack(target);
    else if (target.isPlayer()) this.sendBoatAttack(target);
  }

  /** On lower levels, nations sometimes spare humans. */
  shouldAttack(target: Player | TerraNullius): boolean {
    // Only humans who aren't traitors can be spared, so the draws below are made for them alone.
    if (!target.isPlayer() || target.type() !== PlayerType.Human || target.isTraitor()) return true;
    const config = this.game.config();
    if (this.isBot() || config.playerTeams() === HumansVsNations) return true;
    const { difficulty } = config.gameConfig();
    if (difficulty === Difficulty.Easy) return !this.random.chance(2);
    if (difficulty === Difficulty.Medium) return !this.random.chance(4);
    return true;
  }

  private sendLandAttack(target: Player | TerraNullius): void {
    const { player } = this;
    const isTargetBot = target.isPlayer() && target.type() === PlayerType.Bot;
    // Unowned land and bots with structures are worth a smaller reserve, so `expand` applies to
    // them and `reserve` to the others.
    const keepsSmallReserve = !target.isPlayer() || (isTargetBot && ownsStructure(target));
    const reserveRatio = keepsSmallReserve ? this.ratios.expand : this.ratios.reserve;
    // What is left above the reserve. With 60,000 troops, a maximum of 100,000 and a ratio of 0.3,
    // 30,000 are free. If 12,000 were already sent against bots this turn, a nation has 18,000
    // left for the next bot. The result is negative when the player is below the reserve.
    const free = player.troops() - reserveRatio * this.game.config().maxTroops(player);
    const troops =
      isTargetBot && !this.isBot()
        ? this.calculateBotAttackTroops(target, free - this.botAttackTroopsSent)
        : free;
    // Also catches negative amounts, before an emoji announces an attack that won't come.
    if (troops < 1) return;
    if (target.isPlayer()) this.announceAttack(target);
    this.sendTroops(target, troops);
  }

  private sendTroops(target: Player | TerraNullius, troops: number): void {
    this.game.addExecution(new AttackExecution(troops, this.player, target.id()));
  }

  private sendBoatAttack(target: Player): void {
    const { game, player } = this;
    if (!hasFreeBoat(game, player)) return;
    const landing = landingTile(game, player, coastOf(game, player), target);
    if (landing === null) return;
    // Boats carry at most a fifth of the troops, and no reserve is worked out for them.
    const free = player.troops() / 5;
    const troops =
      target.type() === PlayerType.Bot ? this.calculateBotAttackTroops(target, free) : free;
    if (troops < 1) return;
    this.announceAttack(target);
    game.addExecution(new TransportShipExecution(player, landing, troops));
  }

  private announceAttack(target: Player): void {
    // This check has to come first: bots have no `emojiBehavior` and would run into the error
    // below.
    if (this.player.type() !== PlayerType.Nation) return;
    if (!this.emojiBehavior) throw new Error("not initialized");
    this.emojiBehavior.maybeSendAttackEmoji(target);
  }

  /** Usually four times the bot's troops. 0 if too few are available. */
  private calculateBotAttackTroops(bot: Player, available: number): number {
    // On Easy everything available is sent. Otherwise, against a bot with 1,000 troops, 10,000
    // available give 4,000, 3,000 available give all 3,000, and 1,500 give 0, because less than
    // twice the bot's troops isn't worth sending.
    let troops = available;
    if (this.game.config().gameConfig().difficulty !== Difficulty.Easy) {
      const enough = 4 * bot.troops();
      if (enough <= available) troops = enough;
      else if (available < 2 * bot.troops()) troops = 0;
    }
    this.botAttackTroopsSent += troops;
    return troops;
  }
}

function ownsStructure(player: Player): boolean {
  return player.units().some((unit) => structureTypes.has(unit.type()));
}
