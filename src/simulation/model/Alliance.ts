/*
 * Describes pacts between two players in two stages: a request that is pending until accepted or
 * rejected, and an alliance that expires unless extended, for which each side's agreement is
 * tracked separately.
 */
import type { AllianceRequestUpdate } from "../../protocol/match/gameUpdates";
import type { Player } from "./Player";

export interface Alliance {
  id(): number;
  requestor(): Player;
  recipient(): Player;
  other(player: Player): Player;
  createdAt(): number;
  expiresAt(): number;
  expire(): void;
  extend(): void;
  addExtensionRequest(player: Player): void;
  agreedToExtend(player: Player): boolean;
  bothAgreedToExtend(): boolean;
  onlyOneAgreedToExtend(): boolean;
}

export interface AllianceRequest {
  status(): "pending" | "accepted" | "rejected";
  requestor(): Player;
  recipient(): Player;
  createdAt(): number;
  accept(): void;
  reject(): void;
  toUpdate(): AllianceRequestUpdate;
}
