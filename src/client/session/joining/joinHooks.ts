import type { JoinLobbyDetail } from "../JoinLobbyDetail";

/** Shows the tutorial to new players before their first match with others. */
export interface TutorialGate {
  shouldBypassTutorialGate(detail: JoinLobbyDetail): boolean;
  /** May first run a whole tutorial match. Returns false if the player must not join now. */
  ensureTutorialBeforeMultiplayer(detail: Partial<JoinLobbyDetail>): Promise<boolean>;
  /** Called when a tutorial match has ended early. Otherwise it does nothing. */
  finishTutorialMatch(outcome: "failed"): void;
  reconcileTutorialState(): Promise<void>;
}

/** The connection by which the duel service knows that the player can be challenged. */
export interface DuelEvents {
  connectDuelEvents(): void;
  disconnectDuelEvents(): void;
}

/** Checks whether the player may search for a ranked opponent, or else shows the reason. */
export interface RankedGate {
  rankedMatchmakingPrecheck(validateUsername: () => boolean): Promise<{ ok: boolean }>;
}

/**
 * Functions of other features that run during a join. When the page starts, these features replace
 * the defaults, which allow every join.
 */
export const joinHooks: { tutorial: TutorialGate; duels: DuelEvents; ranked: RankedGate } = {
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
