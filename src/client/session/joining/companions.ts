import type { JoinLobbyDetail } from "../JoinLobbyDetail";

/** Takes new players through the tutorial before they meet others. */
export interface TutorialGate {
  shouldBypassTutorialGate(detail: JoinLobbyDetail): boolean;
  /** May run a whole match. False when the player is not to join now. */
  ensureTutorialBeforeMultiplayer(detail: Partial<JoinLobbyDetail>): Promise<boolean>;
  /** The tutorial's match is over before its time. Without one it has no effect. */
  finishTutorialMatch(outcome: "failed"): void;
  reconcileTutorialState(): Promise<void>;
}

/** Tells the duel service who is there to be challenged. */
export interface DuelEvents {
  connectDuelEvents(): void;
  disconnectDuelEvents(): void;
}

/** Says whether the player may look for a ranked opponent now, and else why not. */
export interface RankedGate {
  rankedMatchmakingPrecheck(validateUsername: () => boolean): Promise<{ ok: boolean }>;
}

/**
 * What goes along with every join. Each takes its place here when the page has it;
 * without them a player simply plays.
 */
export const companions: { tutorial: TutorialGate; duels: DuelEvents; ranked: RankedGate } = {
  tutorial: {
    shouldBypassTutorialGate: () => true,
    ensureTutorialBeforeMultiplayer: async () => true,
    finishTutorialMatch: () => {},
    reconcileTutorialState: async () => {},
  },
  duels: {
    connectDuelEvents: () => {},
    disconnectDuelEvents: () => {},
  },
  ranked: {
    rankedMatchmakingPrecheck: async (validateUsername) => ({ ok: validateUsername() }),
  },
};
