/*
 * Builds the surroundings that a match needs from its page, so that tests can run it without a
 * browser. The document, the renderer, the audio and the input are fakes, while the event bus, the
 * camera transform and the UI state use real code. The mocks are returned with the page, so a test
 * can check what the match called.
 */
import { vi } from "vitest";
import { openFakePage } from "../../../api/testing/fakePage";
import { EventBus } from "../../../foundation/EventBus";
import { TransformHandler } from "../../camera/TransformHandler";
import { createUiState } from "../../UiState";
import type { GameView } from "../../view/GameView";
import type { MatchPage } from "../MatchPage";
import { SameThreadWorker } from "./SameThreadWorker";

type EventClass<E> = abstract new (...args: never[]) => E;

/** Records all handlers that are registered. */
class WatchedEventBus extends EventBus {
  readonly handlers: unknown[] = [];

  override on<E extends object>(
    eventClass: EventClass<E>,
    handler: (event: E) => void,
    signal?: AbortSignal,
  ): void {
    // A handler whose signal is already aborted is not listed.
    if (!signal?.aborted) this.handlers.push(handler);
    super.on(eventClass, handler, signal);
  }

  override off<E extends object>(eventClass: EventClass<E>, handler: (event: E) => void): void {
    // Removes one entry per call, so a handler that was registered twice stays listed once.
    const index = this.handlers.indexOf(handler);
    if (index >= 0) this.handlers.splice(index, 1);
    super.off(eventClass, handler);
  }
}

/** A page for whole matches, without graphics and sound. Each tile is a pixel of the page. */
export function openMatchPage(...address: Parameters<typeof openFakePage>) {
  const { page: document } = openFakePage(...address);
  // The element starts at 0, 0, so positions on the page and within the element are the same.
  const rect = { left: 0, top: 0, width: 1000, height: 1000 };
  const createElement = () => ({ style: {}, getBoundingClientRect: () => rect });
  Object.assign(document, { createElement, body: { classList: { toggle: () => {} } } });
  // Has to happen before the match creates its worker. The stub stays until the test calls
  // `vi.unstubAllGlobals`.
  vi.stubGlobal("Worker", SameThreadWorker);

  const eventBus = new WatchedEventBus();
  const views: GameView[] = [];
  const renderer = {
    initialize: vi.fn(),
    tick: vi.fn(),
    flushPendingRenderTick: vi.fn(),
    scheduleCoalescedRenderTick: vi.fn(),
    destroy: vi.fn(),
  };
  const gameAudio = { onAlert: () => () => {}, processUpdate: vi.fn(), dispose: vi.fn() };
  const voice = { attachToGame: vi.fn(), tryAutoEnableVoice: vi.fn(), teardown: vi.fn() };
  const page = {
    prepareRenderer: async () => (canvas, game, bus, signal) => {
      // Gives the test access to the view that the match creates itself. Each call adds one entry.
      views.push(game);
      const transformHandler = new TransformHandler(game, bus, canvas, signal);
      transformHandler.override();
      // The spread copies references to the mocks, so calls by the match are visible on the
      // returned `renderer`.
      return { ...renderer, transformHandler, uiState: createUiState() };
    },
    createInput: () => ({ initialize: vi.fn(), destroy: vi.fn() }),
    soundManager: {
      playBackgroundMusic: vi.fn(),
      stopBackgroundMusic: vi.fn(),
      stopAllEffects: vi.fn(),
      suspendForBackground: vi.fn(),
      resumeFromBackground: vi.fn(),
      isSuspended: () => false,
    },
    createGameAudio: () => gameAudio,
    createVoice: () => voice,
    showErrorModal: vi.fn(),
    showGameStartError: vi.fn(),
  } satisfies MatchPage;
  return { document, eventBus, page, renderer, voice, gameAudio, views };
}
