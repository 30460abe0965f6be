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

/** Asks one slot for a game. Null when no answer came. */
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
      if (!isCut(error)) console.warn(`[join-preflight] exists JSON parse failed ${where}`, error);
      return null;
    });
    return { exists: reply?.exists === true, status, url, slot };
  } catch (error) {
    if (!isCut(error)) console.warn(`[join-preflight] exists check failed ${where}`, error);
    return null;
  }
}

/** By the caller, or because it took too long. */
function isCut(error: unknown): boolean {
  return error instanceof DOMException;
}
