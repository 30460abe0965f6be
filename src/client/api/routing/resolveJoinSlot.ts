import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { isAppMode, runtimeDeploymentSlot } from "../../foundation/page/runtimeConfig";
import { loadServerConfig } from "../config/loadServerConfig";
import { checkGameExists } from "./checkGameExists";
import { getActiveDeploymentSlot, resolveDeploymentSlot } from "./deploymentSlot";
import { pinGameSessionSlot } from "./gameSessionPins";

export type JoinSlot =
  | { ok: true; slot: DeploymentSlot; exists: true }
  | { ok: false; reason: "cancelled" | "routing_unavailable" | "network" | "game_missing" };

/** Finds the slot that has a lobby, before the player is sent there. Never fails. */
export async function resolveJoinSlot(
  gameId: string,
  signal: AbortSignal,
  { allowAlternateAfterMisses = false } = {},
): Promise<JoinSlot> {
  try {
    signal.throwIfAborted();
    const active = await getActiveDeploymentSlot(signal);
    signal.throwIfAborted();
    const slot =
      active ?? resolveDeploymentSlot() ?? (isAppMode() ? null : runtimeDeploymentSlot());
    if (!slot) return { ok: false, reason: "routing_unavailable" };

    const serverConfig = await loadServerConfig();
    const ask = async (candidate: DeploymentSlot) => {
      const check = await checkGameExists(serverConfig, gameId, candidate, signal);
      signal.throwIfAborted();
      return check;
    };
    const found = (where: DeploymentSlot): JoinSlot => {
      pinGameSessionSlot(gameId, where, false);
      return { ok: true, slot: where, exists: true };
    };
    const first = await ask(slot);
    if (first?.exists) return found(slot);
    if (allowAlternateAfterMisses) {
      const other = slot === "blue" ? "green" : "blue";
      if ((await ask(other))?.exists) return found(other);
    }
    // What the first slot said counts: the other one may not be there at all.
    return { ok: false, reason: first ? "game_missing" : "network" };
  } catch (error) {
    if (signal.aborted) return { ok: false, reason: "cancelled" };
    console.warn("[join-preflight] no server configuration", error);
    return { ok: false, reason: "network" };
  }
}
