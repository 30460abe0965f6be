import { buildMap } from "./buildMap";

/** Builds the maps it is sent, one by one, and answers each with what went wrong, if anything. */
process.on("message", ([source, target]: [string, string]) => {
  buildMap(source, target).then(
    () => process.send!(""),
    (error: Error) => process.send!(`${source} cannot be built: ${error.message}`),
  );
});
