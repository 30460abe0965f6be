/*
 * Invents orders for the human players of a match, so that a recording contains many kinds of
 * them. The returned function is meant to be called once per tick; it gives each player a turn at
 * fixed intervals and picks the order from a queue. The queue and the seeded random numbers live
 * on between calls and are shared by all players. Orders therefore depend on the sequence of
 * calls, and the same sequence on the same game gives the same orders.
 */
import type { GameStartInfo } from "../../src/protocol/match/gameStart";
import type { Intent, TurnIntent } from "../../src/protocol/match/intents";
import { quickChatKeys } from "../../src/protocol/match/quickChat";
import {
  AllPlayers,
  nukeAndWarshipTypes,
  structureTypes,
  UnitType,
} from "../../src/protocol/vocabulary";
import { SeededRandom } from "../../src/simulation/basics/SeededRandom";
import type { TileRef } from "../../src/simulation/board/GameMap";
import type { Game } from "../../src/simulation/model/Game";
import type { Player } from "../../src/simulation/model/Player";

/**
 * The first player acts at ticks 5, 45, 85 and so on, the third at 7, 47, 87. The remainder stays
 * below 40, so there are turns for at most 35 players.
 */
const SPAWN_TICK = 5;
const TICKS_PER_ACTION = 40;

type Players = GameStartInfo["players"];

/** Returns orders for human players, who give every kind of order in turn. */
export function humanPlayers(humans: Players): (game: Game) => TurnIntent[] {
  // A copy, because `chooseAction` reorders it and the list is shared by all callers.
  const queue = [...actions];
  const random = new SeededRandom(1);
  return (game) =>
    humans.flatMap(({ clientID }, seat) => {
      const player = game.playerByClientID(clientID);
      const isTheirTurn = game.ticks() % TICKS_PER_ACTION === SPAWN_TICK + seat;
      // A client without a player in the game gives no orders.
      if (player === null || !isTheirTurn) return [];
      const intent = chooseAction(game, player, random, queue);
      return intent ? [{ ...intent, clientID }] : [];
    });
}

function chooseAction(
  game: Game,
  player: Player,
  random: SeededRandom,
  queue: Action[],
): Intent | undefined {
  // While players choose their start, nothing else is ordered and the queue stays as it is.
  if (game.inSpawnPhase()) return { type: "spawn", tile: anyLand(game, random) };
  // A defeated player asks to take over a random nation, so the player can go on giving orders.
  if (!player.isAlive()) {
    const nations = game.nations().map(({ playerInfo }) => playerInfo.id);
    return { type: "assume_nation", nationId: random.randElement(nations) };
  }
  // Drawn once per turn, so every action tried in this turn sees the same opponent and the same
  // tile.
  const situation: Situation = {
    game,
    player,
    random,
    other: random.randElement(game.players()),
    home: random.randFromSet(player.tiles()),
    troops: Math.floor(player.troops() / 4),
  };
  // An action that isn't possible yet stays in front, so that no kind of order depends on luck.
  for (const [place, action] of queue.entries()) {
    const intent = action(situation);
    if (!intent) continue;
    // Moves the chosen action to the end, and the others keep their order. If a isn't possible in
    // a, b, c, then b is chosen and a, c, b remains. Changing the queue inside its own loop works
    // only because the function returns at once.
    queue.push(...queue.splice(place, 1));
    return intent;
  }
  return undefined;
}

interface Situation {
  game: Game;
  player: Player;
  random: SeededRandom;
  other: Player;
  /** A tile of the player's land. */
  home: TileRef;
  /**
   * A quarter of the player's troops, rounded down: 1001 gives 250.
   */
  troops: number;
}

/**
 * Undefined means that the order makes no sense yet, and the action keeps its place. Actions such
 * as `build` always return an order, without checking that the player can afford it.
 */
type Action = (situation: Situation) => Intent | undefined;

const expand: Action = ({ player, random, troops }) => {
  const neighbors = player.neighbors();
  // Returns before a random number is drawn, since there is nothing to choose from.
  if (neighbors.length === 0) return undefined;
  const target = random.randElement(neighbors);
  // A neighbor that isn't a player has no id and is given as null.
  return { type: "attack", targetID: target.isPlayer() ? target.id() : null, troops };
};

