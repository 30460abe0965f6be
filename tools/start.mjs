// The project's main job. Until the game has its page, that is a match on the World map.
import { installPackages, run } from "./setup.mjs";

installPackages();
process.exitCode = run("npx", [
  "--no-install",
  "tsx",
  "tools/match/play.ts",
  ...process.argv.slice(2),
])
  ? 0
  : 1;
