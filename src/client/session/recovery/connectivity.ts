import { isDeviceOnline } from "../device/appNetworkState";
import { notifyAppForeground } from "../overlay/activeGameSession";
import { type RecoveryResult, recoverConnectivity } from "./recoverConnectivity";

/** A burst of notices costs one run, this long after the last and at most so long after the first. */
const RECOVERY_DEBOUNCE_MS = 500;
const RECOVERY_MAX_WAIT_MS = 2000;
const RECOVERY_RETRY_DELAYS_MS = [2000, 5000, 10_000, 20_000];

type Timer = ReturnType<typeof setTimeout>;

let runInFlight: Promise<RecoveryResult> | null = null;
let debounceTimer: Timer | null = null;
let burstStart = 0;
/** The next notice is the one that the player waits for. */
let hasBeenOffline = false;
let retryTimer: Timer | null = null;
let retryIndex = 0;

/** Recovers now. Whoever asks during a run shares it. */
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

/** Recovers soon, for those who only noticed something. */
export function scheduleRecovery(): void {
  const now = Date.now();
  const isFirst = debounceTimer === null;
  const isUrgent = hasBeenOffline && isFirst;
  if (debounceTimer !== null) clearTimeout(debounceTimer);
  if (isFirst) burstStart = now;
  const maxWait = Math.max(0, burstStart + RECOVERY_MAX_WAIT_MS - now);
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
    // A run that fails asks for the next retry itself.
    void requestRecovery();
  }, delay);
}

function cancelRecoveryRetry(): void {
  if (retryTimer !== null) clearTimeout(retryTimer);
  retryTimer = null;
  retryIndex = 0;
}

/** Nobody looks at a hidden page, and without a network there is nothing to try. */
function canRetryRecovery(): boolean {
  return document.visibilityState === "visible" && isDeviceOnline();
}

/** A match that was paused goes on once its player has a session again. */
export async function recoverOnForeground(): Promise<void> {
  await requestRecovery();
  notifyAppForeground();
}
