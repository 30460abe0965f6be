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
/** A war at the border, with content in every panel. */
const TICK = 3030;
const SCALE = 1.3;
/** The map paints large changes over many frames, and is finished after this time. */
const SETTLING_MS = 1200;

/** The first player is the one at this page, and does well in this match. */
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
  // Refuses `--help` and all other options before it takes a picture.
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
      window.match.showTile(scale, place?.x, place?.y);
    }, SCALE);
    await page.waitForTimeout(SETTLING_MS);
    await mkdir(dirname(file), { recursive: true });
    await sharp(await page.screenshot())
      .webp({ quality: 80 })
      .toFile(file);
  });
});
