/*
 * Passes lobby messages to each socket under `/w<number>/lobbies`, and calls what `listen`
 * returned once that socket closes.
 */
import type { Sockets } from "../http/Sockets";
import type { PublicLobbies } from "./PublicLobbies";

/** For the home screens. They only listen. */
export function addLobbyFeed(sockets: Sockets, publicLobbies: PublicLobbies): void {
  sockets.on(/^\/w\d+\/lobbies$/, (socket) => {
    socket.on(
      "close",
      publicLobbies.listen((message) => socket.send(message)),
    );
  });
}
