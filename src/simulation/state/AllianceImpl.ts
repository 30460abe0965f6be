/*
 * Holds an alliance between two players, with its expiry tick and each side's consent to an
 * extension. Consent alone changes no date: a caller collects it with `addExtensionRequest`,
 * checks `bothAgreedToExtend` and then calls `extend`. Ending the alliance is left to the game.
 */
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import type { Alliance } from "../model/Alliance";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

export class AllianceImpl implements Alliance {
  private expiry: number;
  private requestorAgreed = false;
  private recipientAgreed = false;

  constructor(
    private readonly game: Game,
    private readonly requestingPlayer: Player,
    private readonly receivingPlayer: Player,
    private readonly creationTick: number,
    private readonly allianceID: number,
  ) {
    this.expiry = creationTick + game.config().allianceDuration();
  }

  id(): number {
    return this.allianceID;
  }

  requestor(): Player {
    return this.requestingPlayer;
  }

  recipient(): Player {
    return this.receivingPlayer;
  }

  other(player: Player): Player {
    // Expects one of the two members; for any other player it returns the requestor.
    return player === this.requestingPlayer ? this.receivingPlayer : this.requestingPlayer;
  }

  createdAt(): number {
    return this.creationTick;
  }

  expiresAt(): number {
    return this.expiry;
  }

  expire(): void {
    this.game.expireAlliance(this);
  }

  extend(): void {
    // Consent is valid for one extension, so both must agree again for the next.
    this.requestorAgreed = false;
    this.recipientAgreed = false;
    // The full duration runs from the current tick. Time that was left is not added.
    this.expiry = this.game.ticks() + this.game.config().allianceDuration();
  }

  addExtensionRequest(player: Player): void {
    // Repeated requests leave the flag set, and a player outside the alliance sets none. The
    // update goes out in each case.
    if (player === this.requestingPlayer) this.requestorAgreed = true;
    else if (player === this.receivingPlayer) this.recipientAgreed = true;
    this.game.addUpdate({
      type: GameUpdateType.AllianceExtension,
      playerID: player.smallID(),
      allianceID: this.allianceID,
    });
  }

  agreedToExtend(player: Player): boolean {
    if (player === this.requestingPlayer) return this.requestorAgreed;
    return player === this.receivingPlayer && this.recipientAgreed;
  }

  bothAgreedToExtend(): boolean {
    return this.requestorAgreed && this.recipientAgreed;
  }

  onlyOneAgreedToExtend(): boolean {
    return this.requestorAgreed !== this.recipientAgreed;
  }
}
