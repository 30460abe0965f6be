/*
 * Keeps at most one voice room joined for a team match and passes the talk key and mute events on
 * to it. Player events, the automatic start in the phone app and the refresh timer lead to
 * `connectRoom`, which gets a token, leaves the old room, joins the new one and schedules the next
 * renewal. `attachToGame` must come first, since voice chat isn't available without a match.
 * Methods that wait remember the match they began with and give up when the field holds another
 * one. The page learns of changes by a "voice-ui-state" event with a snapshot of the state.
 */
import type { PublicGameType } from "../../../protocol/lobby/tiers";
import { GameMode } from "../../../protocol/vocabulary";
import { getVerifiedAuth } from "../../api/session/session";
import type { EventBus } from "../../foundation/EventBus";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { hasParityCapability, isAppMode } from "../../foundation/page/runtimeConfig";
import type { TextKey } from "../../foundation/text/textKeys";
import { wait } from "../../foundation/wait";
import { VoiceTransmitStartEvent, VoiceTransmitStopEvent } from "../../session/events/inputEvents";
import { VoiceEnableRequestEvent, VoiceMuteTeammateEvent } from "../../session/events/screenEvents";
import type { MatchVoice } from "../../session/match/MatchPage";
import { checkMicrophonePermission, requestMicrophonePermission } from "./microphonePermission";
import { VoiceRoom } from "./VoiceRoom";
import type { ConnectPhase, VoiceUiState } from "./VoiceUiState";
import { hasStoredConsent } from "./voiceConsent";
import { connectFailedKey, micDeniedKey, voiceErrorKey } from "./voiceErrors";
import {
  fetchVoiceConfig,
  fetchVoiceTokenWithRetry,
  isTemporaryVoiceFailure,
  type VoiceFailure,
  type VoiceTokenGrant,
} from "./voiceRequests";

/**
 * Used until the service has answered, and the upper limit after that: `refreshVoiceConfig`
 * filters this list, so a tier that is missing here stays off even if the service names it.
 */
const defaultVoiceTiers: readonly PublicGameType[] = [
  "public_100",
  "public_500",
  "public_1000",
  "public_3000",
];
/**
 * Each number is the wait before one attempt, not the time since the start. The four attempts
 * begin at least 0, 2, 7 and 17 seconds after the loop does.
 */
const voiceAutoEnableDelaysMs = [0, 2000, 5000, 10_000];
/** How long before the end of a token the page asks for a new one. */
const refreshLeadMs = 60_000;
/**
 * The shortest delay of a refresh. It keeps a pause between requests when the token has almost
 * ended or the last attempt failed.
 */
const minRefreshMs = 5000;
/** If the room's token is valid for longer than this, the page doesn't join the room again. */
const minTokenLifeMs = 120_000;

interface Match {
  readonly gameId: string;
  readonly gameMode: GameMode;
  readonly publicGameType?: PublicGameType;
}

/** Voice chat with the team. The microphone is on only while the player holds the talk key. */
export class VoiceService implements MatchVoice {
  /** Null outside a match. Methods that wait compare it, to stop if the match has ended. */
  private match: Match | null = null;
  /** Undefined until the service has answered. */
  private serverVoiceTiers: readonly PublicGameType[] | undefined;
  /**
   * Can be true without a connection: it is set once a token is granted, before the room is
   * joined. After a failure it is set to whether a room is still connected.
   */
  private enabled = false;
  private room: VoiceRoom | null = null;
  /** When the token of the current room ends, in seconds since the epoch. */
  private voiceTokenExpiresAt = 0;
  private refreshTimer: ReturnType<typeof setTimeout> | undefined;
  private connectInFlight: Promise<void> | null = null;
  private isTalkHeld = false;
  /**
   * Belongs to the service and not to a room, so the player's choices outlast a rejoin with a new
   * token. `teardown` doesn't clear it either.
   */
  private readonly mutedPeers = new Set<string>();
  private errorKey: TextKey | null = null;
  private connectPhase: ConnectPhase = "idle";
  /**
   * Null after a granted token, even if joining the room then failed. Without a connection, null
   * therefore counts as a reason to try again.
   */
  private lastTokenReason: VoiceFailure | null = null;

  constructor(
    private readonly eventBus: EventBus,
    private readonly signal: AbortSignal,
  ) {}

  attachToGame(match: Match): void {
    // A second call during a match must not add the listeners again, or one mute event would
    // toggle twice and undo itself.
    if (!this.match) this.listen();
    this.match = match;
    void this.refreshVoiceConfig();
    this.notifyUi();
  }

