/*
 * Collects the player's intents in an open list and closes it into a numbered turn, usually when a
 * timer finds that the simulation has caught up and the interval has passed. Callers set the
 * callbacks first, then call `start`, and a rejoin after that starts the timer. In a replay, the
 * turns come from the record instead, and the hashes of the simulation are compared with it.
 * Otherwise, hashes and the winner are kept for the archive, which shares the array of turns and
 * uploads it at the end.
 */
import type { ClientMessage } from "../../../protocol/connection/clientMessages";
import type { ServerMessage } from "../../../protocol/connection/serverMessages";
import { fillTurnGaps } from "../../../protocol/match/gameRecord";
import type { GameStartInfo } from "../../../protocol/match/gameStart";
import type { Intent, Turn, TurnIntent } from "../../../protocol/match/intents";
import type { EventBus } from "../../foundation/EventBus";
import { PlaceOpponentEvent } from "../events/intentEvents";
import { ReplaySpeedChangeEvent } from "../events/screenEvents";
import type { LobbyConfig } from "../LobbyConfig";
import { MatchArchive } from "./MatchArchive";
import { ReplaySpeedMultiplier } from "./ReplaySpeedMultiplier";

/**
 * Each check sends at most one turn, so even a replay at the highest speed gets no more than 200
 * turns per second.
 */
const checkPeriodMs = 5;
const fastestLookAhead = 60;
/**
 * Outside a replay, only the hashes of turns 0, 100, 200 and so on are stored. The others are
 * dropped.
 */
const hashPeriod = 100;
/** A tutorial stops here, shortly before the end of the spawn phase, until the player spawns. */
const turnsBeforeLearnerSpawns = 80;

/**
 * Replaces the game server in matches without other players: it creates the turns of a
 * single-player match, and sends the recorded ones of a replay. It sends its messages
 * synchronously, within the call that causes them.
 */
export class LocalServer {
  private onConnect: () => void = () => {};
  private send: (message: ServerMessage) => void = () => {};

  /** Null before the start. */
  private startInfo: GameStartInfo | null = null;
  /** The player's client id. Undefined in a replay. */
  private clientID: string | undefined;
  /**
   * Indexed by turn number, which is why `start` fills the gaps of the record first.
   */
  private replayTurns: readonly Turn[] = [];
  /**
   * Every turn sent so far, at the index of its number. The archive holds this same array, so it
   * must be extended, never replaced.
   */
  private readonly turns: Turn[] = [];
  private intents: TurnIntent[] = [];
  /**
   * The difference between this and the number of sent turns is the backlog that holds back new
   * ones.
   */
  private turnsExecuted = 0;
  private readonly isTutorial: boolean;
  private isAwaitingLearner: boolean;

  private isPaused = false;
  private speedMultiplier: number = ReplaySpeedMultiplier.normal;
  /**
   * Keeps its value after `endGame`, so a later rejoin gets a start message but doesn't restart
   * the clock.
   */
  private turnTimer: ReturnType<typeof setInterval> | undefined;
  private turnStartTime = 0;
  private archive: MatchArchive | null = null;

  constructor(
    private readonly lobbyConfig: LobbyConfig,
    private readonly isReplay: boolean,
    private readonly eventBus: EventBus,
  ) {
    this.isTutorial = lobbyConfig.sessionKind === "tutorial";
    this.isAwaitingLearner = this.isTutorial;
  }

  /**
   * Must be called before `start`, whose first message would otherwise be lost.
   */
  updateCallback(onConnect: () => void, onMessage: (message: ServerMessage) => void): void {
    this.onConnect = onConnect;
    this.send = onMessage;
  }

  start(signal: AbortSignal): void {
    console.log("local server starting");
    this.eventBus.on(ReplaySpeedChangeEvent, this.changeSpeed, signal);
    this.eventBus.on(PlaceOpponentEvent, this.placeOpponent, signal);
    // This causes a rejoin, which is ignored before the start. `sendStart` below responds to it.
    this.onConnect();
    const { gameRecord, gameStartInfo } = this.lobbyConfig;
    if (this.isReplay && gameRecord) this.replayTurns = fillTurnGaps(gameRecord).turns;
    if (!gameStartInfo) throw new Error("missing gameStartInfo");
    if (!this.isReplay) {
      this.clientID = gameStartInfo.players[0]?.clientID;
      if (!this.clientID) throw new Error("missing clientID");
      if (!this.isTutorial) {
        this.archive = new MatchArchive(this.lobbyConfig, gameStartInfo, this.turns);
      }
    }
    // Marks the server as started: from here on, a rejoin is answered.
    this.startInfo = gameStartInfo;
    this.sendStart(gameStartInfo);
  }

  onMessage(message: ClientMessage): void {
    switch (message.type) {
      case "rejoin":
        if (!this.startInfo) return;
        // A repeated rejoin keeps the running timer. A second one would check the time twice as
        // often.
        this.turnTimer ??= setInterval(() => this.checkTurnTime(), checkPeriodMs);
        this.sendStart(this.startInfo);
        break;
      case "intent":
        this.receiveIntent(message.intent);
        break;
      case "hash":
        if (this.isReplay) this.compareHash(message.turnNumber, message.hash);
        else if (message.turnNumber % hashPeriod === 0) {
          const turn = this.turns[message.turnNumber];
          if (turn) turn.hash = message.hash;
        }
        break;
      case "winner":
        this.archive?.setOutcome(message);
        break;
    }
  }

