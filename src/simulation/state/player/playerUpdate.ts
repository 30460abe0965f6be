import {
  type AllianceView,
  type AttackUpdate,
  GameUpdateType,
  type PlayerUpdate,
} from "../../../protocol/gameUpdates";
import type { Alliance } from "../../model/Alliance";
import type { Attack } from "../../model/Attack";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { isInExtensionWindow } from "./alliances";

/** The player as the page sees it. Made for everybody on every tick. */
export function playerUpdate(
  game: Game,
  player: Player,
  embargoes: Set<string>,
  lastDeleteUnitTick: number,
): PlayerUpdate {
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
    allies: player.allies().map(smallIDOf),
    embargoes,
    isTraitor: player.isTraitor(),
    traitorRemainingTicks: player.getTraitorRemainingTicks(),
    targets: player.targets().map(smallIDOf),
    outgoingEmojis: player.outgoingEmojis(),
    outgoingAttacks: player.outgoingAttacks().map(attackUpdate),
    incomingAttacks: player.incomingAttacks().map(attackUpdate),
    outgoingAllianceRequests: player
      .outgoingAllianceRequests()
      .map((request) => request.recipient().id()),
    alliances: player.alliances().map((alliance) => allianceView(game, player, alliance)),
    hasSpawned: player.hasSpawned(),
    betrayals: player.betrayals(),
    lastDeleteUnitTick,
    isLobbyCreator: player.isLobbyCreator(),
  };
}

function smallIDOf(player: Player): number {
  return player.smallID();
}

function attackUpdate(attack: Attack): AttackUpdate {
  return {
    attackerID: attack.attacker().smallID(),
    targetID: attack.target().smallID(),
    troops: attack.troops(),
    id: attack.id(),
    retreating: attack.retreating(),
  };
}

function allianceView(game: Game, player: Player, alliance: Alliance): AllianceView {
  return {
    id: alliance.id(),
    other: alliance.other(player).id(),
    createdAt: alliance.createdAt(),
    expiresAt: alliance.expiresAt(),
    hasExtensionRequest: isInExtensionWindow(game, alliance),
  };
}