  teardown(): void {
    this.match = null;
    this.enabled = false;
    this.isTalkHeld = false;
    this.errorKey = null;
    this.connectPhase = "idle";
    // This runs up to its first wait at once and has cleared `room` by then, so the state sent
    // below already shows no connection.
    void this.disconnectRoom();
    this.notifyUi();
  }

  getUiState(): VoiceUiState {
    const { enabled, errorKey, connectPhase } = this;
    return {
      available: this.isAvailable(),
      enabled,
      connected: this.isConnected(),
      transmitting: this.room?.transmitting ?? false,
      activeSpeakers: [...(this.room?.activeSpeakers ?? [])],
      errorKey,
      connectPhase,
    };
  }

  private listen(): void {
    const { eventBus, signal } = this;
    const enable = () => {
      this.connectPhase = "user";
      void this.enableVoice();
    };
    const startTalking = () => {
      this.connectPhase = "user";
      void this.setTransmitting(true);
    };
    eventBus.on(VoiceEnableRequestEvent, enable, signal);
    eventBus.on(VoiceTransmitStartEvent, startTalking, signal);
    eventBus.on(VoiceTransmitStopEvent, () => void this.setTransmitting(false), signal);
    eventBus.on(VoiceMuteTeammateEvent, ({ identity }) => this.toggleMutePeer(identity), signal);
  }

  private notifyUi(): void {
    dispatchDocumentEvent("voice-ui-state", this.getUiState());
  }

  // Whether voice chat is available.

  private isAvailable(): boolean {
    const { match, serverVoiceTiers = defaultVoiceTiers } = this;
    return (
      hasParityCapability("voicePtt") &&
      match?.gameMode === GameMode.Team &&
      match.publicGameType !== undefined &&
      serverVoiceTiers.includes(match.publicGameType)
    );
  }

  private async refreshVoiceConfig(): Promise<void> {
    const config = await fetchVoiceConfig();
    if (config.ok) {
      const { enabled, tiers } = config;
      // The service can only narrow the defaults: with `enabled` true and the tiers "public_500"
      // and "other", just "public_500" remains. After a network or login failure, the earlier
      // value stays.
      this.serverVoiceTiers = defaultVoiceTiers.filter((tier) => enabled && tiers.includes(tier));
    } else if (config.reason === "not_enabled") {
      this.serverVoiceTiers = [];
    }
    this.notifyUi();
  }

  // Joining the room.

  private isConnected(): boolean {
    return this.room?.isConnected() ?? false;
  }

  private async enableVoice(): Promise<void> {
    const { match } = this;
    if (!match || !this.isAvailable() || this.isConnected()) return;
    if (this.connectInFlight) return this.connectInFlight;
    let refusal: TextKey | null = null;
    if (!(await getVerifiedAuth())) refusal = voiceErrorKey("verified_required");
    else if (!(await requestMicrophonePermission())) refusal = micDeniedKey;
    // The match may have ended during the waits. The objects are compared by identity, so
    // attaching a new one stops this attempt too.
    if (this.match !== match) return;
    this.errorKey = refusal;
    if (refusal === null) await this.connectRoom({ showsErrors: true });
    this.notifyUi();
  }

  /** Makes one attempt at a time. A second call waits for the first, which ignores its options. */
  private async connectRoom(options: { showsErrors: boolean }): Promise<void> {
    // The callback of `finally` runs later than this assignment, even if the attempt returns at
    // once, so a finished attempt can't stay in the field.
    this.connectInFlight ??= this.doConnectRoom(options).finally(() => {
      this.connectInFlight = null;
    });
    await this.connectInFlight;
  }

  private async doConnectRoom({ showsErrors }: { showsErrors: boolean }): Promise<void> {
    const { match } = this;
    if (!match) return;
    const fail = (errorKey: TextKey) => {
      // If the service refuses a new token, the old room may still be open.
      this.enabled = this.isConnected();
      if (showsErrors) this.errorKey = errorKey;
      this.notifyUi();
    };
    const result = await fetchVoiceTokenWithRetry(match.gameId);
    if (this.match !== match) return;
    if (!result.ok) {
      const { reason } = result;
      this.lastTokenReason = reason;
      console.warn("voice token denied", reason, match.publicGameType ?? "unknown-tier");
      fail(voiceErrorKey(reason));
      return;
    }
    this.lastTokenReason = null;
    this.enabled = true;
    this.errorKey = null;
    if (this.hasLastingToken()) {
      this.scheduleRefresh(result.data.expiresAt);
      return;
    }
    this.notifyUi();
    await this.disconnectRoom();
    try {
      await this.joinRoom(result.data, match);
    } catch (error) {
      if (this.match !== match) return;
      console.warn("voice room connect failed", error);
      fail(connectFailedKey);
    }
  }

