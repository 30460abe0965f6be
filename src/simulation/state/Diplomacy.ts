import { GameUpdateType } from "../../protocol/match/gameUpdates";
import type { Alliance, AllianceRequest } from "../model/Alliance";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { AllianceImpl } from "./AllianceImpl";
import { AllianceRequestImpl } from "./AllianceRequestImpl";

/** The alliances of a match and the offers that wait for an answer, oldest first. */
export class Diplomacy {
  private pacts: readonly Alliance[] = [];
  private offers: readonly AllianceRequest[] = [];
  private nextAllianceID = 0;

  constructor(private readonly game: Game) {}

  alliances(): readonly Alliance[] {
    return this.pacts;
  }

  requests(): readonly AllianceRequest[] {
    return this.offers;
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
    const corresponding = this.pendingRequest(recipient, requestor);
    if (corresponding) {
      console.log("got corresponding alliance requests, accepting");
      corresponding.accept();
      return null;
    }
    const request = new AllianceRequestImpl(this.game, requestor, recipient, this.game.ticks());
    this.offers = [...this.offers, request];
    this.game.addUpdate(request.toUpdate());
    return request;
  }

  accept(request: AllianceRequest): void {
    this.removeRequests((offer) => offer === request);
    const requestor = request.requestor();
    const recipient = request.recipient();
    if (requestor.isAlliedWith(recipient)) {
      throw new Error(`cannot accept alliance request, already allied with ${recipient.name()}`);
    }
    this.pacts = [
      ...this.pacts,
      new AllianceImpl(this.game, requestor, recipient, this.game.ticks(), this.nextAllianceID++),
    ];
    this.reply(request, true);
  }

  reject(request: AllianceRequest): void {
    this.removeRequests((offer) => offer === request);
    this.reply(request, false);
  }

  break(breaker: Player, alliance: Alliance): void {
    const other = alliance.other(breaker);
    if (!breaker.isAlliedWith(other)) {
      throw new Error(`${breaker} not allied with ${other}, cannot break alliance`);
    }
    if (!other.isTraitor() && !other.isDisconnected()) breaker.markTraitor();
    this.removeAlliances((pact) => pact === alliance);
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
    const joinsBoth = (pact: Alliance) => isParty(pact, requestor) && isParty(pact, recipient);
    const shared = this.pacts.filter(joinsBoth).length;
    if (shared !== 1) {
      throw new Error(`cannot expire alliance: must have exactly one alliance, have ${shared}`);
    }
    this.removeAlliances(joinsBoth);
    this.game.addUpdate({
      type: GameUpdateType.AllianceExpired,
      player1ID: requestor.smallID(),
      player2ID: recipient.smallID(),
    });
  }

  removeAlliancesOf(player: Player): void {
    this.removeAlliances((pact) => isParty(pact, player));
  }

  removeRequestsOf(player: Player): void {
    this.removeRequests((offer) => isParty(offer, player));
  }

  private pendingRequest(requestor: Player, recipient: Player): AllianceRequest | undefined {
    return this.offers.find(
      (offer) => offer.requestor() === requestor && offer.recipient() === recipient,
    );
  }

  private reply(request: AllianceRequest, accepted: boolean): void {
    request.requestor().pastOutgoingAllianceRequests.push(request);
    this.game.addUpdate({
      type: GameUpdateType.AllianceRequestReply,
      request: request.toUpdate(),
      accepted,
    });
  }

  private removeAlliances(ended: (pact: Alliance) => boolean): void {
    this.pacts = this.pacts.filter((pact) => !ended(pact));
  }

  private removeRequests(answered: (offer: AllianceRequest) => boolean): void {
    this.offers = this.offers.filter((offer) => !answered(offer));
  }
}

function isParty(of: Alliance | AllianceRequest, player: Player): boolean {
  return of.requestor() === player || of.recipient() === player;
}
