/*
 * Keeps the tutorial progress in local storage and brings it in line with the server. A local
 * change writes two records: the cached state, which can be read at once, and a pending patch,
 * which waits for the server's confirmation. Steps and outcomes are stored first and sent
 * afterwards. `reconcileTutorialState` sends a leftover patch again, or else takes over the
 * server's state. Confirmations pass through `applyReply`, so that a late reply to a step cannot
 * undo a stored end.
 */
import { z } from "zod";
import {
  isAcknowledgedStatus,
  type ServerTutorialState,
  TUTORIAL_KEY,
  type TutorialProgress,
  TutorialProgressSchema,
  type TutorialStatus,
} from "../../../protocol/services/tutorialState";
import { fetchTutorialState, updateTutorialState } from "../../api/services/tutorialState";
import { getPersistentId } from "../../api/session/persistentId";
import { localStore } from "../../foundation/storage";

/** The player's progress in the tutorial, as stored in this browser. */
const CachedTutorialStateSchema = TutorialProgressSchema.extend({
  persistentId: z.string(),
  tutorialKey: z.string(),
  /** Whether the player has finished or skipped the tutorial, and is not asked again. */
  acknowledged: z.boolean(),
  /** Whether the server has not confirmed this state yet. */
  pending: z.boolean().optional(),
});
export type CachedTutorialState = z.infer<typeof CachedTutorialStateSchema>;

/**
 * The key contains the player's id, so players who share a browser have separate records.
 */
export function tutorialStateKey(persistentId: string, tutorialKey: string): string {
  return `quellmark.tutorial.${persistentId}.${tutorialKey}`;
}

export function tutorialPendingKey(persistentId: string, tutorialKey: string): string {
  return `${tutorialStateKey(persistentId, tutorialKey)}.pending`;
}

function readRecord<T>(key: string, schema: z.ZodType<T>): T | null {
  try {
    // A missing entry is parsed as null, which the object schemas reject. Missing entries and
    // those of a wrong shape thus both give null, and the catch does the same for text that is not
    // JSON.
    return schema.safeParse(JSON.parse(localStore.get(key) ?? "null")).data ?? null;
  } catch {
    return null;
  }
}

export function cacheTutorialState(state: CachedTutorialState): void {
  localStore.set(tutorialStateKey(state.persistentId, state.tutorialKey), JSON.stringify(state));
}

export function readCachedTutorialState(
  persistentId: string,
  key = TUTORIAL_KEY,
): CachedTutorialState | null {
  const state = readRecord(tutorialStateKey(persistentId, key), CachedTutorialStateSchema);
  // The id inside the record must match as well as the key, so a record that names another player
  // counts as absent.
  return state?.persistentId === persistentId ? state : null;
}

export function queuePendingTutorialPatch(
  persistentId: string,
  patch: TutorialProgress,
  key = TUTORIAL_KEY,
): void {
  // One key holds one patch, so a newer patch replaces an older one that was never confirmed. Only
  // the latest progress is sent again.
  localStore.set(tutorialPendingKey(persistentId, key), JSON.stringify(patch));
}

export function readPendingTutorialPatch(
  persistentId: string,
  key = TUTORIAL_KEY,
): TutorialProgress | null {
  return readRecord(tutorialPendingKey(persistentId, key), TutorialProgressSchema);
}

export function clearPendingTutorialPatch(persistentId: string, key = TUTORIAL_KEY): void {
  localStore.remove(tutorialPendingKey(persistentId, key));
}

export function recordTutorialLocally(
  status: TutorialStatus,
  currentStep: number,
  tutorialKey = TUTORIAL_KEY,
): CachedTutorialState {
  const persistentId = getPersistentId();
  const acknowledged = isAcknowledgedStatus(status);
  const state = { persistentId, tutorialKey, status, currentStep, acknowledged, pending: true };
  cacheTutorialState(state);
  queuePendingTutorialPatch(persistentId, { status, currentStep }, tutorialKey);
  return state;
}

export function applyServerTutorialState(
  persistentId: string,
  { tutorialKey, status, currentStep, acknowledged }: ServerTutorialState,
): CachedTutorialState {
  // `pending` is left out, which marks the state as confirmed by the server.
  const state: CachedTutorialState = {
    persistentId,
    tutorialKey,
    status,
    currentStep,
    acknowledged: acknowledged || isAcknowledgedStatus(status),
  };
  cacheTutorialState(state);
  return state;
}

export function hasAcknowledgedTutorial(key = TUTORIAL_KEY): boolean {
  return readCachedTutorialState(getPersistentId(), key)?.acknowledged === true;
}

/** Synchronizes the states of this browser and the server, if the server can be reached. */
export async function reconcileTutorialState(
  key = TUTORIAL_KEY,
): Promise<CachedTutorialState | null> {
  // Read once before the waiting starts, so that the reply is stored for the player whose patch
  // was sent, even if the id changes meanwhile.
  const persistentId = getPersistentId();
  const patch = readPendingTutorialPatch(persistentId, key);
  // The patch goes before the fetch, since the server may not know the progress made here. Without
  // a patch this is null, and the fetch follows directly.
  const confirmed = patch && (await updateTutorialState(key, patch));
  if (confirmed) return applyReply(persistentId, patch, confirmed, key);

  const state = await fetchTutorialState(key);
  // With the server out of reach, the cached state stands, and a queued patch remains for the next
  // call.
  if (!state) return readCachedTutorialState(persistentId, key);
  // An end known to the server outranks a queued patch: if step 2 is queued and the server says
  // "skipped", the patch is dropped. Otherwise it stays queued.
  if (isAcknowledgedStatus(state.status)) clearPendingTutorialPatch(persistentId, key);
  return applyServerTutorialState(persistentId, state);
}

/** Stores the end of the tutorial. If the server cannot be reached now, it gets the state later. */
export async function persistTutorialOutcome(
  status: "completed" | "skipped",
  step: number,
  key = TUTORIAL_KEY,
): Promise<void> {
  await record(status, step, key);
}

export async function persistTutorialStep(step: number, key = TUTORIAL_KEY): Promise<void> {
  const cached = readCachedTutorialState(getPersistentId(), key);
  // A step after the end must not store "started" over it, or the player would no longer count as
  // having finished or skipped.
  if (cached && isAcknowledgedStatus(cached.status)) return;
  await record("started", step, key);
}

async function record(status: TutorialStatus, currentStep: number, key: string): Promise<void> {
  // Stored before the request, so the progress survives a failed request or a closed page.
  recordTutorialLocally(status, currentStep, key);
  const patch = { status, currentStep };
  const confirmed = await updateTutorialState(key, patch);
  if (confirmed) applyReply(getPersistentId(), patch, confirmed, key);
}

/** The reply may be late: the player may have reached a later step or the end by now. */
function applyReply(
  persistentId: string,
  sent: TutorialProgress,
  confirmed: ServerTutorialState,
  key: string,
): CachedTutorialState {
  const queued = readPendingTutorialPatch(persistentId, key);
  // Clears the patch only if it is still the one that was sent. If step 5 was sent and the end at
  // step 6 was queued since, the reply to step 5 leaves the end in the queue for its own
  // confirmation.
  if (queued?.status === sent.status && queued.currentStep === sent.currentStep) {
    clearPendingTutorialPatch(persistentId, key);
  }
  const cached = readCachedTutorialState(persistentId, key);
  // The confirmation of a mere step does not replace a stored end. The confirmation of an end is
  // applied in any case.
  if (sent.status === "started" && cached?.acknowledged) return cached;
  return applyServerTutorialState(persistentId, confirmed);
}
