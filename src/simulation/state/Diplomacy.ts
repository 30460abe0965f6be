/*
 * Keeps the alliances and the open alliance requests of one match, and reports new requests,
 * answers, breaks and expiries as game updates. A request waits in the pending list until it is
 * answered; accepting it also creates the alliance, which stays until it is broken, expires or
 * loses a player. Both lists are replaced and never changed in place, so a caller can loop over a
 * list it got earlier while alliances end. Players, requests and alliances are compared by
 * identity, so callers must pass the stored objects.
 */
import { GameUpdateType } from "../../protocol/match/gameUpdates";
import type { Alliance, AllianceRequest } from "../model/Alliance";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { AllianceImpl } from "./AllianceImpl";
import { AllianceRequestImpl } from "./AllianceRequestImpl";

/** All alliances of a match, and the alliance requests without an answer. Both are oldest first. */
export class Diplomacy {
  private allAlliances: readonly Alliance[] = [];
  private pendingRequests: readonly AllianceRequest[] = [];
  /**
   * Counts up from 0 and is never lowered, so the id of an ended alliance is not given out again.
   */
  private nextAllianceID = 0;

  constructor(private readonly game: Game) {}

  alliances(): readonly Alliance[] {
    return this.allAlliances;
  }

  requests(): readonly AllianceRequest[] {
    return this.pendingRequests;
  }

  request(requestor: Player, recipient: Player): AllianceRequest | null {
    if (requestor.isAlliedWith(recipient)) {
      console.log("cannot request alliance, already allied");
      return null;
    }
    if (this.pendingRequest(requestor, recipient)) {
      console.log(`duplicate alliance request from ${requestor.name()}`);
      return null;
    }
    // If blue has already asked red, a request from red to blue accepts the one from blue. The
    // result is `null` because no new request was made, not because the players stay apart.
    const corresponding = this.pendingRequest(recipient, requestor);
    if (corresponding) {
      console.log("got corresponding alliance requests, accepting");
      corresponding.accept();
      return null;
    }
    const request = new AllianceRequestImpl(this.game, requestor, recipient, this.game.ticks());
    this.pendingRequests = [...this.pendingRequests, request];
    this.game.addUpdate(request.toUpdate());
    return request;
  }

  accept(request: AllianceRequest): void {
    this.removeRequests((candidate) => candidate === request);
    const requestor = request.requestor();
    const recipient = request.recipient();
    if (requestor.isAlliedWith(recipient)) {
      throw new Error(`cannot accept alliance request, already allied with ${recipient.name()}`);
    }
    this.allAlliances = [
      ...this.allAlliances,
      new AllianceImpl(this.game, requestor, recipient, this.game.ticks(), this.nextAllianceID++),
    ];
    this.reply(request, true);
  }

  reject(request: AllianceRequest): void {
    this.removeRequests((candidate) => candidate === request);
    this.reply(request, false);
  }

  break(breaker: Player, alliance: Alliance): void {
    const other = alliance.other(breaker);
    if (!breaker.isAlliedWith(other)) {
      throw new Error(`${breaker} not allied with ${other}, cannot break alliance`);
    }
    // Leaving a traitor or a disconnected player costs nothing: the alliance ends and is reported,
    // but the breaker gets no mark.
    if (!other.isTraitor() && !other.isDisconnected()) breaker.markTraitor();
    this.removeAlliances((candidate) => candidate === alliance);
    this.game.addUpdate({
      type: GameUpdateType.BrokeAlliance,
      traitorID: breaker.smallID(),
      betrayedID: other.smallID(),
      allianceID: alliance.id(),
    });
  }

  expire(alliance: Alliance): void {
    const requestor = alliance.requestor();
    const recipient = alliance.recipient();
    // The direction does not matter: an alliance requested by red is also found when blue is the
    // requestor.
    const isBetweenBoth = (candidate: Alliance) =>
      isParty(candidate, requestor) && isParty(candidate, recipient);
    const count = this.allAlliances.filter(isBetweenBoth).length;
    // Zero means that the alliance has already ended. The error comes before the list changes, so
    // a failed call leaves the alliances as they were.
    if (count !== 1) {
      throw new Error(`cannot expire alliance: must have exactly one alliance, have ${count}`);
    }
    this.removeAlliances(isBetweenBoth);
    this.game.addUpdate({
      type: GameUpdateType.AllianceExpired,
      player1ID: requestor.smallID(),
      player2ID: recipient.smallID(),
    });
  }

  /**
   * Sends no update, unlike `break` and `expire`. The same goes for `removeRequestsOf`, which
   * doesn't record the requests as past ones either.
   */
  removeAlliancesOf(player: Player): void {
    this.removeAlliances((candidate) => isParty(candidate, player));
  }

  removeRequestsOf(player: Player): void {
    this.removeRequests((candidate) => isParty(candidate, player));
  }

  private pendingRequest(requestor: Player, recipient: Player): AllianceRequest | undefined {
    return this.pendingRequests.find(
      (candidate) => candidate.requestor() === requestor && candidate.recipient() === recipient,
    );
  }

  private reply(request: AllianceRequest, accepted: boolean): void {
    // Rejected and accepted requests are both kept with the player who sent them.
    request.requestor().pastOutgoingAllianceRequests.push(request);
    this.game.addUpdate({
      type: GameUpdateType.AllianceRequestReply,
      request: request.toUpdate(),
      accepted,
    });
  }

  private removeAlliances(ended: (candidate: Alliance) => boolean): void {
    this.allAlliances = this.allAlliances.filter((candidate) => !ended(candidate));
  }

  private removeRequests(answered: (candidate: AllianceRequest) => boolean): void {
    this.pendingRequests = this.pendingRequests.filter((candidate) => !answered(candidate));
  }
}

function isParty(agreement: Alliance | AllianceRequest, player: Player): boolean {
  return agreement.requestor() === player || agreement.recipient() === player;
}
