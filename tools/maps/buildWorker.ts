import { buildMap } from "./buildMap";

/** Builds each map that it receives, and answers with an error message, or an empty text. */
process.on("message", ([source, target]: [string, string]) => {
  buildMap(source, target).then(
    () => process.send!(""),
    (error: Error) => process.send!(`${source} cannot be built: ${error.message}`),
  );
});
