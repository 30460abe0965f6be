/*
 * Runs the two top bars in simulated matches and checks what they announce and measure. The first
 * test follows the pixel offsets that panels get over time, the second the land shares and the
 * events around a change of match.
 */
import { expect, it } from "vitest";
import { GameMode, TeamName } from "../../../protocol/vocabulary";
import { pageMatch } from "../../render/testing/pageMatch";
import {
  ImmunityBarVisibilityEvent,
  SpawnBarVisibilityEvent,
} from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import { ImmunityTimer } from "./ImmunityTimer";
import { SpawnTimer } from "./SpawnTimer";
import { TopBarOffset } from "./TopBarOffset";

/** Collects the pixels by which panels at the top edge are moved down. */
function followBars({ eventBus, signal }: MatchContext): number[] {
  const moves: number[] = [];
  const offset = new TopBarOffset((pixels) => moves.push(pixels));
  offset.listen(eventBus, signal);
  return moves;
}

it("shows the spawn phase, then the immunity, and moves panels only on changes", () => {
  const { match, advance } = pageMatch(
    {
      map: ["rrr."],
      players: { red: {} },
      fromSpawnPhase: true,
      config: { spawnImmunityDuration: 60 },
    },
    "red",
  );
  const moves = followBars(match);
  // The order matters for the expected offsets: on the tick when both bars change, the spawn bar
  // hides before the immunity bar appears.
  const bars = [new SpawnTimer(), new ImmunityTimer()];
  for (const bar of bars) bar.enterMatch(match);
  const spawnTurns = match.game.config().numSpawnPhaseTurns();
  const changes: [tick: number, pixels: number[]][] = [];
  for (let tick = 1; tick <= spawnTurns + 70; tick++) {
    advance();
    for (const bar of bars) bar.tick();
    // `splice` empties the list, so each entry holds only the moves of its own tick. Ticks without
    // a move leave no entry.
    if (moves.length > 0) changes.push([match.game.ticks() - spawnTurns, moves.splice(0)]);
  }
  // One bar is 7 pixels high. Tick 1 after the spawn phase gives 0 and then 7, and the immunity of
  // 60 turns ends at 60.
  expect(changes).toEqual([
    [1 - spawnTurns, [7]],
    [1, [0, 7]],
    [60, [0]],
  ]);
});

it("shows each team's share of the land, and is hidden when the next match begins", () => {
  const teamMatch = () =>
    pageMatch(
      {
        map: ["rrrb."],
        players: { red: { team: TeamName.Red }, blue: { team: TeamName.Blue } },
        config: { gameMode: GameMode.Team, playerTeams: 2 },
      },
      "red",
    );
  const { match, advance } = teamMatch();
  // The subclass makes the protected `measure` reachable. Red has three of the four owned tiles,
  // so its share is 0.75.
  const timer = new (class extends SpawnTimer {
    shares = () => this.measure(match).map(({ share }) => share);
  })();
  const events: object[] = [];
  match.eventBus.on(SpawnBarVisibilityEvent, (event) => events.push(event));
  match.eventBus.on(ImmunityBarVisibilityEvent, (event) => events.push(event));
  timer.enterMatch(match);
  advance();
  timer.tick();
  timer.tick();
  expect(timer.shares()).toEqual([0.75, 0.25]);
  // The new context keeps the old event bus, so the listeners above also get the event that hides
  // the bar. The second tick before it added no event, because the bar was already visible.
  timer.enterMatch({ ...match, game: teamMatch().match.game });
  expect(events).toEqual([{ visible: true }, { visible: false }]);
});
