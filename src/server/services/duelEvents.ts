/*
 * Keeps a socket open to each verified player for news about duels, and notes from its heartbeats
 * whether the player is free for one. The handlers are attached before the token is checked, so a
 * heartbeat or a close during the check is remembered in isInGame or isGone and dealt with
 * afterwards.
 */
import { z } from "zod";
import { participants } from "../boards/participants";
import { DuelLine } from "../duels/DuelLine";
import type { Sockets } from "../http/Sockets";
import { originOf } from "../http/sender";
import type { Backend } from "./Backend";

const HeartbeatSchema = z.object({ type: z.literal("heartbeat"), inGame: z.boolean() });

/** The address holds a token, so nobody may write it down. */
export function addDuelEvents(sockets: Sockets, backend: Backend): void {
  const { database, duels, duelWatch, log, settings, tokens, accounts } = backend;

  sockets.on(/^\/duels\/events$/, async (socket, message) => {
    let playerId: string | undefined;
    let isGone = false;
    let leave = () => {};
    const fail = (error: unknown) => {
      log.error("duel line failed", {}, error);
      socket.close(1011, "server_error");
    };
    socket.on("message", (data) => {
      const heartbeat = parseHeartbeat(String(data));
      if (!heartbeat) return;
      isInGame = heartbeat.inGame;
      if (playerId) duels.notePresence(playerId, !isInGame).catch(fail);
    });
    socket.on("close", () => {
      isGone = true;
      leave();
      // A player may have several pages open. Presence ends only when no other line is left, so
      // leave has to run before this question.
      if (playerId && !duelWatch.hears(playerId)) duels.notePresence(playerId, false).catch(fail);
    });
    // It can come before the token has been checked.
    let isInGame: boolean | undefined;
    try {
      const token = new URLSearchParams((message.url ?? "").split("?")[1]).get("token") ?? "";
      const claims = await tokens.check(token, originOf(message, settings));
      const account = claims?.auth_level === "verified" && (await accounts.find(claims.sub));
      if (!account || account.isDisabled) {
        socket.close(1008, "unauthorized");
        return;
      }
      const { id } = account;
      const line = new DuelLine(id, socket, async (other) =>
        (await participants(database, [other])).get(other),
      );
      leave = await duelWatch.add(line);
      // If the socket closed during the awaits above, its handler called the empty leave. The line
      // has to be removed here, or it would stay in duelWatch.
      if (isGone) {
        leave();
        return;
      }
      playerId = id;
      // Applies a heartbeat that came before playerId was known.
      if (isInGame !== undefined) await duels.notePresence(id, !isInGame);
    } catch (error) {
      fail(error);
    }
  });
}

function parseHeartbeat(text: string) {
  try {
    return HeartbeatSchema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
