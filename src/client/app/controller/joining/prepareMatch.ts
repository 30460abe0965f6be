import type { GameStartInfo } from "../../../../protocol/match/gameStart";
import type { ServerConfig } from "../../../../protocol/site/serverConfig";
import { currentGuestUsername } from "../../../account/name/guestName";
import { loadServerConfig, loadServerConfigForJoin } from "../../../api/config/loadServerConfig";
import {
  resolveEquippedCosmetics,
  selectedCosmeticRefs,
  selectedPlayerCosmetics,
} from "../../../api/cosmetics/equippedCosmetics";
import { gameAddress, replaceAddress } from "../../../api/routing/pageAddress";
import type { LobbyConfig } from "../../../session/LobbyConfig";
import { loadMatchElements } from "../../loadElements";
import { resolveJoinPlayerName } from "../resolveJoinPlayerName";
import type { TurnstileTokens } from "../TurnstileTokens";
import type { Join } from "./JoinAdmission";

/** Gathers what the match has to know of the player and the server. */
export async function prepareMatch(
  { detail, isLocal, isTutorial, signal }: Join,
  turnstile: TurnstileTokens,
) {
  const { gameID, source, gameRecord, publicLobbyInfo } = detail;
  const matchCode = loadMatchElements();
  // It is waited for at the end, and must not be missed when something fails before.
  matchCode.catch(() => {});
  const current = async <Answer>(answer: Promise<Answer>): Promise<Answer> => {
    const result = await answer;
    signal.throwIfAborted();
    return result;
  };

  const serverConfig = await current(isLocal ? loadServerConfigForJoin() : loadServerConfig());
  if (source !== "public" && !isTutorial) updateJoinUrlForShare(gameID, serverConfig);
  const cosmetics = await current(isLocal ? selectedCosmeticRefs() : resolveEquippedCosmetics());
  let gameStartInfo = detail.gameStartInfo ?? gameRecord?.info;
  if (isLocal && gameStartInfo) gameStartInfo = await current(dressPlayer(gameStartInfo));
  const playerName = isLocal
    ? gameStartInfo?.players[0]?.username.trim() || currentGuestUsername()
    : await current(resolveJoinPlayerName());
  const turnstileToken = await current(turnstile.getTurnstileToken(detail));
  const { joinLobby, matchPage } = await current(matchCode);

  const lobbyConfig: LobbyConfig = {
    gameID,
    serverConfig,
    cosmetics,
    turnstileToken,
    playerName,
    gameStartInfo,
    gameRecord,
    sessionKind: isTutorial ? "tutorial" : undefined,
    publicGameType: publicLobbyInfo?.publicGameType,
  };
  return { joinLobby, matchPage, lobbyConfig };
}

function updateJoinUrlForShare(gameID: string, serverConfig: ServerConfig): void {
  const target = gameAddress(serverConfig, gameID);
  if (location.pathname !== target) replaceAddress(target);
}

/** Others see what the player wears by the choice alone; a match on this device has to be told. */
async function dressPlayer(info: GameStartInfo): Promise<GameStartInfo> {
  const [player, ...others] = info.players;
  if (!player) return info;
  return {
    ...info,
    players: [{ ...player, cosmetics: await selectedPlayerCosmetics() }, ...others],
  };
}
