/*
 * Defines the ways in which a nation can spend its turn and, for each difficulty, the order in
 * which they are tried. A strategy reads the `AttackTurn`, acts through its `attackBehavior` or
 * queues an execution, and returns whether the turn is over. `AttackBehavior` builds the turn and
 * stops at the first strategy that returns true. The `attack` helper makes strategies out of
 * target finders, while the others decide for themselves when the turn is used up. Finders that
 * search `enemies` depend on its order, weakest first.
 */
import { Difficulty, GameMode, Relation } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import { DonateTroopExecution } from "../../execution/diplomacy/DonateTroopExecution";
import {
  EMOJI_ASSIST_ACCEPT,
  EMOJI_RELATION_TOO_LOW,
  EMOJI_TARGET_ALLY,
  EMOJI_TARGET_ME,
} from "../../execution/diplomacy/emoji";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { AllianceBehavior } from "../diplomacy/AllianceBehavior";
import type { EmojiBehavior } from "../diplomacy/EmojiBehavior";
import { troopsOf } from "../strength";
import type { AttackBehavior } from "./AttackBehavior";
import { findNearestIslandEnemy } from "./boatTargets";

/** A nation's situation when it chooses a target. */
export interface AttackTurn {
  random: SeededRandom;
  game: Game;
  player: Player;
  attackBehavior: AttackBehavior;
  allianceBehavior: AllianceBehavior;
  emojiBehavior: EmojiBehavior;
  /** The share of the maximum troops that stays at home. */
  reserveRatio: number;
  /** Whether there is unowned land with fallout next to the nation. */
  hasFallout: boolean;
  /** The friendly neighbours, sorted by their troops. The weakest comes first. */
  friends: readonly Player[];
  /** All other neighbours, sorted in the same way. */
  enemies: readonly Player[];
  /** The bots among the enemies, not sorted. */
  bots: readonly Player[];
}

/** Returns whether the nation's turn is over, which can be true even without an attack. */
type Strategy = (turn: AttackTurn) => boolean;

/**
 * Makes a strategy from a target finder. Finding a target ends the turn even if `sendAttack` then
 * spares it or has too few troops, so later strategies don't step in. `force` is handed on and
 * keeps humans from being spared.
 */
function attack(
  findTarget: (turn: AttackTurn) => Player | null | undefined,
  force = false,
): Strategy {
  return (turn) => {
    const target = findTarget(turn);
    if (!target) return false;
    turn.attackBehavior.sendAttack(target, force);
    return true;
  };
}

/**
 * Ends the turn only if troops were sent, unlike the strategies made by `attack`.
 */
const attackBots: Strategy = ({ attackBehavior, bots }) => attackBehavior.attackBots(bots);

const expandIntoFallout: Strategy = ({ game, attackBehavior, hasFallout }) => {
  if (hasFallout) attackBehavior.sendAttack(game.terraNullius());
  return hasFallout;
};

const attackStrongestIncoming = attack(
  ({ attackBehavior }) => attackBehavior.findIncomingAttackPlayer(),
  true,
);

/**
 * `maybeBetray` is asked for one friend after another, weakest first, and `find` stops at the
 * first true, so no further friend is asked after that. The attack is forced, so that a human
 * isn't spared once the betrayal has been decided.
 */
const maybeBetrayAndAttack = attack(({ allianceBehavior, friends, enemies }) => {
  const neighbors = friends.length + enemies.length;
  return friends.find((friend) => allianceBehavior.maybeBetray(friend, neighbors));
}, true);

/**
 * Looks at all relations rather than only the neighbours, so the target may lie overseas and
 * `sendAttack` may choose a boat. A hostile player may have up to three times the nation's troops.
 */
const attackHostile = attack(({ player }) =>
  player
    .allRelationsSorted()
    .filter(({ relation }) => relation === Relation.Hostile)
    .map((entry) => entry.player)
    .find((other) => !player.isFriendly(other) && other.troops() <= 3 * player.troops()),
);

/**
 * A disconnected enemy is taken on at up to three times the nation's own troops, far above the 1.2
 * used for traitors.
 */
const attackDisconnected = attack(({ player, enemies }) =>
  enemies.find((enemy) => enemy.isDisconnected() && enemy.troops() < 3 * player.troops()),
);

const attackTraitor = attack(({ player, enemies }) =>
  enemies.find((enemy) => enemy.isTraitor() && enemy.troops() < 1.2 * player.troops()),
);

/**
 * Both limits must hold. An enemy with 14,000 troops of a maximum of 100,000 is below its 15,000,
 * and a nation with 12,000 troops attacks it because 14,000 is less than 14,400.
 */
const attackVeryWeakEnemy = attack(({ game, player, enemies }) =>
  enemies.find(
    (enemy) =>
      enemy.troops() < 1.2 * player.troops() &&
      enemy.troops() < 0.15 * game.config().maxTroops(enemy),
  ),
);

/** Attacks an enemy whom other players have almost beaten. */
const attackAlmostBeaten = attack(({ player, enemies }) =>
  enemies.find(
    (enemy) =>
      enemy.troops() <= 1.2 * player.troops() &&
      troopsOf(enemy.incomingAttacks()) > 0.5 * enemy.troops(),
  ),
);

