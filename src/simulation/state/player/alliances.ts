/*
 * Answers what two players may do about an alliance: extend the one they have, or ask for one. The
 * functions change nothing and derive their answers from the current tick, the config and the
 * requests of the player.
 */
import type { AllianceInfo } from "../../../protocol/match/workerMessages";
import type { Alliance } from "../../model/Alliance";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** Whether the alliance ends so soon that the page offers to extend it. */
export function isInExtensionWindow(game: Game, alliance: Alliance): boolean {
  return alliance.expiresAt() <= game.ticks() + game.config().allianceExtensionPromptOffset();
}

export function allianceInfo(game: Game, player: Player, other: Player): AllianceInfo | null {
  const alliance = player.allianceWith(other);
  if (alliance === null) return null;
  const inExtensionWindow = isInExtensionWindow(game, alliance);
  const myPlayerAgreedToExtend = alliance.agreedToExtend(player);
  // Extending needs both players alive and connected, whoever asks. The other's agreement doesn't
  // matter for it, but one's own earlier agreement rules it out.
  const bothPresent = [player, other].every((one) => one.isAlive() && !one.isDisconnected());
  return {
    expiresAt: alliance.expiresAt(),
    inExtensionWindow,
    myPlayerAgreedToExtend,
    otherAgreedToExtend: alliance.agreedToExtend(other),
    canExtend: bothPresent && inExtensionWindow && !myPlayerAgreedToExtend,
  };
}

export function canSendAllianceRequest(game: Game, player: Player, other: Player): boolean {
  if (other === player || !player.isAlive()) return false;
  if (player.isDisconnected() || other.isDisconnected() || player.isFriendly(other)) return false;
  if (player.outgoingAllianceRequests().some((request) => request.recipient() === other)) {
    return false;
  }
  // A request to a player who has already sent one accepts that request.
  if (player.incomingAllianceRequests().some((request) => request.requestor() === other)) {
    // Returns before the cooldown below, so an earlier request of one's own can't delay accepting.
    return true;
  }
  const answered = player.pastOutgoingAllianceRequests;
  // Searches from the end, and the first request found for this player decides. The cooldown runs
  // from the creation of that request, not from its answer, and is over once exactly that many
  // ticks have passed.
  for (let i = answered.length - 1; i >= 0; i--) {
    if (answered[i].recipient() !== other) continue;
    return game.ticks() - answered[i].createdAt() >= game.config().allianceRequestCooldown();
  }
  return true;
}
