import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import {
  isAppMode,
  runtimeActiveDeploymentSlot,
  runtimeDeploymentSlot,
} from "../../foundation/page/runtimeConfig";
import { readCookie, tabStore, writeCookie } from "../../foundation/storage";
import { fetchActiveDeploymentSlot, readSlotCookie, writeSlotCookie } from "./deploymentSlot";
import { hasActiveGameSessionPin } from "./gameSessionPins";

/**
 * While a switch is under way, this marks that the page has been reloaded for it:
 * "to:" and the new slot. One reload for each switch.
 */
const markerName = "dw_slot_browsing_sync";
const markerSeconds = 120;

/** Moves the page to the active slot when it starts, unless a game waits for its player. */
export async function syncDeploymentSlotOnBoot(): Promise<void> {
  const active = await slotToFollow();
  if (!active) return;
  const hasJustReloaded = readMarker() !== null;
  writeSlotCookie(active);
  if (hasJustReloaded || !isOnOtherSlot(active)) clearSlotBrowsingSync();
  else reloadOnto(active);
}

/** Catches up with a switch that happened during a game. */
export async function syncDeploymentSlotAfterGame(): Promise<void> {
  const active = await slotToFollow();
  if (!active) return;
  writeSlotCookie(active);
  if (!isOnOtherSlot(active)) clearSlotBrowsingSync();
  else if (readMarker() !== `to:${active}`) reloadOnto(active);
}

async function slotToFollow(): Promise<DeploymentSlot | null> {
  if (typeof document === "undefined" || hasActiveGameSessionPin()) return null;
  return (await fetchActiveDeploymentSlot()) ?? runtimeActiveDeploymentSlot();
}

/** The phone app brings its page along. */
function isOnOtherSlot(active: DeploymentSlot): boolean {
  const served = isAppMode() ? null : runtimeDeploymentSlot();
  return served !== null && served !== active;
}

function reloadOnto(slot: DeploymentSlot): void {
  // Without cookies the router would send the page back to where it is, again and again.
  if (readSlotCookie() !== slot) return;
  tabStore.set(markerName, `to:${slot}`);
  writeCookie(markerName, `to:${slot}`, markerSeconds);
  location.reload();
}

function readMarker(): string | null {
  const markers = [tabStore.get(markerName), readCookie(markerName)];
  return markers.find((marker) => marker === "to:blue" || marker === "to:green") ?? null;
}

export function clearSlotBrowsingSync(): void {
  tabStore.remove(markerName);
  writeCookie(markerName, "", 0);
}
