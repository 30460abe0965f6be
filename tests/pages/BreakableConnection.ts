/*
 * A TCP proxy on the server's host passes bytes both ways between each accepted socket and a new
 * connection to the server. Both sockets of a pair stay in one set until they close, so an
 * interruption can destroy them all, and a flag turns new connections away until it is lifted.
 * Clients must use `origin`, which is set once the proxy listens.
 */
import { once } from "node:events";
import { type AddressInfo, connect, createServer, type Socket } from "node:net";
import { onTestFinished } from "vitest";

/** Forwards the connections of one player to the server. A test can interrupt all of them. */
export class BreakableConnection {
  origin = "";
  private readonly sockets = new Set<Socket>();
  private isInterrupted = false;

  static async to(origin: string): Promise<BreakableConnection> {
    const connection = new BreakableConnection();
    const { hostname, port } = new URL(origin);
    const server = createServer((playerSocket) => {
      if (connection.isInterrupted) playerSocket.destroy();
      else connection.join(playerSocket, connect(Number(port), hostname));
    });
    server.listen(0, hostname);
    await once(server, "listening");
    onTestFinished(() => {
      connection.interrupt();
      server.close();
    });
    connection.origin = `http://${hostname}:${(server.address() as AddressInfo).port}`;
    return connection;
  }

  interrupt(): void {
    this.isInterrupted = true;
    for (const socket of this.sockets) socket.destroy();
  }

  restore(): void {
    this.isInterrupted = false;
  }

  private join(playerSocket: Socket, serverSocket: Socket): void {
    playerSocket.pipe(serverSocket).pipe(playerSocket);
    for (const [socket, other] of [
      [playerSocket, serverSocket],
      [serverSocket, playerSocket],
    ]) {
      this.sockets.add(socket);
      // An "error" event without a listener would be thrown in the test process. The "close" that
      // follows does the cleanup.
      socket.on("error", () => {});
      socket.on("close", () => {
        this.sockets.delete(socket);
        other.destroy();
      });
    }
  }
}
