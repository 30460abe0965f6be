import type { IncomingMessage } from "node:http";
import { playerOf } from "../accounts/playerOf";
import { Refusal } from "../http/Refusal";
import { bearerTokenOf, originOf } from "../http/sender";
import type { Backend } from "./Backend";

/** The id of the account or guest that sent the request. */
export async function askingPlayer(message: IncomingMessage, backend: Backend): Promise<string> {
  const playerId = await askingPlayerIfKnown(message, backend);
  if (!playerId) throw new Refusal(401, "unauthorized", "Please sign in.");
  return playerId;
}

/** Undefined for a request without a valid token. */
export async function askingPlayerIfKnown(
  message: IncomingMessage,
  backend: Backend,
): Promise<string | undefined> {
  const token = bearerTokenOf(message);
  if (!token) return undefined;
  return (await playerOf(token, originOf(message, backend.settings), backend)) ?? undefined;
}
