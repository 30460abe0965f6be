/*
 * Tests how the progress in the browser and on the server are brought together. The fake server
 * parks each update in `replies` until a test releases it, with true for a confirmation and false
 * for a server out of reach, so a test decides when each reply arrives. `onServer` holds what a
 * fetch returns, by default false.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type {
  ServerTutorialState,
  TutorialProgress,
} from "../../../protocol/services/tutorialState";
import { openFakePage } from "../../api/testing/fakePage";

const replies: ((isReached: boolean) => void)[] = [];
const onServer = vi.fn<() => ServerTutorialState | false>();

// Vitest hoists this call above the constants. That works because the mocked functions read them
// only when called.
vi.mock("../../api/services/tutorialState", () => ({
  fetchTutorialState: async () => onServer(),
  updateTutorialState: (tutorialKey: string, progress: TutorialProgress) =>
    new Promise((resolve) => {
      // `acknowledged` is false even for a completed tutorial, so the client has to derive it from
      // the status.
      const confirmed = { tutorialKey, ...progress, acknowledged: false };
      replies.push((isReached) => resolve(isReached && confirmed));
    }),
}));

beforeEach(() => {
  openFakePage();
  replies.length = 0;
  onServer.mockReturnValue(false);
});

it("keeps the end of the tutorial when the server answers late to an earlier step", async () => {
  const state = await import("./tutorialState");
  const { getPersistentId } = await import("../../api/session/persistentId");
  const pending = () => state.readPendingTutorialPatch(getPersistentId());
  const step = state.persistTutorialStep(5);
  const end = state.persistTutorialOutcome("completed", 6);
  // The reply to step 5 arrives when the end at step 6 is already stored and queued, and must
  // change neither.
  replies[0](true);
  await step;
  expect(state.hasAcknowledgedTutorial()).toBe(true);
  expect(pending()).toEqual({ status: "completed", currentStep: 6 });
  // The end stays queued after this failure, so reconciling sends it again as the third update.
  replies[1](false);
  await end;

  // The server knows only the step until it receives the end.
  const reconciled = state.reconcileTutorialState();
  replies[2](true);
  expect(await reconciled).toMatchObject({ status: "completed", acknowledged: true });
  expect(pending()).toBeNull();
  // The tutorial has ended, so this returns without an update and the count stays at 3.
  await state.persistTutorialStep(0);
  expect(replies).toHaveLength(3);
});

it("takes over the state of the server if the server can be reached", async () => {
  const state = await import("./tutorialState");
  const id = state.recordTutorialLocally("started", 2).persistentId;
  const reconcile = () => {
    const done = state.reconcileTutorialState();
    // Reconciling runs without a pause up to its update, so the reply to release is already the
    // last in the list.
    replies.at(-1)?.(false);
    return done;
  };
  expect(await reconcile()).toMatchObject({ currentStep: 2, pending: true });
  const skipped = { tutorialKey: "core_v1", status: "skipped", currentStep: 0 } as const;
  onServer.mockReturnValue({ ...skipped, acknowledged: false });
  expect(await reconcile()).toMatchObject({ status: "skipped", acknowledged: true });
  expect(state.readPendingTutorialPatch(id)).toBeNull();

  localStorage.setItem(state.tutorialStateKey(id, "core_v1"), '{"persistentId":"other"}');
  expect(state.readCachedTutorialState(id)).toBeNull();
});
