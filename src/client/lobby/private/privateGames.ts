/*
 * Asks the game server to create or start a private lobby. Both requests share one helper, which
 * gathers the server configuration, the player's token and the deployment slot before it posts.
 * They differ in how they fail: creating throws, so that the caller can tell the reasons apart,
 * while starting logs the problem and returns false.
 */
import { z } from "zod";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import { nativeHttpFetch } from "../../api/http/nativeHttpFetch";
import { getActiveDeploymentSlot } from "../../api/routing/deploymentSlot";
import { getGameSessionSlot } from "../../api/routing/gameSessionPins";
import { workerApiUrl } from "../../api/routing/serviceUrls";
import { getGameJoinToken } from "../../api/session/gameTokens";

const CreatedGameSchema = z.object({ gameID: z.string() });

/** Long, because on a slow connection the pictures of the maps delay the request. */
const requestTimeoutMs = 30_000;

/** Creates a lobby that only this player can change and start. */
export async function createPrivateGame(gameID: string): Promise<{ gameID: string }> {
  // Outside the try block, so a request that fails without a response rejects without the log
  // entry below.
  const response = await requestGameServer("create_game", gameID);
  try {
    if (response.status === 401) throw new Error("JWT required");
    if (!response.ok) {
      const text = await response.text();
      console.error("Server error response:", text);
      // The server can also refuse the token with status 400. Both cases end in the same message
      // as a 401, so callers need to know only one.
      const isUnknownPlayer = response.status === 400 && text.includes("Invalid creator token");
      throw new Error(isUnknownPlayer ? "JWT required" : `HTTP error! status: ${response.status}`);
    }
    const created = CreatedGameSchema.parse(await response.json());
    console.log("Success:", created);
    return created;
  } catch (error) {
    console.error("Error creating lobby:", error);
    throw error;
  }
}

/** Returns whether the server has accepted the start. */
export async function startPrivateGame(gameID: string): Promise<boolean> {
  try {
    // The await inside the try block is needed: without it, a rejected request would bypass the
    // catch and reach the caller.
    return (await requestGameServer("start_game", gameID)).ok;
  } catch (error) {
    console.warn("The lobby could not be started:", error);
    return false;
  }
}

async function requestGameServer(
  action: "create_game" | "start_game",
  gameID: string,
): Promise<Response> {
  const serverConfig = await loadServerConfig();
  const token = await getGameJoinToken();
  // A slot already pinned to this game goes first, so its requests keep going to the same
  // deployment. The active slot is looked up only if there is none.
  const slot = getGameSessionSlot(gameID) ?? (await getActiveDeploymentSlot());
  return nativeHttpFetch(workerApiUrl(serverConfig, gameID, `/api/${action}/${gameID}`, slot), {
    method: "POST",
    headers: { "Content-Type": "application/json", Authorization: `Bearer ${token}` },
    body: "{}",
    timeoutMs: requestTimeoutMs,
  });
}
