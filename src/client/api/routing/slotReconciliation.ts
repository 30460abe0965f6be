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
 * Set when the page is reloaded because the active slot has changed, so that the page is reloaded
 * only once for each change. The value is "to:" and the new slot.
 */
const markerName = "dw_slot_browsing_sync";
const markerMaxAgeSeconds = 120;

/** Reloads a starting page from the active slot, unless the player has a game to rejoin. */
export async function syncDeploymentSlotOnBoot(): Promise<void> {
  const active = await slotToFollow();
  if (!active) return;
  const hasJustReloaded = readMarker() !== null;
  writeSlotCookie(active);
  if (hasJustReloaded || !isOnOtherSlot(active)) clearSlotBrowsingSync();
  else reloadFrom(active);
}

/** Reloads the page if the active slot has changed during a game. */
export async function syncDeploymentSlotAfterGame(): Promise<void> {
  const active = await slotToFollow();
  if (!active) return;
  writeSlotCookie(active);
  if (!isOnOtherSlot(active)) clearSlotBrowsingSync();
  else if (readMarker() !== `to:${active}`) reloadFrom(active);
}

async function slotToFollow(): Promise<DeploymentSlot | null> {
  if (typeof document === "undefined" || hasActiveGameSessionPin()) return null;
  return (await fetchActiveDeploymentSlot()) ?? runtimeActiveDeploymentSlot();
}

/** Always false in the phone app, which contains its own page. */
function isOnOtherSlot(active: DeploymentSlot): boolean {
  const served = isAppMode() ? null : runtimeDeploymentSlot();
  return served !== null && served !== active;
}

function reloadFrom(slot: DeploymentSlot): void {
  // Without cookies the router would choose the old slot, and the page would reload forever.
  if (readSlotCookie() !== slot) return;
  tabStore.set(markerName, `to:${slot}`);
  writeCookie(markerName, `to:${slot}`, markerMaxAgeSeconds);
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
