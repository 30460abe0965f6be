import {
  connectDuelEvents,
  disconnectDuelEvents,
  setDuelEventsInGame,
} from "../../competitive/duels/duelEvents";
import { startDuelInboxBadgePoller } from "../../competitive/duels/duelInboxBadge";
import { rankedMatchmakingPrecheck } from "../../competitive/ranked/rankedMatchmakingPrecheck";
import { onPlayerStatusChange } from "../../foundation/page/playerStatus";
import { joinHooks } from "../../session/joining/joinHooks";
import { pages } from "../pages";

/** Connects duels and ranked matches to the code that joins matches. */
export function installCompetition(): void {
  joinHooks.duels = {
    connectDuelEvents: () => {
      // The first event may be for this page, so load its code before. Unlike `loadElement`, this
      // never reloads the page, which would end a match or lobby.
      const pageLoad = pages["duel-challenge-start-modal"].load().catch(() => {});
      void pageLoad.then(connectDuelEvents);
    },
    disconnectDuelEvents,
  };
  onPlayerStatusChange(({ status, isAlone }) => status !== "home" && !isAlone, setDuelEventsInGame);
  joinHooks.ranked = {
    rankedMatchmakingPrecheck: (validateUsername) =>
      rankedMatchmakingPrecheck({ validateUsername }),
  };
  startDuelInboxBadgePoller();
}