const build: Action = ({ random, home }) => ({
  type: "build_unit",
  unit: random.randElement(structureTypes.types),
  tile: home,
});

/**
 * `build` picks its structure at random. This one makes sure that a silo is ordered in every round
 * of the queue.
 */
const buildSilo: Action = ({ home }) => ({
  type: "build_unit",
  unit: UnitType.MissileSilo,
  tile: home,
});

const strike: Action = ({ game, random, other }) => ({
  type: "build_unit",
  unit: random.randElement(nukeAndWarshipTypes.types),
  tile: random.chance(3) ? anyTile(game, random) : random.randFromSet(other.tiles()),
  rocketDirectionUp: random.chance(2),
});

/** Frequent actions are listed more than once. */
const actions: readonly Action[] = [
  ...[expand, expand, expand, expand, build, build, buildSilo, strike, strike, strike],
  ({ other, random, troops }) => ({
    type: "boat",
    troops,
    dst: random.randFromSet(other.borderTiles()),
  }),
  ({ player }) => {
    // With no attack under way, `attack` is undefined and so is the result, which leaves the
    // action waiting. The actions below that take the first item of a list work the same way.
    const [attack] = player.outgoingAttacks();
    return attack && { type: "cancel_attack", attackID: attack.id() };
  },
  ({ player }) => {
    const [boat] = player.units(UnitType.TransportShip);
    return boat && { type: "cancel_boat", unitID: boat.id() };
  },
  ({ player }) => {
    const [city] = player.units(UnitType.City);
    return city && { type: "upgrade_structure", unit: city.type(), unitId: city.id() };
  },
  ({ player }) => {
    const [post] = player.units(UnitType.DefensePost);
    return post && { type: "delete_unit", unitId: post.id() };
  },
  ({ game, player, random }) => {
    const [ship] = player.units(UnitType.Warship);
    return ship && { type: "move_warship", unitId: ship.id(), tile: anyTile(game, random) };
  },
  ({ other }) => ({ type: "allianceRequest", recipient: other.id() }),
  ({ player }) => {
    const [request] = player.incomingAllianceRequests();
    // Answers a request with a request to the player who made it.
    return request && { type: "allianceRequest", recipient: request.requestor().id() };
  },
  ({ player }) => {
    // Starts out behind the action above, so the first request that turns up isn't rejected.
    const [request] = player.incomingAllianceRequests();
    return request && { type: "allianceReject", requestor: request.requestor().id() };
  },
  ({ player }) => {
    const [ally] = player.allies();
    return ally && { type: "donate_troops", recipient: ally.id(), troops: null };
  },
  ({ player }) => {
    const [ally] = player.allies();
    return ally && { type: "donate_gold", recipient: ally.id(), gold: null };
  },
  ({ player }) => {
    const [ally] = player.allies();
    return ally && { type: "allianceExtension", recipient: ally.id() };
  },
  ({ player }) => {
    // Starts out behind the gifts and the extension, so these get their turn with an ally before
    // an alliance is broken.
    const [ally] = player.allies();
    return ally && { type: "breakAlliance", recipient: ally.id() };
  },
  ({ other }) => ({ type: "targetPlayer", target: other.id() }),
  ({ other }) => ({ type: "embargo", targetID: other.id(), action: "start" }),
  ({ random }) => ({ type: "embargo_all", action: random.chance(2) ? "start" : "stop" }),
  ({ random }) => ({ type: "emoji", recipient: AllPlayers, emoji: random.nextInt(0, 20) }),
  ({ other, random }) => ({
    type: "quick_chat",
    recipient: other.id(),
    quickChatKey: random.randElement(quickChatKeys),
  }),
];

/**
 * Draws from the whole map, whatever the terrain or owner.
 */
function anyTile(game: Game, random: SeededRandom): TileRef {
  return random.nextInt(0, game.width() * game.height());
}

function anyLand(game: Game, random: SeededRandom): TileRef {
  let tile = anyTile(game, random);
  // Draws again until the tile is land without an owner. The map must have some left, or the loop
  // doesn't end.
  while (!game.isLand(tile) || game.hasOwner(tile)) tile = anyTile(game, random);
  return tile;
}
