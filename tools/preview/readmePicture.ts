import { mkdir } from "node:fs/promises";
import { dirname } from "node:path";
import { fileURLToPath } from "node:url";
import sharp from "sharp";
import { readArguments, runProgram } from "../commandLine";
import { localMaps } from "../match/localMaps";
import { newMatch } from "../match/options";
import { withPage } from "./openPage";
import type {} from "./page";

// Takes the picture of the README from a match of computer players:
//   node tools/run.mjs tools/preview/readmePicture.ts

const file = fileURLToPath(new URL("../../docs/match.webp", import.meta.url));
const size = { width: 1600, height: 900 };
/** A border war, with every panel telling something. */
const TICK = 3030;
const SCALE = 1.3;
/** After it the map has painted what it spreads over many frames. */
const SETTLING_MS = 1200;

/** The first, who sits at this screen, does well in this match. */
const players = ["Maren", "Falk", "Ilse", "Jonas", "Runa", "Tove"].map((username, index) => ({
  clientID: `player0${index}`,
  username,
}));
const match = newMatch({ map: "World", difficulty: "Easy", "game-id": "picture4" });
const startInfo = {
  ...match,
  lobbyCreatedAt: 0,
  players,
  aiControlledClientIDs: players.map(({ clientID }) => clientID),
};

await runProgram(async () => {
  // Whoever asks for help does not want new pictures.
  readArguments({});
  await localMaps(startInfo.config.gameMap);
  await withPage(size, async (page) => {
    await page.evaluate(async (info) => {
      await document.querySelector("lang-selector")?.changeLanguage("en");
      window.match = await window.preview.MatchPreview.create(info);
    }, startInfo);
    await page.evaluate((tick) => window.match.playTo(tick), TICK);
    await page.locator("game-left-sidebar button").first().click();
    await page.evaluate((scale) => {
      const place = window.match.game.myPlayer()?.nameLocation();
      window.match.look(scale, place?.x, place?.y);
    }, SCALE);
    await page.waitForTimeout(SETTLING_MS);
    await mkdir(dirname(file), { recursive: true });
    await sharp(await page.screenshot())
      .webp({ quality: 80 })
      .toFile(file);
  });
});
