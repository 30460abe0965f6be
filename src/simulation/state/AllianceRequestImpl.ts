/*
 * Keeps the state of one player's offer of an alliance to another. It starts as pending; `accept`
 * and `reject` record the answer and hand the request to the game, which does the rest. The object
 * outlives the answer, so lists of past requests can still read its status.
 */
import { type AllianceRequestUpdate, GameUpdateType } from "../../protocol/match/gameUpdates";
import type { AllianceRequest } from "../model/Alliance";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

export class AllianceRequestImpl implements AllianceRequest {
  private currentStatus: ReturnType<AllianceRequest["status"]> = "pending";

  constructor(
    private readonly game: Game,
    private readonly requestingPlayer: Player,
    private readonly receivingPlayer: Player,
    private readonly creationTick: number,
  ) {}

  status(): "pending" | "accepted" | "rejected" {
    return this.currentStatus;
  }

  requestor(): Player {
    return this.requestingPlayer;
  }

  recipient(): Player {
    return this.receivingPlayer;
  }

  createdAt(): number {
    return this.creationTick;
  }

  accept(): void {
    // The status changes first, so the game already sees the answer while it handles the request.
    this.currentStatus = "accepted";
    this.game.acceptAllianceRequest(this);
  }

  reject(): void {
    this.currentStatus = "rejected";
    this.game.rejectAllianceRequest(this);
  }

  /**
   * Players are sent by their small IDs, and the status is not part of the update.
   */
  toUpdate(): AllianceRequestUpdate {
    return {
      type: GameUpdateType.AllianceRequest,
      requestorID: this.requestingPlayer.smallID(),
      recipientID: this.receivingPlayer.smallID(),
      createdAt: this.creationTick,
    };
  }
}
