import type { IncomingMessage } from "node:http";
import { ipAddressOf } from "../../http/sender";
import type { Backend } from "../Backend";

/**
 * The account or IP address whose share of the archive a record uses. Accounts have their own
 * shares, so that neighbours on the same IP address cannot cost them a victory.
 */
export async function archiveOwner(
  playerId: string | undefined,
  request: IncomingMessage,
  { accounts, settings }: Backend,
): Promise<string> {
  const account = playerId && (await accounts.find(playerId));
  return account ? account.id : ipAddressOf(request, settings);
}
