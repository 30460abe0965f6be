import {
  connectDuelEvents,
  disconnectDuelEvents,
  setDuelEventsInGame,
} from "../../competitive/duels/duelEvents";
import { startDuelInboxBadgePoller } from "../../competitive/duels/duelInboxBadge";
import { rankedMatchmakingPrecheck } from "../../competitive/ranked/rankedMatchmakingPrecheck";
import { followPlayer } from "../../foundation/page/whereabouts";
import { companions } from "../../session/joining/companions";
import { pages } from "../pages";

/** Duels and ranked matches take their places beside every join. */
export function installCompetition(): void {
  companions.duels = {
    connectDuelEvents: () => {
      // The first thing that is heard may be for this page. No match or lobby is lost for it, as
      // it would be if the page started anew.
      const answering = pages["duel-challenge-start-modal"].load().catch(() => {});
      void answering.then(connectDuelEvents);
    },
    disconnectDuelEvents,
  };
  followPlayer(({ place, isAlone }) => place !== "home" && !isAlone, setDuelEventsInGame);
  companions.ranked = {
    rankedMatchmakingPrecheck: (validateUsername) =>
      rankedMatchmakingPrecheck({ validateUsername }),
  };
  startDuelInboxBadgePoller();
}
