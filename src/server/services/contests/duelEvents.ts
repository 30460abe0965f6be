import { randomUUID } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import { DuelHeartbeatSchema } from "../../../protocol/services/duelEvents";
import { participants } from "../../boards/participants";
import { DuelSocket } from "../../duels/DuelSocket";
import type { Client } from "../../http/Client";
import { restartCode, type Sockets } from "../../http/Sockets";
import { originOf } from "../../http/sender";
import { Allowance } from "../../sharing/Allowance";
import type { Backend } from "../Backend";

/** A page sends a heartbeat every 15 s, and when its state changes. */
const maxHeartbeatsInSecond = 10;

/** Players receive changes of their duels here, and report whether they are available. */
export function addDuelEvents(sockets: Sockets, backend: Backend): void {
  sockets.on(/^\/duels\/events$/, (socket, request, client) => {
    const handler = new DuelSocketHandler(socket, client, backend);
    client
      .ask(() => handler.open(request))
      .then(() => handler.save())
      .catch(handler.fail);
    return (text) => handler.receive(text);
  });
}

class DuelSocketHandler {
  private readonly pageId = randomUUID();
  private playerId?: string;
  /** Saves the page's state. The first heartbeat can arrive before the token is checked. */
  private nextWrite?: (playerId: string) => Promise<void>;
  private isSaving = false;
  private leave = () => {};
  private readonly allowance = new Allowance(maxHeartbeatsInSecond);

  constructor(
    private readonly socket: WebSocket,
    private readonly client: Client,
    private readonly backend: Backend,
  ) {
    socket.on("close", (code) => {
      this.leave();
      // After a restart of the server, the player reconnects at once.
      if (code === restartCode) return;
      this.nextWrite = (playerId) => this.removePage(playerId);
      this.save().catch(this.fail);
    });
  }

  receive(text: string): void {
    if (!this.allowance.spend()) return;
    const heartbeat = parseHeartbeat(text);
    if (!heartbeat) return;
    const { duels } = this.backend;
    this.nextWrite = (playerId) => duels.savePage(playerId, this.pageId, heartbeat.inGame);
    this.save().catch(this.fail);
  }

  /** The request's URL contains the player's token and must not be logged. */
  async open(request: IncomingMessage): Promise<void> {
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
    this.client.isInUse = () => this.backend.duelWatch.isNotified(duelSocket);
  }

  private async removePage(playerId: string): Promise<void> {
    const { duels } = this.backend;
    await duels.removePage(playerId, this.pageId);
    // A player who has left the result would lose the stake when the opponent agrees to a rematch.
    if (await duels.isInMatch(playerId)) return;
    for (const duel of await duels.openOf(playerId)) await duels.withdrawRematch(duel, playerId);
  }

  readonly fail = (error: unknown): void => {
    this.backend.log.error("duel socket failed", {}, error);
    this.socket.close(1011, "server_error");
  };

  /** Of the states that the page reports during a write, only the last one is saved. */
  async save(): Promise<void> {
    const { playerId, nextWrite } = this;
    if (!playerId || !nextWrite || this.isSaving) return;
    this.nextWrite = undefined;
    this.isSaving = true;
    await this.client
      .ask(() => nextWrite(playerId))
      .finally(() => {
        this.isSaving = false;
      });
    await this.save();
  }
}

function parseHeartbeat(text: string) {
  try {
    return DuelHeartbeatSchema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