/**
 * Only the first enemy is looked at. As the list is sorted, no other can be weaker if this one
 * isn't, and an empty list simply gives no target.
 */
const attackWeakestNeighbor = attack(({ player, enemies }) =>
  enemies.slice(0, 1).find((enemy) => enemy.troops() < player.troops()),
);

/**
 * Boats to other islands are considered only when no enemy shares a border.
 */
const attackIslandEnemy = attack(({ game, player, random, enemies }) =>
  enemies.length === 0 ? findNearestIslandEnemy(game, player, random) : null,
);

/** Attacks a target of an ally, or tells the ally with an emoji why not. */
const assistAllies: Strategy = ({ player, attackBehavior, emojiBehavior }) => {
  // Goes through the allies until one target can be attacked. Refusals only send an emoji, and the
  // search then moves on to the next target or ally.
  for (const ally of player.allies()) {
    const targets = ally.targets();
    if (targets.length === 0) continue;
    // The levels of `Relation` are compared by order, so every level below `Friendly` is refused,
    // whatever the targets are.
    if (player.relation(ally) < Relation.Friendly) {
      emojiBehavior.sendEmoji(ally, EMOJI_RELATION_TOO_LOW);
      continue;
    }
    for (const target of targets) {
      if (target === player) {
        emojiBehavior.sendEmoji(ally, EMOJI_TARGET_ME);
      } else if (player.isFriendly(target)) {
        emojiBehavior.sendEmoji(ally, EMOJI_TARGET_ALLY);
      } else {
        // Helping costs relation points with the ally. Repeated help can therefore push the
        // relation below `Friendly`, after which the check above turns the ally down.
        player.updateRelation(ally, -20);
        attackBehavior.sendAttack(target);
        emojiBehavior.sendEmoji(ally, EMOJI_ASSIST_ACCEPT);
        return true;
      }
    }
  }
  return false;
};

const donateTroops: Strategy = ({ random, game, player, reserveRatio }) => {
  const config = game.config();
  const { gameMode, difficulty } = config.gameConfig();
  // Donations need a team game that allows them and has no winner yet. The draws below then make
  // them rarer on Medium and Hard, while Impossible needs none.
  if (gameMode !== GameMode.Team || !config.donateTroops() || game.getWinner()) return false;
  if (difficulty === Difficulty.Easy) return false;
  if (difficulty === Difficulty.Medium && !random.chance(4)) return false;
  if (difficulty === Difficulty.Hard && !random.chance(2)) return false;

  // Picks the team mate in a fight whose troops fill the smallest share of the maximum: 20,000 of
  // 100,000 (0.2) comes before 30,000 of 60,000 (0.5). `Math.max` avoids a division by 0.
  // `canDonateTroops` is asked last, and only until one mate passes.
  const recipient = game
    .players()
    .filter((mate) => player.isOnSameTeam(mate))
    .filter((mate) => mate.outgoingAttacks().length + mate.incomingAttacks().length > 0)
    .map((mate) => ({ mate, fullness: mate.troops() / Math.max(1, config.maxTroops(mate)) }))
    .sort((a, b) => a.fullness - b.fullness)
    .find(({ mate }) => player.canDonateTroops(mate))?.mate;
  // Gives away all that exceeds the reserve. With 45,000 troops, a maximum of 100,000 and a ratio
  // of 0.3, that is 15,000. Below the reserve the result is negative and nothing is sent.
  const troops = player.troops() - reserveRatio * config.maxTroops(player);
  if (recipient === undefined || troops < 1) return false;
  game.addExecution(new DonateTroopExecution(player, recipient.id(), troops));
  return true;
};

/**
 * The `Record` type makes the compiler demand a list for each difficulty. Moving an entry changes
 * behaviour, since a strategy that returns true keeps those after it from running.
 */
const strategies: Readonly<Record<Difficulty, readonly Strategy[]>> = {
  [Difficulty.Easy]: [
    expandIntoFallout,
    attackBots,
    attackStrongestIncoming,
    assistAllies,
    maybeBetrayAndAttack,
    attackHostile,
    attackWeakestNeighbor,
  ],
  [Difficulty.Medium]: [
    attackBots,
    expandIntoFallout,
    attackStrongestIncoming,
    assistAllies,
    maybeBetrayAndAttack,
    attackHostile,
    attackDisconnected,
    attackTraitor,
    attackWeakestNeighbor,
    attackIslandEnemy,
    donateTroops,
  ],
  [Difficulty.Hard]: [
    attackBots,
    attackStrongestIncoming,
    assistAllies,
    maybeBetrayAndAttack,
    expandIntoFallout,
    attackTraitor,
    attackDisconnected,
    attackHostile,
    attackVeryWeakEnemy,
    attackAlmostBeaten,
    attackWeakestNeighbor,
    attackIslandEnemy,
    donateTroops,
  ],
  [Difficulty.Impossible]: [
    attackStrongestIncoming,
    attackBots,
    attackVeryWeakEnemy,
    assistAllies,
    attackTraitor,
    attackDisconnected,
    maybeBetrayAndAttack,
    attackAlmostBeaten,
    expandIntoFallout,
    attackHostile,
    attackWeakestNeighbor,
    attackIslandEnemy,
    donateTroops,
  ],
};

export function attackStrategies(difficulty: Difficulty): readonly Strategy[] {
  return strategies[difficulty];
}
