/*
 * Loads the active events and pages of an event's leaderboard. Both requests carry the session's
 * authorization header, and both give false on failure.
 */
import {
  type ActiveEventsResponse,
  ActiveEventsResponseSchema,
  type EventLeaderboardResponse,
  EventLeaderboardResponseSchema,
} from "../../../protocol/services/events";
import { apiFetch } from "../http/apiFetch";
import { getAuthHeader } from "../session/session";
import { askOrFalse, feedWording } from "./ask";

export function fetchActiveEvent(): Promise<ActiveEventsResponse | false> {
  return askOrFalse(
    "[events] GET /events/active",
    ActiveEventsResponseSchema,
    () => fetchWithOptionalSession("/events/active"),
    feedWording,
  );
}

export function fetchEventLeaderboard(
  eventId: string,
  offset = 0,
  limit = 50,
): Promise<EventLeaderboardResponse | false> {
  // The defaults ask for the first 50 entries, and an offset of 50 continues after them.
  const path = `/events/${encodeURIComponent(eventId)}/leaderboard?offset=${offset}&limit=${limit}`;
  return askOrFalse(
    "[events] GET leaderboard",
    EventLeaderboardResponseSchema,
    () => fetchWithOptionalSession(path),
    feedWording,
  );
}

/** The response contains the player's rank if the player has a session. */
async function fetchWithOptionalSession(path: string): Promise<Response> {
  // The header is awaited inside the request callback, so an error while getting it also ends as
  // false and doesn't reach the caller.
  return apiFetch(path, { headers: { Authorization: await getAuthHeader() } });
}
