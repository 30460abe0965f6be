import type { LobbyInfo, PublicLobbyInfo } from "../../../protocol/connection/lobby";

const JOIN_ACK_TIMEOUT_MS = 20_000;
const schedulingDelayMs = 30_000;

/** Events without a game id are about the lobby on screen. */
export function isTrackedLobbyEvent({
  trackingLobbyId,
  eventGameId,
}: {
  trackingLobbyId: string;
  eventGameId?: string;
}): boolean {
  return trackingLobbyId !== "" && (!eventGameId || eventGameId === trackingLobbyId);
}

/** Whether the server took too long to let the player in. Times are in milliseconds. */
export function hasJoinAckTimedOut({
  isConnecting,
  joinedAt,
  now,
  timeoutMs = JOIN_ACK_TIMEOUT_MS,
}: {
  isConnecting: boolean;
  joinedAt?: number;
  now: number;
  timeoutMs?: number;
}): boolean {
  return isConnecting && joinedAt !== undefined && now - joinedAt >= timeoutMs;
}

/** The public feed has the number of players before the lobby sends the players. */
export function displayedPlayerCount({
  seatedClients,
  publicNumClients = 0,
}: {
  seatedClients: number;
  publicNumClients?: number;
}): number {
  return seatedClients > 0 ? seatedClients : Math.max(0, publicNumClients);
}

export type LobbyWaitStatus = "waiting" | "scheduling_delayed" | "starting_in" | "starting_game";

export function lobbyWaitStatus({
  lobbyStartAt,
  joinedAt,
  now,
}: {
  lobbyStartAt?: number;
  joinedAt?: number;
  now: number;
}): LobbyWaitStatus {
  if (lobbyStartAt !== undefined) return lobbyStartAt > now ? "starting_in" : "starting_game";
  const isLate = joinedAt !== undefined && now - joinedAt > schedulingDelayMs;
  return isLate ? "scheduling_delayed" : "waiting";
}

/** Converts a lobby to the format of the public feed. */
export function toPublicGameInfo(lobby: LobbyInfo | PublicLobbyInfo): PublicLobbyInfo {
  if ("numClients" in lobby) return lobby;
  const { gameID, clients = [], startsAt, gameConfig, publicGameType = "public_1" } = lobby;
  return { gameID, numClients: clients.length, startsAt, gameConfig, publicGameType };
}
