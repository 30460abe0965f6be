import type { Relation } from "../../protocol/vocabulary";
import type { SeededRandom } from "../basics/SeededRandom";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { AttackBehavior } from "./attack/AttackBehavior";
import { StructureBehavior } from "./construction/StructureBehavior";
import { AllianceBehavior } from "./diplomacy/AllianceBehavior";
import { EmbargoBehavior } from "./diplomacy/EmbargoBehavior";
import { EmojiBehavior } from "./diplomacy/EmojiBehavior";
import { MirvBehavior } from "./nuke/MirvBehavior";
import { NukeBehavior } from "./nuke/NukeBehavior";
import type { Rhythm, TroopRatios } from "./rhythm";
import { WarshipBehavior } from "./warship/WarshipBehavior";

/**
 * Everything that a nation does once the match runs. All behaviours draw from one
 * generator, so the order in which they are made and asked is part of the rules.
 */
export class ComputerPlayer {
  private behaviors: ReturnType<typeof createBehaviors> | null = null;

  constructor(
    private readonly random: SeededRandom,
    private readonly game: Game,
    private readonly player: Player,
    private readonly rhythm: Rhythm,
    private readonly ratios: TroopRatios,
    private readonly forgivesEmbargoesFrom: Relation | null,
  ) {}

  tick(ticks: number): void {
    if (this.behaviors === null) {
      const { random, game, player, ratios, forgivesEmbargoesFrom } = this;
      this.behaviors = createBehaviors(random, game, player, ratios, forgivesEmbargoesFrom);
      this.behaviors.attacks.forceSendAttack(game.terraNullius());
    } else if (this.rhythm.isAttackTick(ticks)) {
      this.takeTurn(this.behaviors);
    } else if (this.rhythm.isStructureTick(ticks)) {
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
    // Its price can still rise before it is paid, so nothing else is bought beside a MIRV.
    const isFree = !mirvs.considerMIRV();
    if (isFree) {
      structures.handleStructures();
      warships.maybeSpawnWarship();
    }
    embargoes.handleEmbargoesToHostileNations();
    attacks.maybeAttack();
    if (isFree) {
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
  forgivesEmbargoesFrom: Relation | null,
) {
  const emojis = new EmojiBehavior(random, game, player);
  const mirvs = new MirvBehavior(random, game, player, emojis);
  const alliances = new AllianceBehavior(random, game, player, emojis);
  const warships = new WarshipBehavior(random, game, player, emojis);
  const attacks = new AttackBehavior(random, game, player, ratios, alliances, emojis);
  const nukes = new NukeBehavior(random, game, player, attacks, emojis);
  const structures = new StructureBehavior(random, game, player);
  const embargoes = new EmbargoBehavior(game, player, forgivesEmbargoesFrom);
  return { emojis, mirvs, alliances, warships, attacks, nukes, structures, embargoes };
}
