/*
 * Drives one match on the page from start to stop. `start` sets the page state and the listeners,
 * then starts the worker with `update` as its callback, and opens the link to the server last.
 * Each update goes into the game view first, and then to the sound, the metrics, the renderer and
 * the follow-ups. An error record ends the match through `crash`, while a win only marks the game
 * as over and leaves the page running until `stop` is called. Aborting `game.ending` is the shared
 * mark that the match has ended here.
 */
import {
  type GameUpdate,
  GameUpdateType,
  type TickErrorRecord,
  type WinUpdate,
} from "../../../protocol/match/gameUpdates";
import { GameMode } from "../../../protocol/vocabulary";
import {
  getGameSessionIdentity,
  pinGameSession,
  recordGameSessionTurn,
  unpinGameSession,
} from "../../api/routing/gameSessionPins";
import { syncDeploymentSlotAfterGame } from "../../api/routing/slotReconciliation";
import { setPlayerStatus } from "../../foundation/page/playerStatus";
import { acquireScreenWakeLock, releaseScreenWakeLock } from "../device/screenWakeLock";
import { SendHashEvent } from "../events/intentEvents";
import { TickMetricsEvent } from "../events/screenEvents";
import { hideGameStartingModal } from "../joining/gameStartingModal";
import { gameDiagnosticsSnapshot } from "../quality/gameDiagnosticsSnapshot";
import {
  recordGameSnapshot,
  recordSimulationMetrics,
  resetPerformanceMetrics,
} from "../quality/performanceMetrics";
import { askBeforeUnload } from "./askBeforeUnload";
import type { ClientGame } from "./ClientGame";
import { MapCommands } from "./MapCommands";
import { MatchAudio } from "./MatchAudio";
import { PlayerPresence } from "./PlayerPresence";
import { ServerLink } from "./ServerLink";
import { SpawnFollowUp } from "./SpawnFollowUp";
import { saveGame } from "./saveGame";
import { isTutorialSession } from "./tutorialMode";

/** If more turns than this are pending, the map and the sound skip some updates. */
const maxPendingTurns = 2;

/** Runs one match on the page, and passes its updates to the map, the sound and the screens. */
export class ClientGameRunner {
  /**
   * Set by `start` and read by `stop`, so that a match that was never started doesn't give back a
   * wake lock, a player status or a session pin.
   */
  private isActive = false;
  private voiceAutoEnableAttempted = false;

  private readonly isTutorial: boolean;
  private readonly server: ServerLink;
  private readonly audio: MatchAudio;
  private readonly commands: MapCommands;
  private readonly spawnFollowUp: SpawnFollowUp;
  private readonly presence: PlayerPresence;

  /**
   * The order matters: `presence` receives `server` and `audio`, and `spawnFollowUp` receives
   * `isTutorial`, so these must be set before.
   */
  constructor(private readonly game: ClientGame) {
    const { lobby, eventBus, transport, gameView, renderer, page } = game;
    this.isTutorial = isTutorialSession(lobby);
    this.server = new ServerLink(game);
    this.audio = new MatchAudio(page, gameView);
    this.commands = new MapCommands(gameView, renderer, eventBus);
    this.spawnFollowUp = new SpawnFollowUp(gameView, eventBus, page, this.isTutorial);
    this.presence = new PlayerPresence(transport, this.server, this.audio);
  }

  start(): void {
    const { lobby, startInfo, transport, worker, renderer, input, voice } = this.game;
    const { signal } = this.game.ending;
    const { gameID, publicGameType } = lobby;
    console.log("starting client game");
    this.isActive = true;
    this.audio.start();
    transport.setInActiveGame(true);
    void acquireScreenWakeLock();
    setPlayerStatus("playing");
    // A tutorial is never pinned. Another match is pinned only if an identity is known for its
    // game.
    const identity = this.isTutorial ? null : getGameSessionIdentity(gameID);
    if (identity) pinGameSession(gameID, identity);
    if (!transport.isLocal) this.presence.listen(signal);
    else if (!this.isTutorial && !lobby.gameRecord) {
      // A local match is lost when the page is closed.
      askBeforeUnload(() => !this.isGameOver() && this.shouldPreventWindowClose(), signal);
    }

    // The map commands stop with `signal`, so `stop` has no code to remove their listeners.
    this.commands.listen(signal);
    this.spawnFollowUp.listen(signal);
    renderer.initialize();
    hideGameStartingModal();
    input.initialize();
    // Only team games attach the voice chat, and `offerVoice` tests the same mode before it tries
    // to switch it on.
    const { gameMode } = startInfo.config;
    if (gameMode === GameMode.Team) {
      voice.attachToGame({ gameId: gameID, gameMode, publicGameType });
    }

    // The worker has its callback before the link opens, so the receiver of updates is in place
    // when the server's turns come.
    worker.start(this.update);
    this.server.open();
  }

  /** Called for a new socket. */
  rejoin(): void {
    this.server.rejoin();
  }

  isGameOver(): boolean {
    return this.server.isGameOver();
  }

  /** Whether the player would lose something by leaving now. */
  shouldPreventWindowClose(): boolean {
    // False after `stop`, whatever the state of the player, and also for someone who has no player
    // in the match.
    return !this.game.ending.signal.aborted && this.commands.isPlaying();
  }

