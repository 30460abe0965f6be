/*
 * Registers a socket route that hands each new connection to the public lobbies and withdraws it
 * when the socket closes; the handler that it returns ignores all incoming messages.
 */
import type { Sockets } from "../../http/Sockets";
import { Connection } from "../../matches/seats/Connection";
import type { PublicLobbies } from "../../publicLobbies/PublicLobbies";

/** Sends the public lobbies to home screens, which send nothing. */
export function addLobbyFeed(sockets: Sockets, publicLobbies: PublicLobbies): void {
  sockets.on(/^\/w\d+\/lobbies$/, (socket, { socket: stream }, client) => {
    const connection = new Connection(socket, stream, client);
    publicLobbies.show(connection);
    socket.on("close", () => publicLobbies.forget(connection));
    return () => {};
  });
}
