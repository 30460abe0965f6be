import type { DeploymentSlot } from "../../../protocol/site/serverEnv";
import {
  isAppMode,
  runtimeDeploymentSlot,
  toDeploymentSlot,
} from "../../foundation/page/runtimeConfig";
import { readCookie, writeCookie } from "../../foundation/storage";
import { siteOrigin } from "../config/siteOrigin";
import { nativeHttpFetch } from "../http/nativeHttpFetch";

const maxCacheAgeMs = 30_000;
const cookieName = "dw_slot";
const cookieMaxAgeSeconds = 172_800;

let lastAnswer: { slot: DeploymentSlot; at: number } | null = null;

/** The slot for new games, or null if the site can't be reached. */
export async function fetchActiveDeploymentSlot(
  signal?: AbortSignal,
  { bypassCache = false } = {},
): Promise<DeploymentSlot | null> {
  if (typeof document === "undefined") return null;
  const cached = cachedActiveDeploymentSlot();
  if (cached && !bypassCache) return cached;
  try {
    const response = await nativeHttpFetch(`${siteOrigin()}/api/active-deployment-slot`, {
      headers: { Accept: "application/json" },
      cache: "no-store",
      signal,
      timeoutMs: 5000,
    });
    const reply = response.ok ? await response.json() : null;
    const slot = toDeploymentSlot(reply?.activeDeploymentSlot);
    if (slot) lastAnswer = { slot, at: Date.now() };
  } catch {
    // The cached answer is used.
  }
  return cachedActiveDeploymentSlot();
}

export async function getActiveDeploymentSlot(
  signal?: AbortSignal,
): Promise<DeploymentSlot | null> {
  return fetchActiveDeploymentSlot(signal);
}

export function cachedActiveDeploymentSlot(): DeploymentSlot | null {
  return lastAnswer && Date.now() - lastAnswer.at < maxCacheAgeMs ? lastAnswer.slot : null;
}

/** The last known active slot, regardless of its age. */
export function lastActiveDeploymentSlot(): DeploymentSlot | null {
  return lastAnswer?.slot ?? null;
}

/** The slot for a request: the given one, or else the most likely one. */
export function resolveDeploymentSlot(slot?: DeploymentSlot | null): DeploymentSlot | null {
  const known = toDeploymentSlot(slot) ?? cachedActiveDeploymentSlot();
  if (known) return known;
  return isAppMode() ? (lastActiveDeploymentSlot() ?? readSlotCookie()) : runtimeDeploymentSlot();
}

/** The site's router sends this browser to the slot in the cookie. */
export function readSlotCookie(): DeploymentSlot | null {
  return toDeploymentSlot(readCookie(cookieName));
}

export function writeSlotCookie(slot: DeploymentSlot): void {
  writeCookie(cookieName, slot, cookieMaxAgeSeconds);
}
