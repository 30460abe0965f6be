/*
 * Decides for one nation whom to ally with, whose alliance to extend and whom to betray. Incoming
 * requests, extensions and own requests go through getAllianceDecision, a chain of checks in which
 * the first clear answer wins. Requests are answered directly, while extensions and own requests
 * are queued as executions. Betrayal is a separate decision based on troops. The checks draw
 * random numbers as they go, so reordering them changes both the answers and the draws that
 * follow.
 */
import { Difficulty, GameMode, PlayerType, Relation } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import { AllianceExtensionExecution } from "../../execution/diplomacy/AllianceExtensionExecution";
import { AllianceRequestExecution } from "../../execution/diplomacy/AllianceRequestExecution";
import {
  EMOJI_CONFUSED,
  EMOJI_HANDSHAKE,
  EMOJI_LOVE,
  EMOJI_PLEASE,
  type EmojiGroup,
} from "../../execution/diplomacy/emoji";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { byDifficulty, isHardOrImpossible } from "../../rules/difficulty";
import { strengthOf } from "../strength";
import type { EmojiBehavior } from "./EmojiBehavior";

export class AllianceBehavior {
  private readonly difficulty: Difficulty;

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
    private readonly emojiBehavior: EmojiBehavior,
  ) {
    this.difficulty = game.config().gameConfig().difficulty;
  }

  handleAllianceRequests(): void {
    // Before this tick, the senders can't know their neighbours yet.
    const lastEarlyTick = this.game.config().numSpawnPhaseTurns() + 1;
    for (const request of this.player.incomingAllianceRequests()) {
      // An early request is rejected without asking getAllianceDecision, so it uses no random
      // number and sends no emoji.
      if (
        request.createdAt() > lastEarlyTick &&
        this.getAllianceDecision(request.requestor(), true)
      ) {
        request.accept();
      } else {
        request.reject();
      }
    }
  }

  handleAllianceExtensionRequests(): void {
    for (const alliance of this.player.alliances()) {
      if (!alliance.onlyOneAgreedToExtend()) continue;
      const other = alliance.other(this.player);
      // A refusal is not recorded, so the question comes up again on the next call while only one
      // side has agreed.
      if (this.getAllianceDecision(other, true)) {
        this.game.addExecution(new AllianceExtensionExecution(this.player, other.id()));
      }
    }
  }

  maybeSendAllianceRequests(enemies: readonly Player[]): void {
    for (const enemy of enemies) {
      if (!this.random.chance(30)) continue;
      if (enemy.type() === PlayerType.Bot && this.difficulty !== Difficulty.Easy) continue;
      // Must come before the decision, which can already send the other player a pleading or
      // handshake emoji. Otherwise emojis would go out without a request.
      if (!this.player.canSendAllianceRequest(enemy)) continue;
      if (!this.getAllianceDecision(enemy, false)) continue;
      this.game.addExecution(new AllianceRequestExecution(this.player, enemy.id()));
    }
  }

  /** `responding` is true for requests and extensions of `other`, and false for own requests. */
  getAllianceDecision(other: Player, responding: boolean): boolean {
    if (this.isConfused()) return this.random.chance(2);
    // Only traitors cost a draw here. A traitor who gets past it still has to pass the other
    // checks.
    if (other.isTraitor() && this.random.nextInt(0, 100) >= 10) {
      if (responding) this.maybeSendEmoji(other, EMOJI_CONFUSED, 3);
      return false;
    }
    if (this.hasTooManyAlliances(other)) return false;
    // Comes before the team and relation checks, so a nation also allies with a dangerous player
    // whom it dislikes or who is on another team.
    if (this.isAlliancePartnerThreat(other)) {
      this.maybeSendEmoji(other, responding ? EMOJI_LOVE : EMOJI_PLEASE, 6);
      return true;
    }
    if (this.shouldRejectInTeamGame()) return false;
    if (this.player.relation(other) < Relation.Neutral) {
      if (responding) this.maybeSendEmoji(other, EMOJI_CONFUSED, 3);
      return false;
    }
    // A friend who fails the random part of this check is not refused yet, but judged like a
    // neutral player below.
    if (this.isAlliancePartnerFriendly(other)) {
      this.maybeSendEmoji(other, EMOJI_HANDSHAKE, 3);
      return true;
    }
    if (this.checkAlreadyEnoughAlliances(other)) return false;
    return this.isEarlygame() || this.isAlliancePartnerSimilarlyStrong(other);
  }

  private maybeSendEmoji(other: Player, group: EmojiGroup, odds: number): void {
    if (this.random.chance(odds)) this.emojiBehavior.sendEmoji(other, group);
  }

  private isConfused(): boolean {
    if (this.difficulty === Difficulty.Impossible) return false;
    return this.random.chance(this.forDifficulty(10, 20, 40, 0));
  }

  private hasTooManyAlliances(other: Player): boolean {
    if (!isHardOrImpossible(this.difficulty)) return false;
    const share = this.difficulty === Difficulty.Hard ? 0.5 : 0.25;
    let players = 0;
    for (const player of this.game.players()) if (player.type() !== PlayerType.Bot) players++;
    // Counts the other player's alliances, not the nation's own. In a match of 8 players without
    // bots, Hard refuses a partner who has 4 and Impossible one who has 2.
    return other.alliances().length >= share * players;
  }

  private isAlliancePartnerThreat(other: Player): boolean {
    const { player } = this;
    const config = this.game.config();
    const troops = player.troops();
    const capsAre = (factor: number) => config.maxTroops(other) > factor * config.maxTroops(player);
    switch (this.difficulty) {
      case Difficulty.Easy:
        return false;
      case Difficulty.Medium:
        return other.troops() > 2.5 * troops;
      case Difficulty.Hard:
        return other.troops() > troops && capsAre(2);
      case Difficulty.Impossible:
        // With 100,000 own troops, 151,000 are a threat by themselves. With 120,000, the other
        // player also needs more than 1.5 times the troop cap or the land. With 100,000 or fewer,
        // there is no threat.
        if (other.troops() > 1.5 * troops) return true;
        if (other.troops() <= troops) return false;
        return capsAre(1.5) || other.numTilesOwned() > 1.5 * player.numTilesOwned();
    }
  }

  private shouldRejectInTeamGame(): boolean {
    if (this.game.config().gameConfig().gameMode !== GameMode.Team) return false;
    if (this.difficulty === Difficulty.Impossible) return true;
    return this.random.nextInt(0, 100) < this.forDifficulty(25, 50, 75, 100);
  }

  private isAlliancePartnerFriendly(other: Player): boolean {
    if (this.player.relation(other) !== Relation.Friendly) return false;
    const rejectPercent = this.forDifficulty(0, 0, 17, 33);
    // The test for 0 saves the draw on Easy and Medium.
    return rejectPercent === 0 || this.random.nextInt(0, 100) >= rejectPercent;
  }

  private checkAlreadyEnoughAlliances(other: Player): boolean {
    if (this.difficulty === Difficulty.Easy) return false;
    if (this.difficulty !== Difficulty.Medium) {
      // At least one neighbour must remain whom the nation can attack.
      const neighbors = this.player
        .neighbors()
        .filter((neighbor) => neighbor.isPlayer())
        .filter((neighbor) => neighbor.type() !== PlayerType.Bot);
      if (neighbors.length >= 2 && neighbors.includes(other)) {
        const friends = neighbors.filter((neighbor) => this.player.isFriendly(neighbor));
        // With 3 neighbours, 2 friends give 3 <= 3 and the nation refuses, while 1 friend gives 3
        // <= 2 and it goes on. This answer is final, so the limit on the number of alliances below
        // applies only with fewer than two neighbours or to a player who is not one.
        return neighbors.length <= friends.length + 1;
      }
    }
    const minAlliances = this.forDifficulty(0, 4, 3, 2);
    return this.player.alliances().length >= this.random.nextInt(minAlliances, minAlliances + 2);
  }

  private isEarlygame(): boolean {
    const end = this.forDifficulty(3000, 1800, 1800, 600);
    if (this.game.ticks() >= end + this.game.config().numSpawnPhaseTurns()) return false;
    // Even early in the match, a neutral player is accepted only by chance, and less often on
    // higher levels. Otherwise strength decides.
    return this.random.nextInt(0, 100) >= this.forDifficulty(10, 30, 50, 70);
  }

  private isAlliancePartnerSimilarlyStrong(other: Player): boolean {
    const minTroops = this.forDifficulty(60, 70, 75, 80);
    // Both factors are drawn before any comparison, so the number of draws doesn't depend on the
    // outcome.
    const troopFactor = this.random.nextInt(minTroops, minTroops + 10);
    const minTiles = this.forDifficulty(70, 80, 85, 90);
    const tileFactor = this.random.nextInt(minTiles, minTiles + 10);

    const own = strengthOf(this.player);
    const others = strengthOf(other);
    if (others > (own * troopFactor) / 100) return true;
    const tiles = this.player.numTilesOwned();
    // Much land makes up for fewer troops, but only above half of the nation's strength. With a
    // tile factor of 85 and 1000 own tiles, the other player needs more than 850.
    return other.numTilesOwned() > (tiles * tileFactor) / 100 && others > own / 2;
  }

  /** Returns whether the nation has broken the alliance. */
  maybeBetray(ally: Player, neighbors: number): boolean {
    if (!this.player.isAlliedWith(ally) || !this.isWorthBetraying(ally, neighbors)) return false;
    this.betray(ally);
    return true;
  }

  private isWorthBetraying(ally: Player, neighbors: number): boolean {
    const own = this.player.troops();
    const troops = ally.troops();
    if (this.difficulty === Difficulty.Easy) return own >= 10 * troops;
    if (this.difficulty === Difficulty.Medium) {
      if (own >= 10 * troops) return true;
    } else if (troops < own && strengthOf(ally) < 0.2 * this.game.config().maxTroops(ally)) {
      return true;
    }
    if (ally.isTraitor() && troops < 1.2 * own) return true;
    // With a single neighbour, a lead of more than three to one is enough.
    return neighbors === 1 && 3 * troops < own;
  }

  betray(ally: Player): void {
    const alliance = this.player.allianceWith(ally);
    if (alliance !== null) this.player.breakAlliance(alliance);
  }

  private forDifficulty(easy: number, medium: number, hard: number, impossible: number): number {
    return byDifficulty(this.difficulty, [easy, medium, hard, impossible]);
  }
}
