/*
 * Gathers what a match needs to start and returns it as one lobby config, next to the loaded match
 * code. That code starts to load first and is awaited last, so it downloads while the server
 * config, cosmetics, name and token are fetched one after the other. An abort is noticed after
 * each of these waits and ends the work with an exception.
 */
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

/** Loads the code of the match, and what it needs to know of the player and the server. */
export async function prepareMatch(
  { detail, isLocal, isTutorial, signal }: Join,
  turnstile: TurnstileTokens,
) {
  const { gameID, source, gameRecord, publicLobbyInfo } = detail;
  const matchCode = loadMatchElements();
  // Awaited only below. If a step before that fails, this failure must not count as unhandled.
  matchCode.catch(() => {});
  const unlessAborted = async <Result>(promise: Promise<Result>): Promise<Result> => {
    // The signal is checked after the wait, since the join may have been aborted in the meantime,
    // even if the promise itself succeeds.
    const result = await promise;
    signal.throwIfAborted();
    return result;
  };

  const serverConfig = await unlessAborted(
    isLocal ? loadServerConfigForJoin() : loadServerConfig(),
  );
  if (source !== "public" && !isTutorial) updateJoinUrlForShare(gameID, serverConfig);
  const cosmetics = await unlessAborted(
    isLocal ? selectedCosmeticRefs() : resolveEquippedCosmetics(),
  );
  let gameStartInfo = detail.gameStartInfo ?? gameRecord?.info;
  if (isLocal && gameStartInfo) gameStartInfo = await unlessAborted(addCosmetics(gameStartInfo));
  // A blank name must fall back too, hence `||` and not `??`: "  " is trimmed to "", which gives
  // way to the guest name.
  const playerName = isLocal
    ? gameStartInfo?.players[0]?.username.trim() || currentGuestUsername()
    : await unlessAborted(resolveJoinPlayerName());
  const turnstileToken = await unlessAborted(turnstile.getTurnstileToken(detail));
  const { joinLobby, matchPage } = await unlessAborted(matchCode);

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
  // When the path already matches, the address stays untouched and so keeps its query and hash.
  if (location.pathname !== target) replaceAddress(target);
}

/** Adds the chosen cosmetics. In matches on a server, the server does this. */
async function addCosmetics(info: GameStartInfo): Promise<GameStartInfo> {
  // The first player in the list is the one who gets the cosmetics. The copy leaves the info in
  // the join's detail, which may belong to a record, unchanged.
  const [player, ...others] = info.players;
  if (!player) return info;
  return {
    ...info,
    players: [{ ...player, cosmetics: await selectedPlayerCosmetics() }, ...others],
  };
}
