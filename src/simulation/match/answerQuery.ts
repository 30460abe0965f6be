/*
 * Looks up what the page asks about a running match and wraps it in a result message.
 * `answerQuery` picks the answer by the query's type and copies the query's `id` into the result,
 * so that the two can be matched. The helpers turn optional coordinates into tiles and small ids
 * into players. Some queries name the player by the id that `game.player` takes, others by the
 * small id, so the two kinds of `playerID` must not be mixed up.
 */
import type {
  PlayerActions,
  PlayerInteraction,
  QueryMessage,
  QueryResultMessage,
} from "../../protocol/match/workerMessages";
import { AllPlayers } from "../../protocol/vocabulary";
import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

/** Answers a query of the page. A query must never change the state of the match. */
export function answerQuery(game: Game, query: QueryMessage): QueryResultMessage {
  const { id } = query;
  switch (query.type) {
    case "player_actions":
      return { type: "player_actions_result", id, result: playerActions(game, query) };
    case "player_buildables": {
      const player = game.player(query.playerID);
      // Here `null` units become `undefined`, whereas `playerActions` answers `null` with an empty
      // list and passes `undefined` on.
      const result = player.buildableUnits(tileOf(game, query), query.units ?? undefined);
      return { type: "player_buildables_result", id, result };
    }
    case "player_profile": {
      const result = playerBySmallID(game, query.playerID).playerProfile();
      return { type: "player_profile_result", id, result };
    }
    case "player_border_tiles": {
      // A new set, so the answer doesn't share its collection with the game.
      const borderTiles = new Set(game.player(query.playerID).borderTiles());
      return { type: "player_border_tiles_result", id, result: { borderTiles } };
    }
    case "attack_average_position": {
      const position = attackAveragePosition(game, query);
      // An attack that isn't found, or has no average position, gives `null` for both coordinates
      // rather than an error.
      const { x, y } = position ?? { x: null, y: null };
      return { type: "attack_average_position_result", id, x, y };
    }
    case "transport_ship_spawn": {
      const result = game.player(query.playerID).bestTransportShipSpawn(query.targetTile);
      return { type: "transport_ship_spawn_result", id, result };
    }
  }
}

function playerActions(game: Game, query: QueryMessage<"player_actions">): PlayerActions {
  const player = game.player(query.playerID);
  const tile = tileOf(game, query);
  const actions: PlayerActions = {
    canAttack: tile !== null && player.canAttack(tile),
    buildableUnits: query.units === null ? [] : player.buildableUnits(tile, query.units),
    canSendEmojiAllPlayers: player.canSendEmoji(AllPlayers),
    canEmbargoAll: player.canEmbargoAll(),
  };
  // Without a tile, `terraNullius` stands in as the owner. It isn't a player, so `interaction`
  // stays unset.
  const owner = tile === null ? game.terraNullius() : game.owner(tile);
  if (owner.isPlayer()) actions.interaction = interaction(player, owner);
  return actions;
}

function interaction(player: Player, other: Player): PlayerInteraction {
  const allianceInfo = player.allianceInfo(other);
  return {
    sharedBorder: player.sharesBorderWith(other),
    canSendEmoji: player.canSendEmoji(other),
    canTarget: player.canTarget(other),
    canSendAllianceRequest: player.canSendAllianceRequest(other),
    canBreakAlliance: player.isAlliedWith(other),
    canDonateGold: player.canDonateGold(other),
    canDonateTroops: player.canDonateTroops(other),
    canEmbargo: !player.hasEmbargoAgainst(other),
    ...(allianceInfo && { allianceInfo }),
  };
}

function attackAveragePosition(game: Game, query: QueryMessage<"attack_average_position">) {
  const player = playerBySmallID(game, query.playerID);
  // The attack may be the player's own or one against them, so both lists are searched.
  const attacks = [...player.outgoingAttacks(), ...player.incomingAttacks()];
  return attacks.find((attack) => attack.id() === query.attackID)?.averagePosition();
}

function tileOf(game: Game, { x, y }: { x?: number; y?: number }): TileRef | null {
  // Compares with `undefined` because 0 is a valid coordinate and would fail a plain truth test.
  return x === undefined || y === undefined ? null : game.ref(x, y);
}

function playerBySmallID(game: Game, id: number): Player {
  const player = game.playerBySmallID(id);
  // The lookup can return an owner that isn't a player, and the callers need the methods of a
  // player.
  if (!player.isPlayer()) throw new Error(`player with id ${id} not found`);
  return player;
}
