import type { Sockets } from "../../http/Sockets";
import { Connection } from "../../matches/seats/Connection";
import type { PublicLobbies } from "../../publicLobbies/PublicLobbies";

/** For the home screens. They only listen. */
export function addLobbyFeed(sockets: Sockets, publicLobbies: PublicLobbies): void {
  sockets.on(/^\/w\d+\/lobbies$/, (socket, { socket: stream }) => {
    const homeScreen = new Connection(socket, stream);
    publicLobbies.show(homeScreen);
    socket.on("close", () => publicLobbies.forget(homeScreen));
    return () => {};
  });
}
