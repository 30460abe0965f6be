import { readSettings } from "../../src/server/settings";
import { startServer } from "../../src/server/startServer";
import { runProgram } from "../commandLine";
import { buildPage } from "./buildPage";
import { checkoutCommit } from "./checkoutCommit";
import { MapsOnDemand } from "./MapsOnDemand";

await runProgram(async () => {
  const settings = readSettings({
    ...process.env,
    GIT_COMMIT: process.env.GIT_COMMIT || checkoutCommit(),
  });
  buildPage();
  const maps = new MapsOnDemand();
  const server = await startServer(settings, {
    prepareMap: (directory, file) => maps.prepare(directory, file),
  });
  console.log(`Quellmark runs at ${settings.apiBase || `http://localhost:${server.port}`}`);

  const stop = () => void server.close().then(() => process.exit());
  for (const signal of ["SIGINT", "SIGTERM"] as const) process.once(signal, stop);
});
