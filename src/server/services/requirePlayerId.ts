import type { IncomingMessage } from "node:http";
import { playerOf } from "../accounts/playerOf";
import { HttpError } from "../http/HttpError";
import { bearerTokenOf, originOf } from "../http/sender";
import type { Backend } from "./Backend";

/** The id of the account or guest that sent the request. Throws for an invalid token. */
export async function requirePlayerId(message: IncomingMessage, backend: Backend): Promise<string> {
  const playerId = await findPlayerId(message, backend);
  if (!playerId) throw new HttpError(401, "unauthorized", "Please sign in.");
  return playerId;
}

/** Undefined for a request without a valid token. */
export async function findPlayerId(
  message: IncomingMessage,
  backend: Backend,
): Promise<string | undefined> {
  const token = bearerTokenOf(message);
  if (!token) return undefined;
  return (await playerOf(token, originOf(message, backend.settings), backend)) ?? undefined;
}
