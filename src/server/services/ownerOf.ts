import type { IncomingMessage } from "node:http";
import { ipAddressOf } from "../http/sender";
import type { Backend } from "./Backend";

/**
 * Whose share the player uses of what can run out: the id of the account, or for guests their IP
 * address. So strangers on the same IP address cannot use up what belongs to an account.
 */
export async function ownerOf(
  playerId: string | undefined,
  request: IncomingMessage,
  { accounts, settings }: Backend,
): Promise<string> {
  const account = playerId && (await accounts.find(playerId));
  return account ? account.id : ipAddressOf(request, settings);
}
