/*
 * Records one player's wish to extend an alliance and extends it once both have agreed. Everything
 * happens in init, after checks that the other player exists, that both are alive and that they
 * are allied. A failed check is logged and changes nothing.
 */
import { MessageType } from "../../../protocol/vocabulary";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { InstantExecution } from "../InstantExecution";

/** Asks an ally to extend the alliance, or agrees to the ally's request. */
export class AllianceExtensionExecution extends InstantExecution {
  constructor(
    private readonly from: Player,
    private readonly toID: string,
  ) {
    super();
  }

  init(game: Game): void {
    const { from, toID } = this;
    if (!game.hasPlayer(toID)) {
      console.warn(`[AllianceExtensionExecution] Player ${toID} not found`);
      return;
    }
    const to = game.player(toID);
    if (!from.isAlive() || !to.isAlive()) {
      console.info(`[AllianceExtensionExecution] Player ${from.id()} or ${toID} is not alive`);
      return;
    }
    const alliance = from.allianceWith(to);
    if (alliance === null) {
      console.warn(
        `[AllianceExtensionExecution] No alliance to extend between ${from.id()} and ${toID}`,
      );
      return;
    }

    // The message goes to the third argument and names the fourth.
    const tell = (key: string, type: MessageType, player: Player, other: Player) =>
      game.displayMessage(key, type, player.id(), undefined, { name: other.displayName() });
    // Must be read before the request is added, which changes the answer. If the same player asks
    // twice, this is true the second time, and the ally isn't told again.
    const wasAsked = alliance.onlyOneAgreedToExtend();
    alliance.addExtensionRequest(from);
    if (alliance.bothAgreedToExtend()) {
      alliance.extend();
      tell("events_display.alliance_renewed", MessageType.ALLIANCE_ACCEPTED, from, to);
      tell("events_display.alliance_renewed", MessageType.ALLIANCE_ACCEPTED, to, from);
    } else if (!wasAsked) {
      tell("events_display.wants_to_renew_alliance", MessageType.RENEW_ALLIANCE, to, from);
    }
  }
}
