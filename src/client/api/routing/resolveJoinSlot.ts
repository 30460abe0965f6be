/*
 * Before a join, settles on one deployment slot for a lobby and turns each outcome into a
 * `JoinSlot` value. A first candidate is chosen from what is known about slots, the server is
 * asked whether the game exists there, and a hit pins that slot to the game. Errors and aborts
 * both end in the catch block, where they become reasons.
 */
import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import { isAppMode, runtimeDeploymentSlot } from "../../foundation/page/runtimeConfig";
import { loadServerConfig } from "../config/loadServerConfig";
import { checkGameExists } from "./checkGameExists";
import { getActiveDeploymentSlot, resolveDeploymentSlot } from "./deploymentSlot";
import { pinGameSessionSlot } from "./gameSessionPins";

export type JoinSlot =
  | { ok: true; slot: DeploymentSlot; exists: true }
  | { ok: false; reason: "cancelled" | "routing_unavailable" | "network" | "game_missing" };

/** Finds the deployment slot that has the lobby, before the player joins. Never throws. */
export async function resolveJoinSlot(
  gameId: string,
  signal: AbortSignal,
  { allowAlternateAfterMisses = false } = {},
): Promise<JoinSlot> {
  try {
    signal.throwIfAborted();
    const active = await getActiveDeploymentSlot(signal);
    signal.throwIfAborted();
    // The page's own slot is the last resort, and the phone app skips it, so there the result can
    // be "routing_unavailable".
    const slot =
      active ?? resolveDeploymentSlot() ?? (isAppMode() ? null : runtimeDeploymentSlot());
    if (!slot) return { ok: false, reason: "routing_unavailable" };

    const serverConfig = await loadServerConfig();
    const checkSlot = async (candidate: DeploymentSlot) => {
      const check = await checkGameExists(serverConfig, gameId, candidate, signal);
      // Without this, a check that ends after an abort could still pin a slot.
      signal.throwIfAborted();
      return check;
    };
    const pinSlot = (slot: DeploymentSlot): JoinSlot => {
      pinGameSessionSlot(gameId, slot, false);
      return { ok: true, slot, exists: true };
    };
    const firstCheck = await checkSlot(slot);
    if (firstCheck?.exists) return pinSlot(slot);
    if (allowAlternateAfterMisses) {
      // If "blue" was asked first, this asks "green", even when the first check gave no answer.
      const otherSlot = slot === "blue" ? "green" : "blue";
      if ((await checkSlot(otherSlot))?.exists) return pinSlot(otherSlot);
    }
    // Only the first check decides about the reason, because the other slot may not exist.
    return { ok: false, reason: firstCheck ? "game_missing" : "network" };
  } catch (error) {
    // Looks at the signal and not at the error, so whatever was thrown after an abort counts as
    // "cancelled".
    if (signal.aborted) return { ok: false, reason: "cancelled" };
    console.warn("[join-preflight] no server configuration", error);
    return { ok: false, reason: "network" };
  }
}
