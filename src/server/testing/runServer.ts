/*
 * Runs a server with short match times, set up by environment variables. The port is printed last,
 * so whoever reads it finds the `TEST_LOBBY` match already created.
 */
import { readSettings } from "../settings";
import { startServer } from "../startServer";
import { quickTimes } from "./quickTimes";

const { TURN_MS, TEST_LOBBY } = process.env;
const settings = readSettings(process.env);
const { port, backend } = await startServer({
  ...settings,
  matchTimes: {
    ...quickTimes,
    turn: Number(TURN_MS ?? quickTimes.turn),
    lobby: settings.matchTimes.lobby,
  },
});
if (TEST_LOBBY) {
  const { gameID, ...lobby } = JSON.parse(TEST_LOBBY);
  await backend.matches.create(gameID, lobby);
}
console.log(`port ${port}`);
