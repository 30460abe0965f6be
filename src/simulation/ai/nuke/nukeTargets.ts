/*
 * Chooses the player whom a nation should bomb by trying a chain of reasons, from the most urgent
 * to the most general. Each helper returns a player or null, and null passes the choice on to the
 * next. Several of them apply only to certain difficulties or game modes, and those that compare
 * land leave out tiles with fallout. The result is a proposal: `NukeBehavior` still checks the
 * type, the team and whether an attack is wanted.
 */
import { Difficulty, GameMode, Relation } from "../../../protocol/vocabulary";
import type { SeededRandom } from "../../basics/SeededRandom";
import { landOfTeams } from "../../execution/player/WinCheckExecution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { byDifficulty, isHardOrImpossible } from "../../rules/difficulty";
import type { AttackBehavior } from "../attack/AttackBehavior";

/** The player whom a nation bombs, by the first reason that applies. */
export function findBestNukeTarget(
  random: SeededRandom,
  game: Game,
  player: Player,
  attackBehavior: AttackBehavior,
): Player | null {
  // The `??` chain stops at the first player found, so later reasons are not even computed. The
  // order is therefore the priority, and `random` is used only if the last helper is reached.
  return (
    lastOpponent(game, player) ??
    attackBehavior.findIncomingAttackPlayer() ??
    ownerOfHalfTheWorld(game, player) ??
    targetOfGoodAlly(player) ??
    strongEnemy(game, player) ??
    findFFACrownTarget(game, player) ??
    findStrongestTeamTarget(random, game, player)
  );
}

/**
 * Unlike the land and enemy checks, this one does not ask whether the other player is friendly.
 */
function lastOpponent(game: Game, player: Player): Player | null {
  const { difficulty } = game.config().gameConfig();
  if (!isHardOrImpossible(difficulty)) return null;
  const players = game.players();
  return players.length === 2 ? (players.find((other) => other !== player) ?? null) : null;
}

function ownerOfHalfTheWorld(game: Game, player: Player): Player | null {
  const { difficulty, gameMode } = game.config().gameConfig();
  if (difficulty !== Difficulty.Impossible || gameMode !== GameMode.FFA) return null;
  const [leader] = largestTwo(game.players());
  if (leader === null || leader === player || player.isFriendly(leader)) return null;
  const land = usableLand(game);
  // Exactly half is not enough: of 20,000 usable tiles the leader needs at least 10,001.
  return land > 0 && leader.numTilesOwned() > 0.5 * land ? leader : null;
}

/**
 * Goes through the allies in order and takes the first suitable target. An ally may have targeted
 * this player or one of its friends, so both are passed over.
 */
function targetOfGoodAlly(player: Player): Player | null {
  for (const ally of player.allies()) {
    if (player.relation(ally) !== Relation.Friendly) continue;
    const target = ally.targets().find((other) => other !== player && !player.isFriendly(other));
    if (target) return target;
  }
  return null;
}

function strongEnemy(game: Game, player: Player): Player | null {
  const config = game.config();
  // Compares troop caps, not present troops. An enemy with a cap of half this player's or less is
  // skipped, and the search goes on to the next hostile player.
  const minTroops = config.maxTroops(player) / 2;
  for (const { player: other, relation } of player.allRelationsSorted()) {
    // The relations are sorted, so no hostile player follows.
    if (relation !== Relation.Hostile) return null;
    if (!player.isFriendly(other) && config.maxTroops(other) > minTroops) return other;
  }
  return null;
}

/** The player with the most land in a free-for-all, if it is far more than this player has. */
function findFFACrownTarget(game: Game, player: Player): Player | null {
  const { difficulty, gameMode } = game.config().gameConfig();
  if (gameMode !== GameMode.FFA) return null;
  const [leader, second] = largestTwo(game.players());
  if (leader === null || second === null) return null;
  // A nation that leads has nobody ahead of it, so on Impossible it turns to the runner-up.
  if (leader === player) {
    const isRival = difficulty === Difficulty.Impossible && !player.isFriendly(second);
    return isRival ? second : null;
  }
  const land = usableLand(game);
  if (player.isFriendly(leader) || land <= 0) return null;
  // Both shares refer to usable land. With 42 % against 0.5 % the lead is 0.415, enough for the
  // 0.4 needed on Easy; with 40 % it is 0.395 and not enough.
  const lead = leader.numTilesOwned() / land - player.numTilesOwned() / land;
  return lead > byDifficulty(difficulty, [0.4, 0.3, 0.2, 0.1]) ? leader : null;
}

/** A member of the largest other team. */
function findStrongestTeamTarget(random: SeededRandom, game: Game, player: Player): Player | null {
  const players = game.players();
  if (game.config().gameConfig().gameMode !== GameMode.Team || players.length < 2) return null;
  const teams = landOfTeams(game);
  if (teams.size < 2) return null;
  const ranked = [...teams].sort(([, a], [, b]) => b - a).map(([team]) => team);
  // Teams are ranked by land, so the second is the largest other team when this player's own team
  // is first.
  const enemy = ranked[0] === player.team() ? ranked[1] : ranked[0];
  const members = players.filter((other) => other.team() === enemy && !player.isFriendly(other));
  if (members.length === 0) return null;
  // Decides between a random member and the strongest one, so the target is not always
  // predictable.
  if (!random.chance(2)) return random.randElement(members);

  let strongest = members[0];
  let most = 0;
  for (const member of members) {
    const troops = game.config().maxTroops(member);
    // Equal caps replace the earlier choice, so the last of several equals wins.
    if (troops < most) continue;
    strongest = member;
    most = troops;
  }
  return strongest;
}

function usableLand(game: Game): number {
  return game.numLandTiles() - game.numTilesWithFallout();
}

/**
 * One pass without sorting. A missing place is null, as with fewer than two players. Of equal
 * players the earlier ranks first: land of 5, 9, 9 and 7 gives the two with 9, in their order.
 */
function largestTwo(players: readonly Player[]): [Player | null, Player | null] {
  let first: Player | null = null;
  let second: Player | null = null;
  for (const player of players) {
    if (first === null || player.numTilesOwned() > first.numTilesOwned()) {
      // The old leader has to move down before it is overwritten, or the second place would be
      // lost.
      second = first;
      first = player;
    } else if (second === null || player.numTilesOwned() > second.numTilesOwned()) {
      second = player;
    }
  }
  return [first, second];
}
