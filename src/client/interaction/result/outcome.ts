import type { WinUpdate } from "../../../protocol/match/gameUpdates";
import type { Winner } from "../../../protocol/match/winner";
import { teamColorName } from "../../foundation/text/matchLabels";
import { translate } from "../../foundation/text/translate";
import { computeOutcomeDigest, newReportId } from "../../session/connection/reportIdentity";
import { SendWinnerEvent } from "../../session/events/intentEvents";
import type { GameView } from "../../session/view/GameView";

/** The end of a match, as one of its players sees it. */
export interface Outcome {
  readonly winner: Winner[0];
  readonly title: string;
  readonly isWin: boolean;
  /** What the server has to hear of it. */
  readonly report: SendWinnerEvent;
}

/** Null for a winner whom this page does not know. */
export function outcomeOf(win: WinUpdate, game: GameView): Outcome | null {
  const [winner, name] = win.winner;
  switch (winner) {
    case "team": {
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
      return { winner, title, isWin, report: signedReport(["player", name], win, game) };
    }
  }
}

function signedReport(
  winner: Winner,
  { allPlayersStats, gameEndTick }: WinUpdate,
  game: GameView,
): SendWinnerEvent {
  return new SendWinnerEvent(
    winner,
    allPlayersStats,
    gameEndTick,
    newReportId(game.gameID()),
    computeOutcomeDigest(winner, allPlayersStats, gameEndTick),
  );
}
