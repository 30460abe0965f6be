/*
 * Checks the clock's two modes and its text format. A real match is advanced tick by tick around
 * the end of the spawn phase, where counting begins.
 */
import { expect, it } from "vitest";
import { pageMatch } from "../../render/testing/pageMatch";
import { matchSeconds, secondsToHms } from "./matchClock";

it.each([
  [undefined, ["00:00", "00:00", "00:01"]],
  [10, ["10:00", "10:00", "09:59"]],
])(
  "starts the clock after the spawn phase, with a limit of %s minutes",
  (maxTimerValue, expected) => {
    const { match, advance } = pageMatch(
      { map: ["r."], players: { red: {} }, fromSpawnPhase: true, config: { maxTimerValue } },
      "red",
    );
    const spawnTurns = match.game.config().numSpawnPhaseTurns();
    // Ten ticks make a second. Nine ticks after the spawn phase still count as 0 seconds, and the
    // tenth makes it 1, so a limit of 10 minutes goes from 600 to 599 seconds, "09:59".
    const shown = [1, spawnTurns + 9, spawnTurns + 10].map((tick) => {
      while (match.game.ticks() < tick) advance();
      return secondsToHms(matchSeconds(match.game));
    });
    expect(shown).toEqual(expected);
  },
);

// 7265 seconds are 2 * 3600 + 65, hence two hours, one minute and five seconds.
it("shows hours only from one hour on", () => {
  expect([3599, 3600, 7265].map(secondsToHms)).toEqual(["59:59", "01:00:00", "02:01:05"]);
});
