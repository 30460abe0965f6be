/**
 * What a player wants done. A screen emits one of these on the match's event bus,
 * and the connection turns it into a message; nobody else talks to the server.
 */

import type { GameConfig } from "../../../protocol/match/gameConfig";
import type { AllPlayersStats } from "../../../protocol/match/playerStats";
import type { TileRef } from "../../../protocol/match/terrain";
import type { Winner } from "../../../protocol/match/winner";
import type { AllPlayers, UnitType } from "../../../protocol/vocabulary";
import type { PlayerView } from "../view/PlayerView";

type Switch = "start" | "stop";

export class SendAllianceRequestIntentEvent {
  constructor(
    readonly requestor: PlayerView,
    readonly recipient: PlayerView,
  ) {}
}

export class SendAllianceRejectIntentEvent {
  constructor(readonly requestor: PlayerView) {}
}

export class SendAllianceExtensionIntentEvent {
  constructor(readonly recipient: PlayerView) {}
}

export class SendBreakAllianceIntentEvent {
  constructor(
    readonly requestor: PlayerView,
    readonly recipient: PlayerView,
  ) {}
}

export class SendSpawnIntentEvent {
  constructor(readonly tile: TileRef) {}
}

/** Where the computer's player of a tutorial begins. */
export class PlaceOpponentEvent {
  constructor(readonly tile: TileRef) {}
}

export class SendAttackIntentEvent {
  constructor(
    /** A player's id. Null attacks the land that nobody owns. */
    readonly targetID: string | null,
    /** Null leaves the number to the simulation. */
    readonly troops: number | null,
  ) {}
}

export class SendUpgradeStructureIntentEvent {
  constructor(
    readonly unitId: number,
    readonly unitType: UnitType,
  ) {}
}

export class SendBoatAttackIntentEvent {
  constructor(
    readonly dst: TileRef,
    readonly troops: number,
  ) {}
}

export class SendTargetPlayerIntentEvent {
  constructor(readonly targetID: string) {}
}

export class SendEmojiIntentEvent {
  constructor(
    readonly recipient: PlayerView | typeof AllPlayers,
    /** A position in the emoji table. */
    readonly emoji: number,
  ) {}
}

export class SendDonateGoldIntentEvent {
  constructor(
    readonly recipient: PlayerView,
    /** Null leaves the amount to the simulation. */
    readonly gold: bigint | null,
  ) {}
}

export class SendDonateTroopIntentEvent {
  constructor(
    readonly recipient: PlayerView,
    readonly troops: number | null,
  ) {}
}

export class SendQuickChatIntentEvent {
  constructor(
    readonly recipient: PlayerView,
    readonly quickChatKey: string,
    /** The id of the player whom the phrase names. */
    readonly target?: string,
  ) {}
}

export class SendEmbargoIntentEvent {
  constructor(
    readonly target: PlayerView,
    readonly action: Switch,
  ) {}
}

export class SendEmbargoAllIntentEvent {
  constructor(readonly action: Switch) {}
}

export class BuildUnitIntentEvent {
  constructor(
    readonly unit: UnitType,
    readonly tile: TileRef,
    readonly rocketDirectionUp?: boolean,
  ) {}
}

export class PauseGameIntentEvent {
  constructor(readonly paused: boolean) {}
}

export class SendWinnerEvent {
  constructor(
    readonly winner: Winner,
    readonly allPlayersStats: AllPlayersStats,
    readonly gameEndTick?: number,
    readonly reportId?: string,
    readonly outcomeDigest?: string,
  ) {}
}

export class SendHashEvent {
  constructor(
    readonly tick: number,
    readonly hash: number,
  ) {}
}

export class CancelAttackIntentEvent {
  constructor(readonly attackID: string) {}
}

export class CancelBoatIntentEvent {
  constructor(readonly unitID: number) {}
}

export class MoveWarshipIntentEvent {
  constructor(
    readonly unitId: number,
    readonly tile: TileRef,
  ) {}
}

export class SendDeleteUnitIntentEvent {
  constructor(readonly unitId: number) {}
}

export class SendKickPlayerIntentEvent {
  constructor(
    /** A client id. */
    readonly target: string,
  ) {}
}

export class SendUpdateGameConfigIntentEvent {
  constructor(readonly config: Partial<GameConfig>) {}
}

export class SendAssumeNationEvent {
  constructor(readonly nationId: string) {}
}
