/*
 * Plays one match of six computer players to five moments between ticks 3000 and 3120. At each it
 * prints the land, name position and attacks of the page's own player, and saves a screenshot
 * under /tmp/stories.
 */
import { fileURLToPath } from "node:url";
import sharp from "sharp";
import { runProgram } from "../commandLine";
import { localMaps } from "../match/localMaps";
import { newMatch } from "../match/options";
import { withPage } from "./openPage";
import type {} from "./page";

// Takes the picture of the README from a match at minute 8:
//   node tools/run.mjs tools/preview/readmePicture.ts

const file = fileURLToPath(new URL("../../docs/match.webp", import.meta.url));
const size = { width: 1600, height: 900 };
const TICK = 4800;

/** The computer plays for all of them. The first, who sits at this screen, does well in this match. */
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
  await localMaps(startInfo.config.gameMap);
  await withPage(size, async (page) => {
    await page.evaluate(async (info) => {
      await document.querySelector("lang-selector")?.changeLanguage("en");
      window.match = await window.preview.MatchPreview.create(info);
    }, startInfo);
    // The same match is played on from stop to stop, 30 ticks at a time.
    for (const t of [3000, 3030, 3060, 3090, 3120]) { await page.evaluate((tick) => window.match.playTo(tick), t);
    // Clicked at the first stop only. The page stays open, so the later pictures keep what the
    // click changed.
    if (t == 3000) await page.locator("game-left-sidebar button").first().click();
    // The values are joined to text inside the page, so only a string has to cross over to this
    // program.
    console.log(t, await page.evaluate(() => { const m = window.match.game.myPlayer()!; return [m.numTilesOwned(), JSON.stringify(m.nameLocation()), JSON.stringify(m.outgoingAttacks())].join(" ") }));
    for (const z of [1.3]) {
    await page.evaluate((z) => { const p = window.match.game.myPlayer()?.nameLocation(); window.match.look(z, p?.x, p?.y); }, z);
    // Gives the map time to finish painting after the view has changed.
    await page.waitForTimeout(1200);
    // The name holds tick and zoom, such as "d3000-1.3.png".
    await page.screenshot({ path: `/tmp/stories/d${t}-${z}.png` }); } }
  });
});
