import { isDeviceOnline } from "../device/appNetworkState";
import { notifyAppForeground } from "../overlay/activeGameSession";
import { type RecoveryResult, recoverConnectivity } from "./recoverConnectivity";

/** `scheduleRecovery` waits this long after the last call, but at most two seconds in total. */
const RECOVERY_DEBOUNCE_MS = 500;
const RECOVERY_MAX_WAIT_MS = 2000;
const RECOVERY_RETRY_DELAYS_MS = [2000, 5000, 10_000, 20_000];

type Timer = ReturnType<typeof setTimeout>;

let runInFlight: Promise<RecoveryResult> | null = null;
let debounceTimer: Timer | null = null;
let firstCallAt = 0;
/** After an offline phase, the next recovery is urgent, because the player waits for it. */
let hasBeenOffline = false;
let retryTimer: Timer | null = null;
let retryIndex = 0;

/** Recovers immediately. Calls during a run share its result. */
export function requestRecovery(): Promise<RecoveryResult> {
  runInFlight ??= recover().finally(() => {
    runInFlight = null;
  });
  return runInFlight;
}

async function recover(): Promise<RecoveryResult> {
  const result = await recoverConnectivity();
  if (result.configOk && result.sessionOk) {
    cancelRecoveryRetry();
    hasBeenOffline = false;
  } else {
    scheduleRecoveryRetry();
  }
  return result;
}

/** Recovers soon. Several calls within a short time cause only one run. */
export function scheduleRecovery(): void {
  const now = Date.now();
  const isFirst = debounceTimer === null;
  const isUrgent = hasBeenOffline && isFirst;
  if (debounceTimer !== null) clearTimeout(debounceTimer);
  if (isFirst) firstCallAt = now;
  const maxWait = Math.max(0, firstCallAt + RECOVERY_MAX_WAIT_MS - now);
  const delay = isUrgent ? 0 : Math.min(RECOVERY_DEBOUNCE_MS, maxWait);
  debounceTimer = setTimeout(() => {
    debounceTimer = null;
    hasBeenOffline = false;
    void requestRecovery();
  }, delay);
}

export function markOffline(): void {
  hasBeenOffline = true;
}

function scheduleRecoveryRetry(): void {
  const delay = RECOVERY_RETRY_DELAYS_MS[retryIndex];
  if (delay === undefined || retryTimer !== null || !canRetryRecovery()) return;
  retryIndex++;
  retryTimer = setTimeout(() => {
    retryTimer = null;
    // If the run fails, it schedules the next retry itself.
    void requestRecovery();
  }, delay);
}

function cancelRecoveryRetry(): void {
  if (retryTimer !== null) clearTimeout(retryTimer);
  retryTimer = null;
  retryIndex = 0;
}

/** A hidden page needs no retries, and without a network they would fail. */
function canRetryRecovery(): boolean {
  return document.visibilityState === "visible" && isDeviceOnline();
}

/** Restores the session first, because a match needs it to continue. */
export async function recoverOnForeground(): Promise<void> {
  await requestRecovery();
  notifyAppForeground();
}
