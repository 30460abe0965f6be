import type { IncomingMessage } from "node:http";
import { playerOf } from "../accounts/playerOf";
import { Refusal } from "../http/Refusal";
import { bearerTokenOf, originOf } from "../http/sender";
import type { Backend } from "./Backend";

/** The id of the player that asks, who may be a guest. */
export async function askingPlayer(message: IncomingMessage, backend: Backend): Promise<string> {
  const playerId = await askingPlayerIfKnown(message, backend);
  if (!playerId) throw new Refusal(401, "unauthorized", "Please sign in.");
  return playerId;
}

/** For services that answer strangers, too. */
export async function askingPlayerIfKnown(
  message: IncomingMessage,
  backend: Backend,
): Promise<string | undefined> {
  const token = bearerTokenOf(message);
  if (!token) return undefined;
  return (await playerOf(token, originOf(message, backend.settings), backend)) ?? undefined;
}
