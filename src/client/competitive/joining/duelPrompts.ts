/*
 * Decides when a player is asked to get ready for a duel, and makes the texts that go with a
 * challenge. A prompt is an event on the document, which is left out while a snooze for that
 * challenge id lasts. All snoozes share one key of the tab's storage as a JSON object, so each
 * change reads the whole map, edits it and writes it back. Other functions sort challenge
 * statuses, name the opponent, format the time left and resume a duel that the player is already
 * committed to.
 */
import type {
  DuelActiveCommitment,
  DuelChallenge,
  DuelParticipant,
} from "../../../protocol/services/duels";
import { fetchDuelActiveCommitment } from "../../api/services/duels";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { tabStore } from "../../foundation/storage";
import { translate } from "../../foundation/text/translate";

export interface DuelPrompt {
  challengeId: string;
  opponentDisplayName?: string;
  opponentElo?: number;
}

declare global {
  interface DocumentEventMap {
    "duel-challenge-prompt": CustomEvent<DuelPrompt>;
  }
}

/** Asks the player to get ready, unless the player has answered "not now" in the last 5 minutes. */
export function promptDuelReady(challenge: DuelChallenge): void {
  if (isDuelPromptSnoozed(challenge.id)) return;
  const opponent = opponentOf(challenge, challenge.role);
  dispatchDocumentEvent("duel-challenge-prompt", {
    challengeId: challenge.id,
    opponentDisplayName: opponent.displayName,
    opponentElo: opponent.elo ?? 0,
  } satisfies DuelPrompt);
}

export function repromptNegotiatingChallenge(challenge: DuelChallenge | null | undefined): void {
  if (challenge?.status === "negotiating") promptDuelReady(challenge);
}

export function challengeOpponentName(challenge: DuelChallenge, role: string | null | undefined) {
  return opponentOf(challenge, role).displayName;
}

/**
 * Any role other than "challenger", null included, is treated as the challenged side, so the
 * challenger is returned.
 */
function opponentOf(challenge: DuelChallenge, role: string | null | undefined): DuelParticipant {
  return role === "challenger" ? challenge.challengee : challenge.challenger;
}

/** Called if the service refuses a challenge because the player already has a duel. */
export async function handleAlreadyCommitted(
  resumeActiveCommitment: (commitment: DuelActiveCommitment) => Promise<void>,
): Promise<void> {
  showMessage(translate("duel_challenge.already_committed"), "amber", 5000);
  const commitment = await fetchDuelActiveCommitment();
  if (commitment.ok) await resumeActiveCommitment(commitment.data);
}

export function isOpenChallengeStatus(status: string): boolean {
  return status === "pending" || status === "accepted";
}

/**
 * Statuses such as "negotiating" or "aborted" are neither open nor live, so one check isn't the
 * opposite of the other.
 */
export function isLiveChallengeStatus(status: string): boolean {
  return status === "starting" || status === "in_game";
}

export function challengeExpiryText(expiresAt: string | number): string {
  const minutesLeft = (new Date(expiresAt).getTime() - Date.now()) / 60_000;
  // The negated comparison also catches NaN, which an unreadable date gives. With `minutesLeft <=
  // 0`, such a date would go on and show "NaNm".
  if (!(minutesLeft > 0)) return translate("duel_challenge.expired_soon");
  const hours = Math.floor(minutesLeft / 60);
  const minutes = Math.floor(minutesLeft % 60);
  let time = `${minutes}m`;
  // From one day on, the minutes are dropped: 1530 minutes are 25 hours and 30 minutes, shown as
  // "1d 1h". Less than a minute shows "0m".
  if (hours >= 24) time = `${Math.floor(hours / 24)}d ${hours % 24}h`;
  else if (hours > 0) time = `${hours}h ${minutes}m`;
  return translate("duel_challenge.expires_in", { time });
}

const snoozeKey = "duel_prompt_snooze_v1";
const duelPromptSnoozeMs = 300_000;

export function snoozeDuelPrompt(challengeId: string): void {
  const snoozes = readDuelPromptSnoozes();
  snoozes.set(challengeId, Date.now() + duelPromptSnoozeMs);
  writeDuelPromptSnoozes(snoozes);
}

/** Allows prompts for this duel again. */
export function endDuelPromptSnooze(challengeId: string): void {
  const snoozes = readDuelPromptSnoozes();
  if (snoozes.delete(challengeId)) writeDuelPromptSnoozes(snoozes);
}

export function isDuelPromptSnoozed(challengeId: string): boolean {
  const snoozes = readDuelPromptSnoozes();
  const end = snoozes.get(challengeId);
  if (!end) return false;
  if (Date.now() < end) return true;
  // An ended snooze is deleted when it is looked up. Those of other challenges stay stored until
  // they are looked up or ended themselves.
  endDuelPromptSnooze(challengeId);
  return false;
}

/** When each snooze ends, in milliseconds since 1970, by challenge id. */
function readDuelPromptSnoozes(): Map<string, number> {
  try {
    const stored: unknown = JSON.parse(tabStore.get(snoozeKey) ?? "{}");
    // Arrays are excluded because `Object.entries` would turn their indexes into challenge ids.
    // Text that can't be parsed also counts as no snoozes, and the next write replaces it.
    const isRecord = typeof stored === "object" && stored !== null && !Array.isArray(stored);
    return new Map(isRecord ? Object.entries(stored) : []);
  } catch {
    return new Map();
  }
}

function writeDuelPromptSnoozes(snoozes: Map<string, number>): void {
  tabStore.set(snoozeKey, JSON.stringify(Object.fromEntries(snoozes)));
}
