import {
  connectDuelEvents,
  disconnectDuelEvents,
  setDuelEventsInGame,
} from "../../competitive/duels/duelEvents";
import { startDuelInboxBadgePoller } from "../../competitive/duels/duelInboxBadge";
import { rankedMatchmakingPrecheck } from "../../competitive/ranked/rankedMatchmakingPrecheck";
import { onWhereaboutsChange } from "../../foundation/page/whereabouts";
import { companions } from "../../session/joining/companions";
import { pages } from "../pages";

/** Connects duels and ranked matches to the code that joins matches. */
export function installCompetition(): void {
  companions.duels = {
    connectDuelEvents: () => {
      // The first event may be for this page, so load its code before. Unlike `loadElement`, this
      // never reloads the page, which would end a match or lobby.
      const pageLoad = pages["duel-challenge-start-modal"].load().catch(() => {});
      void pageLoad.then(connectDuelEvents);
    },
    disconnectDuelEvents,
  };
  onWhereaboutsChange(({ place, isAlone }) => place !== "home" && !isAlone, setDuelEventsInGame);
  companions.ranked = {
    rankedMatchmakingPrecheck: (validateUsername) =>
      rankedMatchmakingPrecheck({ validateUsername }),
  };
  startDuelInboxBadgePoller();
}
