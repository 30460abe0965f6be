import type { EventBus } from "../../foundation/EventBus";
import { acquireScreenWakeLock, releaseScreenWakeLock } from "../../session/device/screenWakeLock";
import { LobbyInfoEvent } from "../../session/match/LobbyInfoEvent";

/** Passes on updates of the lobby and keeps the screen on, until the page aborts the result. */
export function attendLobby(
  page: string,
  eventBus: EventBus | undefined,
  onUpdate: (update: LobbyInfoEvent) => void,
): AbortController {
  const attendance = new AbortController();
  const { signal } = attendance;
  void acquireScreenWakeLock();
  signal.addEventListener("abort", releaseScreenWakeLock);
  if (eventBus) eventBus.on(LobbyInfoEvent, onUpdate, signal);
  else console.warn(`${page}: eventBus not set, cannot subscribe to lobby updates`);
  return attendance;
}