  /** Called when the simulation has completed a turn. */
  turnComplete(): void {
    this.turnsExecuted++;
  }

  endGame(): void {
    console.log("local server ending game");
    clearInterval(this.turnTimer);
    this.archive?.close();
  }

  /**
   * Sends all turns so far, so a client that rejoins can rebuild the match from the beginning. The
   * array is copied because the original keeps growing.
   */
  private sendStart(gameStartInfo: GameStartInfo): void {
    this.send({
      type: "start",
      gameStartInfo,
      turns: [...this.turns],
      lobbyCreatedAt: gameStartInfo.lobbyCreatedAt,
      myClientID: this.clientID,
    });
  }

  private readonly changeSpeed = (event: ReplaySpeedChangeEvent): void => {
    this.speedMultiplier = event.replaySpeedMultiplier;
  };

  private receiveIntent(intent: Intent): void {
    if (intent.type === "assume_nation") return;
    if (intent.type === "toggle_pause") {
      // The turn with this intent must be sent, either before the pause begins or after its end.
      this.isPaused &&= intent.paused;
      // If an attack is waiting when the player pauses, both go out as one turn. A second pause
      // request during a pause stays in the list until the match continues.
      this.addIntent(intent);
      this.endTurn();
      this.isPaused = intent.paused;
    } else if (!this.isPaused && !this.isReplay) {
      this.addIntent(intent);
      if (intent.type !== "spawn") return;
      this.isAwaitingLearner = false;
      // Ends the turn immediately, except in a tutorial, where the opponent spawns in it, too.
      if (!this.isTutorial && this.turnTimer !== undefined) this.endTurn();
    }
  }

  private readonly placeOpponent = ({ tile }: PlaceOpponentEvent): void => {
    const [clientID] = this.startInfo?.aiControlledClientIDs ?? [];
    // Added directly, because `addIntent` would give the spawn the player's id instead of the
    // opponent's.
    if (this.isTutorial && clientID) this.intents.push({ type: "spawn", tile, clientID });
  };

  private addIntent(intent: Intent): void {
    // In a replay there is no client id, so a pause affects only the pace and adds nothing to the
    // recorded turns.
    if (this.clientID) this.intents.push({ ...intent, clientID: this.clientID });
  }

  private checkTurnTime(): void {
    if (this.isAwaitingLearner && this.turns.length >= turnsBeforeLearnerSpawns) return;
    const backlog = Math.max(0, this.turns.length - this.turnsExecuted);
    const isFastReplay = this.isReplay && this.speedMultiplier === ReplaySpeedMultiplier.fastest;
    // Normally a single uncompleted turn blocks the next one. In the fastest replay, a backlog of
    // 59 still lets one more through, and 60 doesn't.
    if (backlog > 0 && !(isFastReplay && backlog < fastestLookAhead)) return;
    const now = performance.now();
    const interval = this.lobbyConfig.serverConfig.turnIntervalMs() * this.speedMultiplier;
    if (now - this.turnStartTime <= interval) return;
    // Counted from the sending of a turn, not from its completion, so a slow simulation isn't
    // followed by another full wait. It also advances during a pause, although `endTurn` then
    // sends nothing.
    this.turnStartTime = now;
    this.endTurn();
  }

  private endTurn(): void {
    // Returns before the list is emptied, so waiting intents survive the pause.
    if (this.isPaused) return;
    const turnNumber = this.turns.length;
    if (this.isReplay && turnNumber >= this.replayTurns.length) {
      this.endGame();
      return;
    }
    const intents = this.isReplay ? this.replayTurns[turnNumber].intents : this.intents;
    // Replaced before the turn is sent. Sending is synchronous, so an intent that arrives during
    // the call must land in the next turn, not in this one.
    this.intents = [];
    const turn: Turn = { turnNumber, intents };
    this.turns.push(turn);
    this.send({ type: "turn", turn });
  }

  /**
   * A turn without a recorded hash can't be judged, so it only causes a warning. The reply to a
   * mismatch has the form that a client also gets in a match with other players.
   */
  private compareHash(turn: number, hash: number): void {
    const archived = this.replayTurns[turn]?.hash;
    if (typeof archived !== "number") {
      console.warn(`no archived hash found for turn ${turn}, client hash: ${hash}`);
    } else if (archived !== hash) {
      console.error(
        `desync detected on turn ${turn}, client hash: ${hash}, archived hash: ${archived}`,
      );
      this.send({
        type: "desync",
        turn,
        correctHash: archived,
        clientsWithCorrectHash: 0,
        totalActiveClients: 1,
        yourHash: hash,
      });
    } else {
      console.log(
        `hash verified on turn ${turn}, client hash: ${hash}, archived hash: ${archived}`,
      );
    }
  }
}
