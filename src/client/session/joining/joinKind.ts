import { GameType } from "../../../protocol/vocabulary";
import type { JoinLobbyDetail, JoinSource } from "../JoinLobbyDetail";

const multiplayerSources: readonly (string | undefined)[] = [
  "public",
  "private",
  "host",
  "matchmaking",
  "challenge-duel",
];

export function isMultiplayerJoinSource(source: string | undefined): source is JoinSource {
  return multiplayerSources.includes(source);
}

/** Whether the match runs on this device. */
export function isLocalJoin({ source, gameStartInfo }: JoinLobbyDetail): boolean {
  return (
    source === "tutorial" ||
    source === "singleplayer" ||
    gameStartInfo?.config.gameType === GameType.Singleplayer
  );
}

/** Whether matchmaking or a duel has found the opponent. */
export function isQueueSource(source: JoinSource | undefined): boolean {
  return source === "matchmaking" || source === "challenge-duel";
}
