/*
 * Opens an alliance request, or seals the alliance at once if the recipient has already asked for
 * one. In the first case, the execution stays active and watches the request on each tick until it
 * is answered or expires. In the second, it accepts the waiting request, improves relations, ends
 * embargoes and removes bombs that the new allies have in flight against each other.
 */
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import { verboseLog } from "../../basics/diagnostics";
import type { AllianceRequest } from "../../model/Alliance";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** Sends an alliance request, and ends it if the recipient doesn't answer in time. */
export class AllianceRequestExecution implements Execution {
  private game!: Game;
  /**
   * Set only while an answer is awaited. Null makes the execution inactive, which also covers a
   * failed check and an immediate agreement.
   */
  private request: AllianceRequest | null = null;

  constructor(
    private readonly requestor: Player,
    private readonly recipientID: string,
  ) {}

  init(game: Game): void {
    this.game = game;
    const { requestor, recipientID } = this;
    if (!game.hasPlayer(recipientID)) {
      console.warn(`AllianceRequestExecution recipient ${recipientID} not found`);
      return;
    }
    const recipient = game.player(recipientID);
    if (!requestor.canSendAllianceRequest(recipient)) {
      verboseLog("cannot send alliance request");
      return;
    }
    const counterpart = requestor
      .incomingAllianceRequests()
      .find((request) => request.requestor() === recipient);
    if (counterpart) this.agree(counterpart);
    else this.request = requestor.createAllianceRequest(recipient);
  }

  tick(ticks: number): void {
    if (this.request === null) return;
    // Someone has already answered, so the request is let go without rejecting it.
    if (this.request.status() !== "pending") {
      this.request = null;
    } else if (ticks - this.request.createdAt() > this.game.config().allianceRequestDuration()) {
      // The limit itself is still in time: with a duration of 200, a request from tick 100 is
      // rejected at tick 301.
      this.request.reject();
      this.request = null;
    }
  }

  isActive(): boolean {
    return this.request !== null;
  }

  /** Accepts the recipient's own request, since both players want the alliance. */
  private agree(request: AllianceRequest): void {
    const { requestor } = this;
    const recipient = request.requestor();
    request.accept();
    // Relations and embargoes have a direction, so both are handled once for each side.
    requestor.updateRelation(recipient, 100);
    recipient.updateRelation(requestor, 100);
    if (requestor.hasEmbargoAgainst(recipient)) requestor.endTemporaryEmbargo(recipient);
    if (recipient.hasEmbargoAgainst(requestor)) recipient.endTemporaryEmbargo(requestor);
    this.cancelNukesBetweenAlliedPlayers(recipient);
  }

  private cancelNukesBetweenAlliedPlayers(recipient: Player): void {
    const { requestor } = this;
    // Both sides are cleared before either report is sent.
    const fromRequestor = this.cancelNukes(requestor, recipient);
    const fromRecipient = this.cancelNukes(recipient, requestor);
    this.reportCancelled(requestor, recipient, fromRequestor);
    this.reportCancelled(recipient, requestor, fromRecipient);
  }

  private cancelNukes(launcher: Player, ally: Player): number {
    let count = 0;
    for (const nuke of launcher.units(UnitType.AtomBomb, UnitType.HydrogenBomb)) {
      const target = nuke.targetTile();
      // Bombs that have landed, are gone or have no target tile aren't counted.
      if (!nuke.isActive() || nuke.reachedTarget() || target === undefined) continue;
      // The present owner of the target tile decides, not the owner at launch.
      if (this.game.owner(target) !== ally) continue;
      nuke.delete(false);
      count++;
    }
    return count;
  }

  private reportCancelled(launcher: Player, ally: Player, count: number): void {
    if (count === 0) return;
    const report = (key: string, to: Player, other: Player) =>
      this.game.displayMessage(key, MessageType.ALLIANCE_ACCEPTED, to.id(), undefined, {
        name: other.displayName(),
        count,
      });
    // Both players get the same count, the launcher as outgoing and the ally as incoming.
    report("events_display.alliance_nukes_destroyed_outgoing", launcher, ally);
    report("events_display.alliance_nukes_destroyed_incoming", ally, launcher);
  }
}
