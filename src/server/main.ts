/*
 * Starts the server with settings from the environment, logs its URL and closes it on a signal.
 */
import { readSettings } from "./settings";
import { startServer } from "./startServer";

const settings = readSettings(process.env);
const server = await startServer(settings);
const address = server.address();
const port = typeof address === "object" ? address?.port : settings.port;
console.log(`Quellmark runs at ${settings.apiBase || `http://localhost:${port}`}`);

for (const signal of ["SIGINT", "SIGTERM"] as const) {
  // With `once`, a second signal of the same kind meets Node's default and ends the process.
  process.once(signal, () => {
    server.close();
    server.closeAllConnections();
  });
}
