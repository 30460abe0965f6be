import type { Winner } from "../../protocol/match/winner";
import type { Team } from "../../protocol/vocabulary";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

/** The winner as it is sent to the page, with the client ids of all players who won. */
export function winnerOf(game: Game, winner: Player | Team): Winner {
  if (typeof winner === "string") {
    const members = game.players().filter((player) => player.team() === winner);
    const clients = members.map((player) => player.clientID());
    return ["team", winner, ...clients.filter((id) => id !== null)];
  }
  const clientID = winner.clientID();
  return clientID === null ? ["nation", winner.name()] : ["player", clientID];
}
