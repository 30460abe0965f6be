import type { ClientInfo, LobbyInfo, PublicLobbyInfo } from "../../../protocol/connection/lobby";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { GameType } from "../../../protocol/vocabulary";
import type { LobbyInfoEvent } from "../../session/match/LobbyInfoEvent";
import { cachedMapLoader } from "../../session/stores/cachedMapLoader";
import { hasJoinAckTimedOut, isTrackedLobbyEvent, toPublicGameInfo } from "./waitingState";

const tickMs = 1000;

/** What a page does about its lobby. */
interface Reactions {
  onChange(): void;
  /** The server has let the player in, and said what will be played. */
  onEntry(): void;
  /** The server has not answered for so long that it never will. */
  onSilence(): void;
}

/** A lobby on its way to a match, as far as a player who waits in it knows it. */
export class WaitingLobby {
  gameConfig?: GameConfig;
  players: readonly ClientInfo[] = [];
  /** As many as the map has by itself. */
  nationCount = 0;
  lobbyCreatorClientID?: string;
  /** Empty until the server lets the player in. */
  currentClientID = "";
  /** By the clock of this device, in milliseconds since the epoch. */
  lobbyStartAt?: number;
  /** Since when the server has been expected to let the player in. */
  joinedAt?: number = Date.now();
  /** As the feed would show it. */
  lastPublicLobbyInfo?: PublicLobbyInfo;

  /** How far the server's clock is ahead. */
  private clockOffset = 0;
  private readonly end = new AbortController();
  private readonly ticks = setInterval(() => this.tick(), tickMs);

  constructor(
    readonly gameID: string,
    private readonly reactions: Reactions,
  ) {}

  /** Ends with the player's interest in the lobby. */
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
