/*
 * Translates menu choices into intent events on the event bus. Apart from the search for a boat's
 * starting tile, which returns a promise, its methods emit an event and report nothing back.
 * Attacks by land and by boat take their size from the attack ratio in the shared UI state at the
 * moment of the call.
 */
import type { TileRef } from "../../../protocol/match/terrain";
import type { AllPlayers } from "../../../protocol/vocabulary";
import type { EventBus } from "../../foundation/EventBus";
import {
  SendAllianceExtensionIntentEvent,
  SendAllianceRequestIntentEvent,
  SendAttackIntentEvent,
  SendBoatAttackIntentEvent,
  SendBreakAllianceIntentEvent,
  SendDeleteUnitIntentEvent,
  SendDonateGoldIntentEvent,
  SendDonateTroopIntentEvent,
  SendEmbargoIntentEvent,
  SendEmojiIntentEvent,
  SendSpawnIntentEvent,
  SendTargetPlayerIntentEvent,
} from "../../session/events/intentEvents";
import type { UiState } from "../../session/UiState";
import type { PlayerView } from "../../session/view/PlayerView";

/** Sends the player's orders. The menu and the simulation check whether they are allowed. */
export class PlayerActionHandler {
  /**
   * `uiState` is kept as a reference, so a change of the ratio applies to the next order without a
   * new handler.
   */
  constructor(
    private readonly eventBus: EventBus,
    private readonly uiState: UiState,
  ) {}

  /** A `targetId` of null attacks land without an owner. */
  handleAttack(player: PlayerView, targetId: string | null): void {
    this.eventBus.emit(new SendAttackIntentEvent(targetId, this.troopsToSend(player)));
  }

  handleBoatAttack(player: PlayerView, destination: TileRef): void {
    this.eventBus.emit(new SendBoatAttackIntentEvent(destination, this.troopsToSend(player)));
  }

  /**
   * With a ratio of 0.25, a player with 1000 troops sends 250. The product isn't rounded here.
   */
  private troopsToSend(player: PlayerView): number {
    return this.uiState.attackRatio * player.troops();
  }

  /**
   * Only asks and sends no order. The result can be `false` instead of a tile, so callers must
   * test for it before using it.
   */
  findBestTransportShipSpawn(player: PlayerView, target: TileRef): Promise<TileRef | false> {
    return player.bestTransportShipSpawn(target);
  }

  handleSpawn(tile: TileRef): void {
    this.eventBus.emit(new SendSpawnIntentEvent(tile));
  }

  handleAllianceRequest(requestor: PlayerView, recipient: PlayerView): void {
    this.eventBus.emit(new SendAllianceRequestIntentEvent(requestor, recipient));
  }

  handleExtendAlliance(recipient: PlayerView): void {
    this.eventBus.emit(new SendAllianceExtensionIntentEvent(recipient));
  }

  handleBreakAlliance(requestor: PlayerView, recipient: PlayerView): void {
    this.eventBus.emit(new SendBreakAllianceIntentEvent(requestor, recipient));
  }

  /**
   * Unlike in `handleAttack`, null has no meaning as a target here, and nothing is sent.
   */
  handleTargetPlayer(targetId: string | null): void {
    if (targetId) this.eventBus.emit(new SendTargetPlayerIntentEvent(targetId));
  }

  /**
   * The second argument is always null, so this path can't name an amount.
   */
  handleDonateGold(recipient: PlayerView): void {
    this.eventBus.emit(new SendDonateGoldIntentEvent(recipient, null));
  }

  /** If `troops` is null, the simulation chooses the number. */
  handleDonateTroops(recipient: PlayerView, troops: number | null = null): void {
    // Null has to pass this test because it is a valid request. A computed 0, such as a small
    // ratio of very few troops rounded down, sends nothing.
    if (troops !== null && troops <= 0) return;
    this.eventBus.emit(new SendDonateTroopIntentEvent(recipient, troops));
  }

  handleEmbargo(target: PlayerView, action: "start" | "stop"): void {
    this.eventBus.emit(new SendEmbargoIntentEvent(target, action));
  }

  /** `emoji` is the emoji's index in the emoji table. */
  handleEmoji(recipient: PlayerView | typeof AllPlayers, emoji: number): void {
    this.eventBus.emit(new SendEmojiIntentEvent(recipient, emoji));
  }

  handleDeleteUnit(unitId: number): void {
    this.eventBus.emit(new SendDeleteUnitIntentEvent(unitId));
  }
}
