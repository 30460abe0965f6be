import type { ClientInfo, LobbyInfo, PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { GameType } from "../../../protocol/vocabulary";
import type { LobbyInfoEvent } from "../../session/match/LobbyInfoEvent";
import { cachedMapLoader } from "../../session/stores/cachedMapLoader";
import { hasJoinAckTimedOut, isTrackedLobbyEvent, toPublicGameInfo } from "./waitingState";

const tickMs = 1000;

/** Callbacks to the page that shows the lobby. */
interface Reactions {
  onChange(): void;
  /** The server has let the player in and sent the configuration of the match. */
  onEntry(): void;
  /** The server has not let the player in within the time limit. */
  onSilence(): void;
}

/** What a player who waits in a lobby knows about it. */
export class WaitingLobby {
  gameConfig?: GameConfig;
  players: readonly ClientInfo[] = [];
  /** The number of nations that the map has by default. */
  nationCount = 0;
  lobbyCreatorClientID?: string;
  /** Empty until the server lets the player in. */
  currentClientID = "";
  /** By the clock of this device, in milliseconds since the epoch. */
  lobbyStartAt?: number;
  /** When the player asked to join. Undefined while no answer is expected. */
  joinedAt?: number = Date.now();
  /** The lobby in the format of the public feed. */
  lastPublicLobbyInfo?: PublicLobbyInfo;

  /** How many milliseconds the server's clock is ahead. */
  private clockOffset = 0;
  private readonly end = new AbortController();
  private readonly ticks = setInterval(() => this.tick(), tickMs);

  constructor(
    readonly gameID: string,
    private readonly reactions: Reactions,
  ) {}

  /** Aborted when the page no longer shows this lobby. */
  get signal(): AbortSignal {
    return this.end.signal;
  }

  forget(): void {
    this.end.abort();
    clearInterval(this.ticks);
  }

  get isConnecting(): boolean {
    return this.currentClientID === "";
  }

  get isPrivate(): boolean {
    return this.gameConfig?.gameType === GameType.Private;
  }

  get isHost(): boolean {
    return !this.isConnecting && this.currentClientID === this.lobbyCreatorClientID;
  }

  private get isEntered(): boolean {
    return !this.isConnecting && this.gameConfig !== undefined;
  }

  handleLobbyInfo({ lobby, myClientID }: LobbyInfoEvent): void {
    const { gameID: trackingLobbyId, isEntered: wasEntered } = this;
    if (!isTrackedLobbyEvent({ trackingLobbyId, eventGameId: lobby.gameID })) return;
    this.currentClientID = myClientID;
    this.clockOffset = lobby.serverTime - Date.now();
    this.updateFromLobby(lobby);
    if (this.isEntered && !wasEntered) this.reactions.onEntry();
  }

  updateFromLobby(lobby: LobbyInfo | PublicLobbyInfo): void {
    const { startsAt, gameConfig } = lobby;
    this.players = ("clients" in lobby && lobby.clients) || [];
    this.lobbyCreatorClientID =
      "lobbyCreatorClientID" in lobby ? lobby.lobbyCreatorClientID : undefined;
    this.lastPublicLobbyInfo = toPublicGameInfo(lobby);
    this.lobbyStartAt = startsAt === undefined ? undefined : startsAt - this.clockOffset;
    if (gameConfig) {
      const isNewMap = gameConfig.gameMap !== this.gameConfig?.gameMap;
      this.gameConfig = gameConfig;
      if (isNewMap) void this.loadNationCount(gameConfig);
    }
    this.reactions.onChange();
  }

  private async loadNationCount({ gameMap }: GameConfig): Promise<void> {
    let count = 0;
    try {
      count = (await cachedMapLoader.getMapData(gameMap).manifest()).nations.length;
    } catch (error) {
      console.warn("Failed to load nation count", error);
    }
    if (this.gameConfig?.gameMap !== gameMap) return;
    this.nationCount = count;
    this.reactions.onChange();
  }

  private tick(): void {
    const { isConnecting, joinedAt } = this;
    if (hasJoinAckTimedOut({ isConnecting, joinedAt, now: Date.now() })) this.reactions.onSilence();
    else if (this.lobbyStartAt !== undefined) this.reactions.onChange();
  }
}
