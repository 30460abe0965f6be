import type { ServerConfig } from "../../../protocol/site/serverConfig";
import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { nativeHttpFetch } from "../http/nativeHttpFetch";
import { workerApiUrl } from "./serviceUrls";

/** In milliseconds. */
export const existsCheckTimeoutMs = 10_000;

export interface GameCheck {
  exists: boolean;
  /** The HTTP status. */
  status: number;
  url: string;
  slot: DeploymentSlot | null;
}

/** Asks one deployment slot whether it has the game. Null if there was no response. */
export async function checkGameExists(
  serverConfig: ServerConfig,
  gameId: string,
  slot: DeploymentSlot | null,
  signal: AbortSignal,
): Promise<GameCheck | null> {
  const url = workerApiUrl(serverConfig, gameId, `/api/game/${gameId}/exists`, slot);
  const where = `game=${gameId} slot=${slot ?? "default"}`;
  try {
    const response = await nativeHttpFetch(url, {
      headers: { "Content-Type": "application/json" },
      signal,
      timeoutMs: existsCheckTimeoutMs,
    });
    const { status } = response;
    if (status !== 200) return { exists: false, status, url, slot };
    const reply = await response.json().catch((error: unknown) => {
      if (!isAborted(error))
        console.warn(`[join-preflight] exists JSON parse failed ${where}`, error);
      return null;
    });
    return { exists: reply?.exists === true, status, url, slot };
  } catch (error) {
    if (!isAborted(error)) console.warn(`[join-preflight] exists check failed ${where}`, error);
    return null;
  }
}

/** Whether the caller has aborted the request, or its time limit has. */
function isAborted(error: unknown): boolean {
  return error instanceof DOMException;
}
