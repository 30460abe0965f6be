import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import { DuelHeartbeatSchema } from "../../../protocol/services/duelEvents";
import { participants } from "../../boards/participants";
import { DuelSocket } from "../../duels/DuelSocket";
import { Allowance } from "../../http/Allowance";
import { restartCode, type Sockets } from "../../http/Sockets";
import { originOf } from "../../http/sender";
import type { Backend } from "../Backend";

/** A page sends one every 15 s, and when something changes. */
const maxHeartbeatsInSecond = 10;

/** On these lines players hear of their duels, and say whether they can be called to one. */
export function addDuelEvents(sockets: Sockets, backend: Backend): void {
  sockets.on(/^\/duels\/events$/, (socket, request) => {
    const visit = new DuelVisit(socket, backend);
    visit.enter(request).catch(visit.fail);
    return (text) => visit.receive(text);
  });
}

class DuelVisit {
  private playerId?: string;
  /** The first heartbeat can come before the token has been checked. */
  private isFree?: boolean;
  private leave = () => {};
  private readonly allowance = new Allowance(maxHeartbeatsInSecond);

  constructor(
    private readonly socket: WebSocket,
    private readonly backend: Backend,
  ) {
    socket.on("close", (code) => {
      this.leave();
      // Whose server restarts comes back in a moment.
      const isBack = this.playerId && backend.duelWatch.hears(this.playerId);
      if (isBack || code === restartCode) return;
      this.isFree = false;
      this.notePresence().catch(this.fail);
    });
  }

  receive(text: string): void {
    if (!this.allowance.spend()) return;
    const heartbeat = parseHeartbeat(text);
    if (!heartbeat) return;
    this.isFree = !heartbeat.inGame;
    this.notePresence().catch(this.fail);
  }

  /** The address holds the player's token, so nobody may write it down. */
  async enter(request: IncomingMessage): Promise<void> {
    const { accounts, database, duelWatch, settings, tokens } = this.backend;
    const token = new URLSearchParams((request.url ?? "").split("?")[1]).get("token") ?? "";
    const claims = await tokens.check(token, originOf(request, settings));
    const account = claims?.auth_level === "verified" && (await accounts.find(claims.sub));
    if (!account || account.isDisabled) {
      this.socket.close(1008, "unauthorized");
      return;
    }
    const duelSocket = new DuelSocket(account.id, this.socket, async (opponent) =>
      (await participants(database, [opponent])).get(opponent),
    );
    this.leave = await duelWatch.add(duelSocket);
    if (this.socket.readyState !== this.socket.OPEN) {
      this.leave();
      return;
    }
    this.playerId = account.id;
    await this.notePresence();
  }

  readonly fail = (error: unknown): void => {
    this.backend.log.error("duel socket failed", {}, error);
    this.socket.close(1011, "server_error");
  };

  private async notePresence(): Promise<void> {
    const { playerId, isFree } = this;
    if (!playerId || isFree === undefined) return;
    await this.backend.duels.notePresence(playerId, isFree);
  }
}

function parseHeartbeat(text: string) {
  try {
    return DuelHeartbeatSchema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
