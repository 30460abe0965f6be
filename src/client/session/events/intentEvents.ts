/**
 * The player's orders. Screens emit them on the match's event bus, and `Transport` sends them to
 * the server. Screens never send messages themselves.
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

/** Chooses the spawn of the computer player in a tutorial. */
export class PlaceOpponentEvent {
  constructor(readonly tile: TileRef) {}
}

export class SendAttackIntentEvent {
  constructor(
    /** The id of the attacked player, or null for unowned land. */
    readonly targetID: string | null,
    /** If null, the simulation decides the number. */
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
    /** An index of the emoji table. */
    readonly emoji: number,
  ) {}
}

export class SendDonateGoldIntentEvent {
  constructor(
    readonly recipient: PlayerView,
    /** If null, the simulation decides the amount. */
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
    /** The id of the player who is named in the phrase. */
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
