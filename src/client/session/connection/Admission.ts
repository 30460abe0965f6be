/*
 * Gets a token, then sends the join or rejoin message for one lobby. A join stores the identity of
 * its token, and each rejoin requests a token for that same identity. Turns to rejoin from collect
 * in one field, which a single loop empties, and `resync` puts a minimum time between its requests
 * before it reaches that loop. Every wait for a token can outlast the connection it was meant for,
 * so the connection's generation is compared before anything is sent.
 */
import type {
  ClientJoinMessage,
  ClientRejoinMessage,
} from "../../../protocol/connection/clientMessages";
import { CLIENT_CAPABILITIES } from "../../../protocol/connection/connection";
import {
  getGameSessionIdentity,
  type PlaySessionIdentity,
  pinGameSession,
} from "../../api/routing/gameSessionPins";
import {
  getGameJoinToken,
  getPlaySessionIdentity,
  getRejoinToken,
  type RejoinToken,
} from "../../api/session/gameTokens";
import { emitAuthFailure } from "../../api/telemetry/authFailures";
import { clientInfoFields } from "../../api/telemetry/clientInfo";
import { joinAttemptTracker } from "../joining/joinAttemptTracker";
import { reportJoinFunnel } from "../joining/joinFunnel";
import { leaveLobby } from "../joining/leaveLobby";
import { showForcedSignInPrompt } from "../joining/signInPrompts";
import type { LobbyConfig } from "../LobbyConfig";
import { notifyResyncing } from "../overlay/connectionOverlay";
import { latestReconnectCheckpoint } from "../stores/reconnectCheckpoints";
import type { CloseReactions } from "./CloseReactions";
import type { GameConnection } from "./GameConnection";

const SAME_SOCKET_RESYNC_SPACING_MS = 4000;

type FailedToken = Extract<RejoinToken, { ok: false }>;

