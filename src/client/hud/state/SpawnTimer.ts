/*
 * Fills the top bar with one segment during the spawn phase and, in team matches, with one segment
 * per team afterwards. `TopBar` calls `measure` on each tick and announces the bar when the list
 * changes between empty and filled.
 */
import { customElement } from "lit/decorators.js";
import { GameMode, type Team } from "../../../protocol/vocabulary";
import { SpawnBarVisibilityEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { GameView } from "../../session/view/GameView";
import { type BarSegment, TopBar } from "./TopBar";

/** Shows the progress of the spawn phase, and later in team matches each team's share of land. */
@customElement("spawn-timer")
export class SpawnTimer extends TopBar {
  protected override measure({ game }: MatchContext): readonly BarSegment[] {
    const rules = game.config();
    if (game.inSpawnPhase()) {
      // At tick 75 of 300, the bar covers a quarter of the width.
      const share = game.ticks() / rules.numSpawnPhaseTurns();
      return [{ share, color: "rgba(0, 128, 255, 0.7)" }];
    }
    return rules.gameConfig().gameMode === GameMode.Team ? teamShares(game) : [];
  }

  protected override announcement(visible: boolean): SpawnBarVisibilityEvent {
    return new SpawnBarVisibilityEvent(visible);
  }
}

function teamShares(game: GameView): BarSegment[] {
  const tilesByTeam = new Map<Team, number>();
  let total = 0;
  for (const player of game.players()) {
    const team = player.team();
    // Players without a team count in neither sum, so the shares of the teams add up to 1.
    if (team === null) continue;
    const tiles = player.numTilesOwned();
    tilesByTeam.set(team, (tilesByTeam.get(team) ?? 0) + tiles);
    total += tiles;
  }
  // Before any team has land, an empty list hides the bar and avoids dividing 0 by 0.
  if (total === 0) return [];
  const theme = game.config().theme();
  return Array.from(tilesByTeam, ([team, tiles]) => ({
    share: tiles / total,
    color: theme.teamColor(team).toRgbString(),
  }));
}

declare global {
  interface HTMLElementTagNameMap {
    "spawn-timer": SpawnTimer;
  }
}
