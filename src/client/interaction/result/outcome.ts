/*
 * Turns a win update into what the result shows and the message that reports the winner to the
 * server. outcomeOf branches on the kind of winner, compares it with the player at this page and
 * builds title and report together. Player and nation victories go through signedReport, which
 * adds a report id and a digest; team victories are reported without them.
 */
import type { WinUpdate } from "../../../protocol/match/gameUpdates";
import type { Winner } from "../../../protocol/match/winner";
import { teamColorName } from "../../foundation/text/matchLabels";
import { translate } from "../../foundation/text/translate";
import { computeOutcomeDigest, newReportId } from "../../session/connection/reportIdentity";
import { SendWinnerEvent } from "../../session/events/intentEvents";
import type { GameView } from "../../session/view/GameView";

/** The result of a match for the player at this page. */
export interface Outcome {
  readonly winner: Winner[0];
  readonly title: string;
  readonly isWin: boolean;
  /** The message that reports the winner to the server. */
  readonly report: SendWinnerEvent;
}

/** Null if this page doesn't know the winner. */
export function outcomeOf(win: WinUpdate, game: GameView): Outcome | null {
  const [winner, name] = win.winner;
  switch (winner) {
    case "team": {
      // Without a player at this page the left side is undefined, which equals no team name, so
      // the result reads as another team's victory.
      const isWin = game.myPlayer()?.team() === name;
      const title = isWin
        ? translate("win_modal.your_team")
        : translate("win_modal.other_team", { team: teamColorName(name) });
      const report = new SendWinnerEvent(win.winner, win.allPlayersStats, win.gameEndTick);
      return { winner, title, isWin, report };
    }
    case "nation": {
      const title = translate("win_modal.nation_won", { nation: name });
      return { winner, title, isWin: false, report: signedReport(win.winner, win, game) };
    }
    case "player": {
      const player = game.playerByClientID(name);
      if (!player) return null;
      const isWin = name === game.myClientID();
      const title = isWin
        ? translate("win_modal.you_won")
        : translate("win_modal.other_won", { player: player.name() });
      // The tuple is rebuilt from the kind and the client id, so any further elements of
      // win.winner enter neither the report nor its digest.
      return { winner, title, isWin, report: signedReport(["player", name], win, game) };
    }
  }
}

function signedReport(
  winner: Winner,
  { allPlayersStats, gameEndTick }: WinUpdate,
  game: GameView,
): SendWinnerEvent {
  // The digest is computed from the same winner, stats and end tick that the message carries. A
  // change to one of them has to reach both, or they no longer agree.
  return new SendWinnerEvent(
    winner,
    allPlayersStats,
    gameEndTick,
    newReportId(game.gameID()),
    computeOutcomeDigest(winner, allPlayersStats, gameEndTick),
  );
}
