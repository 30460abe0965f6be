/*
 * Clients that connect to `origin` reach the server through a local TCP proxy, which opens one far
 * socket for each near one it accepts. Cutting destroys the open pairs and makes the proxy drop
 * newcomers. Mending only lets new connections through again, so clients must reconnect by
 * themselves.
 */
import { once } from "node:events";
import { type AddressInfo, connect, createServer, type Socket } from "node:net";
import { onTestFinished } from "vitest";

/** What lies between one player and the server, and can break. */
export class Line {
  origin = "";
  private readonly sockets = new Set<Socket>();
  private isCut = false;

  static async to(origin: string): Promise<Line> {
    const line = new Line();
    const { hostname, port } = new URL(origin);
    const server = createServer((near) => {
      if (line.isCut) near.destroy();
      else line.join(near, connect(Number(port), hostname));
    });
    server.listen(0, hostname);
    await once(server, "listening");
    onTestFinished(() => {
      line.cut();
      server.close();
    });
    line.origin = `http://${hostname}:${(server.address() as AddressInfo).port}`;
    return line;
  }

  cut(): void {
    this.isCut = true;
    for (const socket of this.sockets) socket.destroy();
  }

  mend(): void {
    this.isCut = false;
  }

  private join(near: Socket, far: Socket): void {
    near.pipe(far).pipe(near);
    for (const [socket, other] of [
      [near, far],
      [far, near],
    ]) {
      this.sockets.add(socket);
      socket.on("error", () => {});
      // When either side closes, its partner is destroyed too, so no half of a pair stays open.
      socket.on("close", () => {
        this.sockets.delete(socket);
        other.destroy();
      });
    }
  }
}
