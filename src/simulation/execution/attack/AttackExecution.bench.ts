import { bench, describe } from "vitest";
import { plains } from "../../testing/drawnMaps";
import { testGame } from "../../testing/testGame";
import { AttackExecution } from "./AttackExecution";

// A border of 1000 tiles that moves at full speed, as late in a match on a large map.
describe("one tick of an attack along 1000 tiles", () => {
  for (const [name, targetID] of [
    ["on a player", "blue"],
    ["on unowned land", null],
  ] as const) {
    const { players, begin, tick } = testGame({
      map: plains(1000, 2000),
      players: {
        red: { troops: 1e12, land: [0, 0, 1000, 200] },
        blue: { troops: 1e6, land: targetID === null ? [0, 1990, 1000, 10] : [0, 200, 1000, 1800] },
      },
    });
    begin(new AttackExecution(1e11, players.red, targetID));
    bench(name, () => void tick(), {
      iterations: 300,
      time: 0,
      warmupIterations: 50,
      warmupTime: 0,
    });
  }
});
