import {
  connectDuelEvents,
  disconnectDuelEvents,
  setDuelEventsInGame,
} from "../../competitive/duels/duelEvents";
import { startDuelInboxBadgePoller } from "../../competitive/duels/duelInboxBadge";
import { rankedMatchmakingPrecheck } from "../../competitive/ranked/rankedMatchmakingPrecheck";
import { companions } from "../../session/joining/companions";
import { loadElement } from "../loadElements";

/** Duels and ranked matches take their places beside every join. */
export function installCompetition(): void {
  companions.duels = {
    connectDuelEvents: () => {
      // The first thing that is heard may be for this page.
      const answering = loadElement("duel-challenge-start-modal").catch(() => {});
      void answering.then(connectDuelEvents);
    },
    disconnectDuelEvents,
    setDuelEventsInGame,
  };
  companions.ranked = {
    rankedMatchmakingPrecheck: (validateUsername) =>
      rankedMatchmakingPrecheck({ validateUsername }),
  };
  startDuelInboxBadgePoller();
}
