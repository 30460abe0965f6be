/*
 * Reads and changes the tutorial progress that the server keeps for a key. Both calls return the
 * checked state from the reply, or false on failure.
 */
import {
  type ServerTutorialState,
  ServerTutorialStateSchema,
} from "../../../protocol/services/tutorialState";
import { jsonBody } from "../http/apiFetch";
import { authFetch, authPatch } from "../session/authFetch";
import { askOrFalse, feedWording } from "./ask";

export function fetchTutorialState(key: string): Promise<ServerTutorialState | false> {
  return askOrFalse(
    "[tutorial] GET",
    ServerTutorialStateSchema,
    () => authFetch(tutorialPath(key)),
    feedWording,
  );
}

export function updateTutorialState(
  key: string,
  change: Partial<Pick<ServerTutorialState, "status" | "currentStep">>,
): Promise<ServerTutorialState | false> {
  return askOrFalse(
    "[tutorial] PATCH",
    ServerTutorialStateSchema,
    () => authPatch(tutorialPath(key), jsonBody(change)),
    feedWording,
  );
}

/**
 * The key is encoded so that a slash or question mark in it stays part of one path segment.
 */
function tutorialPath(key: string): string {
  return `/client-state/me/tutorial/${encodeURIComponent(key)}`;
}
