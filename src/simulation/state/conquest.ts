/*
 * Settles what a conqueror gains: first ships, then gold, then one conquest event. The ships
 * depend on team and connection, the gold on the attack statistics, so a player can yield one
 * without the other. The event is sent in either case and carries the amount that really moved,
 * which is 0 for an idle player.
 */
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import { MessageType, PlayerType, UnitType } from "../../protocol/vocabulary";
import { formatNumber } from "../basics/formatNumber";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

/** Gives the conqueror the player's gold, and the ships of a disconnected team mate. */
export function rewardConquest(game: Game, conqueror: Player, conquered: Player): void {
  if (conquered.isDisconnected() && conqueror.isOnSameTeam(conquered)) {
    for (const ship of conquered.units(UnitType.Warship, UnitType.TransportShip)) {
      conqueror.captureUnit(ship);
    }
  }

  const name = conquered.displayName();
  const idle = neverAttacked(game, conquered);
  // An idle player's gold stays where it is: with 500 gold, the event reports 0 and the player
  // still has 500.
  const gold = idle ? 0n : conquered.gold();
  if (idle) {
    game.displayMessage(
      "events_display.conquered_no_gold",
      MessageType.CONQUERED_PLAYER,
      conqueror.id(),
      undefined,
      { name },
    );
  } else {
    game.displayMessage(
      "events_display.received_gold_from_conquest",
      MessageType.CONQUERED_PLAYER,
      conqueror.id(),
      gold,
      { gold: formatNumber(gold), name },
    );
    conqueror.addGold(gold);
    conquered.removeGold(gold);
    game.stats().goldWar(conqueror, conquered, gold);
  }
  game.addUpdate({
    type: GameUpdateType.ConquestEvent,
    conquerorId: conqueror.id(),
    conqueredId: conquered.id(),
    gold,
  });
}

/** Humans who never attacked give no gold, so that hunting idle players doesn't pay. */
function neverAttacked(game: Game, player: Player): boolean {
  if (player.type() !== PlayerType.Human) return false;
  // A player without statistics or without recorded attacks counts as having sent 0 troops.
  const troopsSent = game.stats().getPlayerStats(player)?.attacks?.[0] ?? 0n;
  return troopsSent === 0n;
}
