import { buildMap } from "./buildMap";

/** Builds each map that it receives, and answers with an error message, or an empty text. */
process.on("message", async ([source, target]: [string, string]) => {
  const fault = await buildMap(source, target).then(
    () => "",
    (error: Error) => `${source} cannot be built: ${error.message}`,
  );
  // The server that has asked for the map may have ended.
  if (process.connected) process.send!(fault);
});
