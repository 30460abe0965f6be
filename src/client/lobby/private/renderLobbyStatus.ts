/*
 * Draws the status line of a lobby: a text for the current phase and, if the match has a maximum,
 * the number of players. The phase comes from lobbyWaitStatus and is worked out anew at each call,
 * so the countdown moves only when the page renders again.
 */
import { html, nothing } from "lit";
import { localNumber } from "../../foundation/text/numberTexts";
import { formatDurationShort } from "../../foundation/text/timeTexts";
import { translate } from "../../foundation/text/translate";
import { icon } from "../../kit/icons";
import type { WaitingLobby } from "./WaitingLobby";
import { displayedPlayerCount, lobbyWaitStatus } from "./waitingState";

/** Shows what the lobby waits for, and how many players it has. */
export function renderLobbyStatus(lobby: WaitingLobby) {
  const count = displayedPlayerCount({
    seatedClients: lobby.players.length,
    publicNumClients: lobby.lastPublicLobbyInfo?.numClients,
  });
  // 0 stands for "no known maximum", also before the configuration has come, and hides the player
  // count.
  const maxPlayers = lobby.gameConfig?.maxPlayers ?? 0;
  return html`
    <div class="flex items-center justify-between gap-4">
      <div>
        <div class="text-xs opacity-60">${translate("public_lobby.status")}</div>
        <div class="font-bold text-white">${statusText(lobby, count)}</div>
      </div>
      ${
        maxPlayers > 0
          ? html`
            <div class="flex items-center gap-2 font-bold text-white" dir="ltr">
              ${icon("players", "size-5")} ${localNumber(count)}/${localNumber(maxPlayers)}
            </div>
          `
          : nothing
      }
    </div>
  `;
}

function statusText(
  { lobbyStartAt, joinedAt, lastPublicLobbyInfo }: WaitingLobby,
  playerCount: number,
): string {
  const now = Date.now();
  // lobbyStartAt is already in this device's time, so it can be compared with now directly. With
  // 2500 ms left this gives 2, and a missing or past start gives 0.
  const secondsLeft = Math.max(0, Math.floor(((lobbyStartAt ?? now) - now) / 1000));
  // Functions, so that only the chosen text is translated. The keys must cover every status that
  // lobbyWaitStatus can return.
  const texts = {
    waiting: () => translate("public_lobby.waiting_for_players"),
    scheduling_delayed: () => translate("public_lobby.scheduling_delayed"),
    starting_in: () =>
      translate("public_lobby.starting_in", { time: formatDurationShort(secondsLeft) }),
    starting_game: () => translate("public_lobby.starting_game"),
  };
  const status = texts[lobbyWaitStatus({ lobbyStartAt, joinedAt, now })]();
  // In this type of game, a lone player is also told that a second one is needed. Before a start
  // is set the hint replaces the status, afterwards it follows it.
  if (lastPublicLobbyInfo?.publicGameType !== "public_3000" || playerCount >= 2) return status;
  const hint = translate("public_lobby.needs_two_players");
  return lobbyStartAt === undefined ? hint : `${status} · ${hint}`;
}
