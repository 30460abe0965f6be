import type { IncomingMessage } from "node:http";
import { ipAddressOf } from "../http/sender";
import type { Backend } from "./Backend";

/**
 * The owner whose limits the player uses up: the account, by its id, or all guests of the player's
 * IP address. So guests cannot use up the limits of an account on the same IP address.
 */
export async function ownerOf(
  playerId: string | undefined,
  request: IncomingMessage,
  { accounts, settings }: Backend,
): Promise<string> {
  const account = playerId && (await accounts.find(playerId));
  return account ? account.id : ipAddressOf(request, settings);
}
