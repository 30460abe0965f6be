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

/** Most players have no allies, targets or attacks most of the time: these lists are all the same. */
const none: never[] = [];
Object.freeze(none);

function viewsOf<Item, View>(items: readonly Item[], view: (item: Item) => View): View[] {
  return items.length === 0 ? none : items.map(view);
}

/** The player as the page sees it. Made for everybody on every tick. */
export function playerUpdate(
  game: Game,
  player: Player,
  embargoes: Set<string>,
  lastDeleteUnitTick: number,
): PlayerUpdate {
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