/** Joins the match, and rejoins it with the same identity. */
export class Admission {
  /** Kept here, because a decided match has no pin any more, but the player can still rejoin. */
  private playSessionIdentity: PlaySessionIdentity | null = null;
  /** The highest turn of all rejoins that have not been sent yet. */
  private pendingRejoinTurn: number | null = null;
  /**
   * Set while the loop in `sendPendingRejoins` runs, so that there is never a second loop.
   */
  private rejoinInFlight: Promise<void> | null = null;
  /**
   * With 0, the first resync never has to wait.
   */
  private lastSameSocketResyncAt = 0;
  private sameSocketResyncTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly lobby: LobbyConfig,
    private readonly connection: GameConnection,
    private readonly closes: CloseReactions,
    private readonly sendMessage: (message: ClientJoinMessage | ClientRejoinMessage) => void,
  ) {}

  async joinGame(): Promise<void> {
    const { gameID, playerName, cosmetics, turnstileToken } = this.lobby;
    const { generation } = this.connection;
    try {
      const token = await getGameJoinToken();
      // The generation can change while the token is loading. This attempt then ends silently, or
      // its join would go out over a connection it wasn't started for.
      if (generation !== this.connection.generation) return;
      // Taken from the very token that is sent, so that a later rejoin can ask for the same
      // identity.
      this.playSessionIdentity = getPlaySessionIdentity(token);
      pinGameSession(gameID, this.playSessionIdentity);
      this.reportToken(this.playSessionIdentity.authLevel);
      const joinAttemptId = joinAttemptTracker.currentAttempt()?.joinAttemptId;
      this.sendMessage({
        type: "join",
        gameID,
        username: playerName,
        cosmetics,
        turnstileToken,
        token,
        capabilities: CLIENT_CAPABILITIES,
        joinAttemptId,
        ...clientInfoFields(),
      });
      reportJoinFunnel("join_sent", { joinAttemptId });
      console.log(`sent join for lobby ${gameID}`);
      this.connection.watchJoinSilence();
    } catch (error) {
      // An error of an outdated attempt must not show a prompt or leave the lobby.
      if (generation === this.connection.generation) this.refuseJoin(error);
    }
  }

  private refuseJoin(error: unknown): void {
    const { inActiveGame } = this.connection;
    const { gameID } = this.lobby;
    emitAuthFailure("join_failure", { gameID, error: String(error) });
    showForcedSignInPrompt({ inGame: inActiveGame });
    if (!inActiveGame) leaveLobby(gameID);
  }

  /** Sends one rejoin at a time. Further calls are combined into one for the highest turn. */
  rejoinGame(lastTurn: number): Promise<void> {
    // The turn has to be stored before the check for a running loop, which then picks it up. If
    // turns 130 and 125 arrive while 120 is being sent, one more rejoin follows, for 130.
    this.deferRejoin(lastTurn);
    this.rejoinInFlight ??= this.sendPendingRejoins().finally(() => {
      this.rejoinInFlight = null;
    });
    return this.rejoinInFlight;
  }

  private deferRejoin(lastTurn: number): void {
    this.pendingRejoinTurn = Math.max(this.pendingRejoinTurn ?? 0, lastTurn);
  }

  private async sendPendingRejoins(): Promise<void> {
    while (this.pendingRejoinTurn !== null) {
      const lastTurn = this.pendingRejoinTurn;
      // Cleared before the wait, not after it. Otherwise a turn that arrives in the meantime would
      // be erased.
      this.pendingRejoinTurn = null;
      await this.sendRejoin(lastTurn);
    }
  }

  private async sendRejoin(lastTurn: number): Promise<void> {
    const { gameID } = this.lobby;
    const { generation } = this.connection;
    // The pin is only read if this object hasn't joined itself or found the identity before.
    this.playSessionIdentity ??= getGameSessionIdentity(gameID);
    const identity = this.playSessionIdentity;
    if (!identity) {
      await this.joinWithoutIdentity();
      return;
    }
    const token = await getRejoinToken(identity);
    // The turn is dropped here and not stored again.
    if (generation !== this.connection.generation) return;
    if (!token.ok) {
      this.reactToFailedToken(token.reason, identity);
      return;
    }
    this.reportToken(token.authLevel);
    this.sendMessage(rejoinMessage(gameID, lastTurn, token.token));
  }

  /** In a running match, only the lost identity could rejoin, so the player has to sign in. */
  private async joinWithoutIdentity(): Promise<void> {
    if (!this.connection.inActiveGame) {
      await this.joinGame();
      return;
    }
    emitAuthFailure("rejoin_identity_missing", { gameID: this.lobby.gameID });
    this.closes.demandSignIn();
  }

  private reactToFailedToken(reason: FailedToken["reason"], identity: PlaySessionIdentity): void {
    const { gameID } = this.lobby;
    emitAuthFailure("rejoin_token_failure", {
      reason,
      expectedAuthLevel: identity.authLevel,
      gameID,
    });
    if (reason === "identity_changed") this.connection.report("identity_mismatch_prevented");

    // In a running match, a refused identity goes to `retryInGame`, and other failures only get a
    // new socket. Before the match, the two refusals differ: an expired session needs a sign-in,
    // but a changed identity can simply join anew.
    const isRefused = reason === "session_expired" || reason === "identity_changed";
    if (this.connection.inActiveGame) {
      if (isRefused) this.closes.retryInGame();
      else this.connection.replaceSocket();
    } else if (reason === "session_expired") {
      showForcedSignInPrompt({});
    } else if (reason === "identity_changed") {
      // Another tab has signed in or out. The server decides whether the new identity may join.
      void this.joinGame();
    } else {
      // Nothing else would repeat the request, and the player would wait forever.
      this.connection.replaceSocket();
    }
  }

  /** Rejoins over the open socket, with a minimum time between two requests. */
  resync(lastTurn: number): void {
    const now = Date.now();
    // If the last resync was at 10,000 and now is 11,500, 2,500 ms remain. Zero or less means that
    // the request may go out at once.
    const waitMs = this.lastSameSocketResyncAt + SAME_SOCKET_RESYNC_SPACING_MS - now;
    // Checked before the waiting time, because a request over a silent socket would be pointless,
    // however long ago the last one was.
    if (this.connection.socket.isSilent()) {
      this.connection.replaceSocket();
    } else if (waitMs > 0) {
      this.deferRejoin(lastTurn);
      // The first timer stays. Further calls during the wait don't postpone it, but can only raise
      // the turn.
      this.sameSocketResyncTimer ??= setTimeout(() => this.resyncLater(), waitMs);
    } else {
      this.resyncNow(lastTurn);
    }
  }

  private resyncLater(): void {
    this.sameSocketResyncTimer = undefined;
    const { fatalClose, socket } = this.connection;
    // All of this can have changed during the wait. A missing turn means that another rejoin has
    // already taken it along.
    if (fatalClose || !socket.isOpen() || this.pendingRejoinTurn === null) return;
    this.resyncNow(this.pendingRejoinTurn);
  }

  private resyncNow(lastTurn: number): void {
    // Counted from the request, not from the moment when the token has arrived and the message is
    // sent.
    this.lastSameSocketResyncAt = Date.now();
    notifyResyncing();
    void this.rejoinGame(lastTurn);
  }

  stopResync(): void {
    // Only the timer is cancelled. A deferred turn remains and is included in the next rejoin.
    clearTimeout(this.sameSocketResyncTimer);
    this.sameSocketResyncTimer = undefined;
  }

  private reportToken(authLevel: PlaySessionIdentity["authLevel"]): void {
    this.connection.report("rejoin_token_acquired", { authLevel });
  }
}

export function rejoinMessage(
  gameID: string,
  lastTurn: number,
  token: string,
): ClientRejoinMessage {
  // A checkpoint with `nextTurn` 300 is sent along for a `lastTurn` of 300 or 450, but not for 0.
  const checkpoint = latestReconnectCheckpoint(gameID);
  // Only a state that this page has reached may be sent. A reloaded page begins at turn 0.
  const hasReached = checkpoint !== undefined && checkpoint.nextTurn <= lastTurn;
  return {
    type: "rejoin",
    gameID,
    lastTurn,
    token,
    capabilities: CLIENT_CAPABILITIES,
    checkpoint: hasReached ? checkpoint : undefined,
    ...clientInfoFields(),
  };
}
