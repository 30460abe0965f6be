import { MessageType, UnitType } from "../../../protocol/vocabulary";
import { verboseLog } from "../../basics/diagnostics";
import type { AllianceRequest } from "../../model/Alliance";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";

/** Offers an alliance, and withdraws the offer when nobody answers. */
export class AllianceRequestExecution implements Execution {
  private game!: Game;
  private req: AllianceRequest | null = null;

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
    else this.req = requestor.createAllianceRequest(recipient);
  }

  tick(ticks: number): void {
    if (this.req === null) return;
    if (this.req.status() !== "pending") {
      this.req = null;
    } else if (ticks - this.req.createdAt() > this.game.config().allianceRequestDuration()) {
      this.req.reject();
      this.req = null;
    }
  }

  isActive(): boolean {
    return this.req !== null;
  }

  /** Both have asked. */
  private agree(request: AllianceRequest): void {
    const { requestor } = this;
    const recipient = request.requestor();
    request.accept();
    requestor.updateRelation(recipient, 100);
    recipient.updateRelation(requestor, 100);
    if (requestor.hasEmbargoAgainst(recipient)) requestor.endTemporaryEmbargo(recipient);
    if (recipient.hasEmbargoAgainst(requestor)) recipient.endTemporaryEmbargo(requestor);
    this.cancelNukesBetweenAlliedPlayers(recipient);
  }

  private cancelNukesBetweenAlliedPlayers(recipient: Player): void {
    const { requestor } = this;
    const fromRequestor = this.cancelNukes(requestor, recipient);
    const fromRecipient = this.cancelNukes(recipient, requestor);
    this.reportCancelled(requestor, recipient, fromRequestor);
    this.reportCancelled(recipient, requestor, fromRecipient);
  }

  private cancelNukes(launcher: Player, ally: Player): number {
    let count = 0;
    for (const nuke of launcher.units(UnitType.AtomBomb, UnitType.HydrogenBomb)) {
      const target = nuke.targetTile();
      if (!nuke.isActive() || nuke.reachedTarget() || target === undefined) continue;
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
    report("events_display.alliance_nukes_destroyed_outgoing", launcher, ally);
    report("events_display.alliance_nukes_destroyed_incoming", ally, launcher);
  }
}
