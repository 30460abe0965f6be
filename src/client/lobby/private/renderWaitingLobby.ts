/*
 * Puts together the view of a joined lobby: configuration and players in the body, and a footer
 * with either the start button or the status. Everything is read from WaitingLobby at the time of
 * the call, so the page has to render again after each reported change. Parts whose data has not
 * come yet are left out.
 */
import { html, nothing } from "lit";
import { GameMode } from "../../../protocol/vocabulary";
import { chosenNationCount } from "../../../simulation/match/nationRoster";
import { startPrivateGame } from "./privateGames";
import { renderGameConfig } from "./renderGameConfig";
import { renderLobbyStatus } from "./renderLobbyStatus";
import { renderStartButton } from "./renderStartButton";
import type { WaitingLobby } from "./WaitingLobby";
import "../../kit/widgets/OButton";
import "./LobbyPlayerView";

/** Shows the configuration of the match and its players. */
export function renderWaitingLobby(lobby: WaitingLobby) {
  return html`
    ${lobby.gameConfig ? renderGameConfig(lobby.gameConfig) : nothing}
    ${lobby.players.length > 0 ? renderPlayers(lobby) : nothing}
  `;
}

function renderPlayers(lobby: WaitingLobby) {
  const { gameConfig, nationCount, players } = lobby;
  const { gameMode, playerTeams } = gameConfig ?? {};
  // The map's default number is only the starting point; the configuration and the number of
  // players can change it. Without a configuration the default is shown, while a chosen count of 0
  // stays 0.
  const nations = gameConfig && chosenNationCount(gameConfig, nationCount, players.length);
  // Only a private lobby marks its creator. Elsewhere the view gets an empty ID.
  const creator = lobby.isPrivate ? lobby.lobbyCreatorClientID : undefined;
  return html`
    <lobby-player-view
      .gameMode=${gameMode ?? GameMode.FFA}
      .clients=${players}
      .lobbyCreatorClientID=${creator ?? ""}
      .currentClientID=${lobby.currentClientID}
      .teamCount=${playerTeams ?? 2}
      .nationCount=${nations ?? nationCount}
    ></lobby-player-view>
  `;
}

/** Shows when the match begins, or the button to start it. */
export function renderLobbyFooter(lobby: WaitingLobby) {
  // A lobby counts as private only once its configuration has come, so until then even a private
  // one shows the status here.
  return html`
    <footer class="app-sticky-action-footer border-t border-white/10 bg-page/60">
      <div class="mx-auto max-w-5xl px-4 pt-4 lg:px-6">
        ${lobby.isPrivate ? renderPrivateStart(lobby) : renderLobbyStatus(lobby)}
      </div>
    </footer>
  `;
}

/** `isHost` is also true for a player who became the host because the creator has left. */
function renderPrivateStart({ gameID, isHost, players, lobbyCreatorClientID }: WaitingLobby) {
  // The result can be dropped, because startPrivateGame logs failures itself and does not reject.
  if (isHost) return renderStartButton(players.length, () => void startPrivateGame(gameID));
  // The host may have left.
  const isHosted = players.some(({ clientID }) => clientID === lobbyCreatorClientID);
  // If the creator is unknown or no longer among the players, nobody matches and the general
  // waiting text is shown.
  const textKey = isHosted ? "private_lobby.joined_waiting" : "host_modal.waiting";
  return html`<o-button block disable .translationKey=${textKey}></o-button>`;
}
