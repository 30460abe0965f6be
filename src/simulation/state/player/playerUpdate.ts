/*
 * Turns a player of the simulation into a plain record for the page. `playerUpdate` reads the
 * current values and converts related players, attacks and alliances into ids and small records,
 * so those lists hold no model objects. Empty lists share one array to save allocations, as this
 * runs so often. `embargoes` and the emojis are passed on as they are, not copied here.
 */
import {
  type AllianceView,
  type AttackUpdate,
  GameUpdateType,
  type PlayerUpdate,
} from "../../../protocol/match/gameUpdates";
import type { Alliance } from "../../model/Alliance";
import type { Attack } from "../../model/Attack";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { isInExtensionWindow } from "./alliances";

/** Shared by all players without allies, targets or attacks, which most players are. */
const emptyList: never[] = [];
// Since many updates hold this same array, one added entry would show up for all of them. Freezing
// makes such a change fail.
Object.freeze(emptyList);

/**
 * The result may be the shared frozen array, so callers must not add to it or sort it in place.
 */
function viewsOf<Item, View>(items: readonly Item[], view: (item: Item) => View): View[] {
  return items.length === 0 ? emptyList : items.map(view);
}

/** The player's state for the page. Created for every player in every tick. */
export function playerUpdate(
  game: Game,
  player: Player,
  embargoes: Set<string>,
  lastDeleteUnitTick: number,
): PlayerUpdate {
  // Used twice below: `allies` gets the partners' small ids, and `alliances` gets the full
  // records.
  const alliances = player.alliances();
  return {
    type: GameUpdateType.Player,
    clientID: player.clientID(),
    name: player.name(),
    displayName: player.displayName(),
    id: player.id(),
    team: player.team() ?? undefined,
    smallID: player.smallID(),
    playerType: player.type(),
    isAlive: player.isAlive(),
    isDisconnected: player.isDisconnected(),
    tilesOwned: player.numTilesOwned(),
    gold: player.gold(),
    troops: player.troops(),
    allies: viewsOf(alliances, (alliance) => alliance.other(player).smallID()),
    embargoes,
    isTraitor: player.isTraitor(),
    traitorRemainingTicks: player.getTraitorRemainingTicks(),
    targets: viewsOf(player.targets(), (target) => target.smallID()),
    outgoingEmojis: player.outgoingEmojis(),
    outgoingAttacks: viewsOf(player.outgoingAttacks(), attackUpdate),
    incomingAttacks: viewsOf(player.incomingAttacks(), attackUpdate),
    outgoingAllianceRequests: viewsOf(player.outgoingAllianceRequests(), (request) =>
      request.recipient().id(),
    ),
    alliances: viewsOf(alliances, (alliance) => allianceView(game, player, alliance)),
    hasSpawned: player.hasSpawned(),
    betrayals: player.betrayals(),
    lastDeleteUnitTick,
    isLobbyCreator: player.isLobbyCreator(),
  };
}

/**
 * Serves both directions, because the record names attacker and target. Both are given as small
 * ids, unlike the partner in `allianceView`.
 */
function attackUpdate(attack: Attack): AttackUpdate {
  return {
    attackerID: attack.attacker().smallID(),
    targetID: attack.target().smallID(),
    troops: attack.troops(),
    id: attack.id(),
    retreating: attack.retreating(),
  };
}

/**
 * The record is written from the player's point of view: for an alliance of A and B, `other` is B
 * in A's update and A in B's. The extension flag is worked out again on each call, as it depends
 * on the state of the game.
 */
function allianceView(game: Game, player: Player, alliance: Alliance): AllianceView {
  return {
    id: alliance.id(),
    other: alliance.other(player).id(),
    createdAt: alliance.createdAt(),
    expiresAt: alliance.expiresAt(),
    hasExtensionRequest: isInExtensionWindow(game, alliance),
  };
}
