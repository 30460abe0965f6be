// The project's main job. Until the game has its page, that is a match on the World map.
import { installPackages, run } from "./setup.mjs";

const match = ["--no-install", "tsx", "tools/match/play.ts", ...process.argv.slice(2)];
process.exitCode = installPackages() && run("npx", match) ? 0 : 1;