  private async joinRoom(grant: VoiceTokenGrant, match: Match): Promise<void> {
    const room = await VoiceRoom.join(grant, this.mutedPeers, () => this.notifyUi());
    // `teardown` couldn't leave this room, because it wasn't in `room` yet. Without this step, the
    // player would stay connected after the match.
    if (this.match !== match) {
      await room.leave();
      return;
    }
    this.room = room;
    this.voiceTokenExpiresAt = grant.expiresAt;
    this.scheduleRefresh(grant.expiresAt);
    this.notifyUi();
  }

  /**
   * For a token that ends at second 1000, this holds until 880,000 ms. The refresh comes at
   * 940,000 ms, when it is false, so the room is joined again. That needs `refreshLeadMs` to stay
   * below `minTokenLifeMs`.
   */
  private hasLastingToken(): boolean {
    return this.isConnected() && Date.now() < this.voiceTokenExpiresAt * 1000 - minTokenLifeMs;
  }

  private async disconnectRoom(): Promise<void> {
    this.cancelRefresh();
    const { room } = this;
    // Cleared before the wait, so that `isConnected` is false at once and a room that is set in
    // the meantime isn't overwritten.
    this.room = null;
    this.voiceTokenExpiresAt = 0;
    await room?.leave();
  }

  // Renewing the token, because a match may last longer.

  private scheduleRefresh(expiresAt: number): void {
    this.cancelRefresh();
    // A token with 600 seconds left is renewed after 540. With 30 seconds left the difference is
    // negative, and the lower limit of 5 seconds applies.
    const delay = Math.max(minRefreshMs, expiresAt * 1000 - Date.now() - refreshLeadMs);
    this.refreshTimer = setTimeout(() => void this.refreshVoiceSession(), delay);
  }

  private cancelRefresh(): void {
    clearTimeout(this.refreshTimer);
    this.refreshTimer = undefined;
  }

  private async refreshVoiceSession(): Promise<void> {
    const { match } = this;
    // Clears the handle of the timer that has just fired. After the attempt, a handle that is set
    // means that the next renewal is already scheduled.
    this.cancelRefresh();
    await this.connectRoom({ showsErrors: false });
    if (this.match !== match || this.refreshTimer !== undefined) return;
    const { lastTokenReason: reason } = this;
    // Zero lies in the past, so the next attempt comes after `minRefreshMs`. A lasting refusal
    // such as "game_ended" ends the renewals.
    if (reason === null || isTemporaryVoiceFailure(reason)) this.scheduleRefresh(0);
  }

  // Switching the microphone.

  private async setTransmitting(on: boolean): Promise<void> {
    // Stored before the wait below: if the player releases the key while the room is being joined,
    // the second call writes false here, and the first then reads it and keeps the microphone off.
    this.isTalkHeld = on;
    if (on && !this.isConnected()) await this.enableVoice();
    // Meanwhile, the player may have released the key.
    const talks = this.isTalkHeld && this.isAvailable();
    try {
      await this.room?.setTransmitting(talks);
    } catch (error) {
      console.warn("voice PTT failed", error);
      this.enabled = this.isConnected();
      this.errorKey = connectFailedKey;
      this.notifyUi();
    }
  }

  private toggleMutePeer(identity: string): void {
    // `delete` returns false if the peer wasn't muted, and only then is it added. The set must
    // change before the room is told to apply it.
    if (!this.mutedPeers.delete(identity)) this.mutedPeers.add(identity);
    this.room?.applyMuting(identity);
    this.notifyUi();
  }

  // In the phone app, the page joins the room by itself.

  tryAutoEnableVoice(): void {
    const { match } = this;
    if (!match || !isAppMode() || !this.isAvailable()) return;
    if (!this.enabled && hasStoredConsent()) void this.autoEnable(match);
  }

  private async autoEnable(match: Match): Promise<void> {
    this.connectPhase = "auto";
    if (!(await checkMicrophonePermission())) {
      if (this.match !== match) return;
      this.errorKey = micDeniedKey;
      this.notifyUi();
      return;
    }
    for (const delay of voiceAutoEnableDelaysMs) {
      if (delay > 0) await wait(delay);
      if (this.match !== match) return;
      if (this.enabled) break;
      if (!(await getVerifiedAuth())) continue;
      await this.connectRoom({ showsErrors: false });
      const { lastTokenReason: reason } = this;
      // Goes on after a temporary refusal or a failed join, but stops at a refusal that waiting
      // won't change.
      if (this.isConnected() || (reason !== null && !isTemporaryVoiceFailure(reason))) break;
    }
    if (this.match !== match) return;
    // The player didn't ask for these attempts, so their failure leaves no error on the page.
    if (!this.enabled) this.errorKey = null;
    this.connectPhase = "idle";
    this.notifyUi();
  }
}
