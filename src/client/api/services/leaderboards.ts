/*
 * Loads numbered pages of two leaderboards through one shared helper, which tells the end of the
 * list apart from a real failure.
 */
import { z } from "zod";
import {
  type PublicLobbyLeaderboardPage,
  PublicLobbyLeaderboardPageSchema,
  type RankedLeaderboardPage,
  RankedLeaderboardPageSchema,
} from "../../../protocol/services/leaderboards";
import { plainFetch } from "../http/apiFetch";
import { ask, logFailure, pageWording } from "./ask";

/** The first page is 1. Returns "reached_limit" for a page after the last one. */
export function fetchPublicLobbyLeaderboard(
  page: number,
): Promise<PublicLobbyLeaderboardPage | "reached_limit" | false> {
  return fetchPage(
    "fetchPublicLobbyLeaderboard",
    PublicLobbyLeaderboardPageSchema,
    `/leaderboard/public-lobby?page=${page}`,
  );
}

export function fetchPlayerLeaderboard(
  page: number,
): Promise<RankedLeaderboardPage | "reached_limit" | false> {
  return fetchPage(
    "fetchPlayerLeaderboard",
    RankedLeaderboardPageSchema,
    `/leaderboard/ranked?page=${page}`,
  );
}

/**
 * Recognizes the end by the wording of the service's message, so a change of that wording would
 * turn "reached_limit" into false.
 */
const AfterLastPageSchema = z.object({ message: z.string().includes("Page must be between") });

async function fetchPage<T>(
  call: string,
  schema: z.ZodType<T>,
  path: string,
): Promise<T | "reached_limit" | false> {
  const answer = await ask(schema, () => plainFetch(path));
  if (answer.ok) return answer.record;
  // `ask` gives "invalid" only after a successful status, so this message is recognized only in
  // such a response. It is an expected end and isn't logged.
  if (answer.reason === "invalid" && AfterLastPageSchema.safeParse(answer.body).success) {
    return "reached_limit";
  }
  logFailure(call, answer, pageWording);
  return false;
}