  /**
   * An arrow function, because the worker gets it as a bare callback and `this` must still be the
   * runner. An error record is recognised by its `errMsg` and never reaches the game view.
   */
  private readonly update = (update: GameUpdate | TickErrorRecord): void => {
    if ("errMsg" in update) {
      this.crash(update);
      return;
    }
    const { lobby, transport, eventBus, turns, gameView } = this.game;
    const { pendingTurns, tickExecutionDuration, updates } = update;
    // Taken once and kept, because the metrics and the `TickMetricsEvent` below must report the
    // same value.
    const tickDelay = this.server.takeTickDelay();
    transport.turnComplete();
    for (const { tick, hash } of updates[GameUpdateType.Hash]) {
      eventBus.emit(new SendHashEvent(tick, hash));
    }
    // Must come before the sound, the snapshot and the test of the spawn phase, which would
    // otherwise work with the state of the update before.
    gameView.update(update);

    // With the limit of 2, an update with 3 pending turns is coalesced. One with 2 is not, unless
    // the turns are still catching up.
    const isCoalesced = turns.isCatchingUp() || pendingTurns > maxPendingTurns;
    // Being away only silences the sound. It has no influence on how the map is drawn.
    this.audio.processUpdate(update, { isSilent: isCoalesced || this.presence.isAway() });
    // If several updates arrive at once, only the last one contains the players.
    if (updates[GameUpdateType.Player].length > 0) {
      recordGameSnapshot(gameDiagnosticsSnapshot(gameView, lobby.publicGameType));
    }
    recordSimulationMetrics({ pendingTurns, tickExecutionDuration, tickDelay });
    // Without a win this is undefined, and of several wins only the first is used.
    const [win] = updates[GameUpdateType.Win];
    this.render({ isCoalesced, isEnd: win !== undefined });
    this.offerVoice();
    eventBus.emit(new TickMetricsEvent(tickExecutionDuration, tickDelay, pendingTurns));
    this.spawnFollowUp.check(update);
    // Comes last, so the final update has gone to the renderer and the metrics before the game is
    // marked as over.
    if (win) this.finish(win);
  };

  /**
   * Calls `stop` without options, so the session of a started match is unpinned and not kept.
   */
  private crash({ errMsg, stack = "missing" }: TickErrorRecord): void {
    const { lobby, clientID, page } = this.game;
    page.showErrorModal({
      error: errMsg,
      message: stack,
      gameID: lobby.gameID,
      clientID,
      heading: "error_modal.crashed",
      showsReportHint: true,
    });
    console.error(stack);
    this.stop();
  }

  /**
   * The end takes precedence over coalescing: a win with 5 pending turns is flushed, 5 pending
   * turns without a win are scheduled, and a single one is drawn by a normal tick.
   */
  private render({ isCoalesced, isEnd }: { isCoalesced: boolean; isEnd: boolean }): void {
    const { renderer } = this.game;
    if (isEnd) renderer.flushPendingRenderTick();
    else if (isCoalesced) renderer.scheduleCoalescedRenderTick();
    else renderer.tick();
  }

  /**
   * Called for every update, but passes the first test only once, at the first update after the
   * spawn phase. That uses up the attempt in every mode, even where no voice chat is attached.
   */
  private offerVoice(): void {
    const { startInfo, gameView, voice } = this.game;
    if (this.voiceAutoEnableAttempted || gameView.inSpawnPhase()) return;
    this.voiceAutoEnableAttempted = true;
    if (startInfo.config.gameMode === GameMode.Team) voice.tryAutoEnableVoice();
  }

  /**
   * The session is unpinned for everybody, but the game is saved only for a client with an ID, and
   * not for a tutorial.
   */
  private finish(win: WinUpdate): void {
    const { lobby, startInfo, clientID } = this.game;
    this.server.noteGameOver();
    unpinGameSession(lobby.gameID);
    if (clientID === null || this.isTutorial) return;
    saveGame(win, startInfo, { clientID, username: lobby.playerName });
  }

  /** Ends the match on this page, even if it was never started. A second call does nothing. */
  stop({ keepSession = false }: { keepSession?: boolean } = {}): void {
    const { ending, transport, worker, voice, renderer, input } = this.game;
    if (ending.signal.aborted) return;
    // Aborted before the other steps, so that a further call of `stop` from one of them returns at
    // the test above.
    ending.abort();
    this.server.close();
    this.audio.stop();
    resetPerformanceMetrics();
    if (this.isActive) this.leaveSession(keepSession);
    worker.cleanup();
    transport.leaveGame();
    voice.teardown();
    renderer.destroy();
    input.destroy();
  }

  /**
   * With `keepSession` the pin stays and the turns seen so far are recorded for it. Otherwise the
   * pin is removed, even if `finish` has already done so.
   */
  private leaveSession(keepSession: boolean): void {
    const { lobby, transport, turns } = this.game;
    releaseScreenWakeLock();
    setPlayerStatus("notRunning");
    transport.setInActiveGame(false);
    transport.stopReconnect();
    if (keepSession) recordGameSessionTurn(lobby.gameID, turns.getTurnsSeen());
    else unpinGameSession(lobby.gameID);
    void syncDeploymentSlotAfterGame();
  }
}
