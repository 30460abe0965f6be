/*
 * Turns down an alliance request that another player has sent to the recipient. It looks the
 * request up in init among the recipient's incoming ones, and only logs a warning if the requestor
 * is unknown, already friendly or has no request there.
 */
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { InstantExecution } from "../InstantExecution";

export class AllianceRejectExecution extends InstantExecution {
  constructor(
    private readonly requestorID: string,
    /** The player who rejects the request. */
    private readonly recipient: Player,
  ) {
    super();
  }

  init(game: Game): void {
    const { requestorID, recipient } = this;
    if (!game.hasPlayer(requestorID)) {
      console.warn(`[AllianceRejectExecution] Requestor ${requestorID} not found`);
      return;
    }
    const requestor = game.player(requestorID);
    const refusal = `[AllianceRejectExecution] Player ${requestorID} cannot reject alliance with ${recipient.id()}`;
    if (requestor.isFriendly(recipient)) {
      console.warn(`${refusal}, already allied`);
      return;
    }
    const requests = recipient.incomingAllianceRequests();
    // Requests are matched by the identity of the player object, not by id.
    const request = requests.find((candidate) => candidate.requestor() === requestor);
    if (request) request.reject();
    else console.warn(`${refusal}, no alliance request found`);
  }
}
