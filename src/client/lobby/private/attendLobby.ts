import type { EventBus } from "../../foundation/EventBus";
import { acquireScreenWakeLock, releaseScreenWakeLock } from "../../session/device/screenWakeLock";
import { LobbyInfoEvent } from "../../session/match/LobbyInfoEvent";

/** Until the page is done with it, the news of the lobby come in, and the screen stays on. */
export function attendLobby(
  page: string,
  eventBus: EventBus | undefined,
  hear: (news: LobbyInfoEvent) => void,
): AbortController {
  const attendance = new AbortController();
  const { signal } = attendance;
  void acquireScreenWakeLock();
  signal.addEventListener("abort", releaseScreenWakeLock);
  if (eventBus) eventBus.on(LobbyInfoEvent, hear, signal);
  else console.warn(`${page}: eventBus not set, cannot subscribe to lobby updates`);
  return attendance;
}
