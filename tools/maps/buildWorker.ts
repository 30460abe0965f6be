import { buildMap } from "./buildMap";

process.on("message", async ([source, target]: [string, string]) => {
  await buildMap(source, target);
  process.send!(target);
});
