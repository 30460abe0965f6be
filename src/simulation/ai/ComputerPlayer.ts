/*
 * Steers one player through a set of behaviours that are created together on the first tick. From
 * then on the schedule picks between a full turn, structures alone, or nothing. A full turn calls
 * the behaviours in a fixed order, and the outcome of the MIRV step decides whether the later
 * steps may spend gold. Tracking ships is a separate entry point, which the caller runs itself.
 */
import type { Relation } from "../../protocol/vocabulary";
import type { SeededRandom } from "../basics/SeededRandom";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { ActionSchedule, TroopRatios } from "./actionSchedule";
import { AttackBehavior } from "./attack/AttackBehavior";
import { StructureBehavior } from "./construction/StructureBehavior";
import { AllianceBehavior } from "./diplomacy/AllianceBehavior";
import { EmbargoBehavior } from "./diplomacy/EmbargoBehavior";
import { EmojiBehavior } from "./diplomacy/EmojiBehavior";
import { MirvBehavior } from "./nuke/MirvBehavior";
import { NukeBehavior } from "./nuke/NukeBehavior";
import { WarshipBehavior } from "./warship/WarshipBehavior";

/**
 * Plays for a nation after the spawn phase. All behaviours share one random generator, so the order
 * of their creation and calls is part of the rules.
 */
export class ComputerPlayer {
  /**
   * Null until the first `tick`, and so also the sign that the opening attack is still to be sent.
   */
  private behaviors: ReturnType<typeof createBehaviors> | null = null;

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
    private readonly schedule: ActionSchedule,
    private readonly ratios: TroopRatios,
    private readonly endsEmbargoesAt: Relation | null,
  ) {}

  tick(ticks: number): void {
    if (this.behaviors === null) {
      const { random, game, player, ratios, endsEmbargoesAt } = this;
      this.behaviors = createBehaviors(random, game, player, ratios, endsEmbargoesAt);
      // The opening move ignores the schedule: even if this is an attack tick, the first full turn
      // has to wait for the next one.
      this.behaviors.attacks.forceSendAttack(game.terraNullius());
    } else if (this.schedule.isAttackTick(ticks)) {
      this.takeTurn(this.behaviors);
    } else if (this.schedule.isStructureTick(ticks)) {
      this.behaviors.structures.handleStructures();
    }
  }

  trackShipsAndRetaliate(): void {
    this.behaviors?.warships.trackShipsAndRetaliate();
  }

  private takeTurn(behaviors: ReturnType<typeof createBehaviors>): void {
    const { emojis, mirvs, alliances, warships, attacks, nukes, structures, embargoes } = behaviors;
    emojis.maybeSendCasualEmoji();
    embargoes.updateRelationsFromEmbargos();
    alliances.handleAllianceRequests();
    alliances.handleAllianceExtensionRequests();
    // A MIRV is paid in a later tick, and its price can rise until then. So this turn buys nothing
    // else.
    const canBuyMore = !mirvs.considerMIRV();
    if (canBuyMore) {
      structures.handleStructures();
      warships.maybeSpawnWarship();
    }
    embargoes.handleEmbargoesToHostileNations();
    attacks.maybeAttack();
    if (canBuyMore) {
      warships.counterWarshipInfestation();
      nukes.maybeSendNuke();
    }
  }
}

function createBehaviors(
  random: SeededRandom,
  game: Game,
  player: Player,
  ratios: TroopRatios,
  endsEmbargoesAt: Relation | null,
) {
  // The order also follows the dependencies: attacks need the alliances, nukes need the attacks,
  // and five of the others need the emojis.
  const emojis = new EmojiBehavior(random, game, player);
  const mirvs = new MirvBehavior(random, game, player, emojis);
  const alliances = new AllianceBehavior(random, game, player, emojis);
  const warships = new WarshipBehavior(random, game, player, emojis);
  const attacks = new AttackBehavior(random, game, player, ratios, alliances, emojis);
  const nukes = new NukeBehavior(random, game, player, attacks, emojis);
  const structures = new StructureBehavior(random, game, player);
  const embargoes = new EmbargoBehavior(game, player, endsEmbargoesAt);
  return { emojis, mirvs, alliances, warships, attacks, nukes, structures, embargoes };
}
