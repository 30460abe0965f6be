/*
 * Plays one scripted match in a browser page and saves a WebP picture for each thing the help page
 * explains. `Scenario` drives the match by queuing orders and then playing ticks, while `Camera`
 * moves the view and saves parts of the page. Both work on the same page and the same
 * `window.match`, which `Scenario.open` creates, so that has to run first. `takeAll` is the script
 * itself: each picture depends on the orders, ticks, camera position and clicks before it, so its
 * steps can't be reordered freely.
 */
import { mkdir } from "node:fs/promises";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import type { Page } from "playwright-core";
import sharp from "sharp";
import type { IntentOf, IntentType } from "../../src/protocol/match/intents";
import { readArguments, runProgram } from "../commandLine";
import { localMaps } from "../match/localMaps";
import { newMatch } from "../match/options";
import { withPage } from "./openPage";
import type {} from "./page";

// Takes the pictures of the help page from a match that contains all that they show:
//   node tools/run.mjs tools/preview/helpPictures.ts

const folder = fileURLToPath(new URL("../../public/images/helpModal", import.meta.url));
const map = "Europe";
const size = { width: 1366, height: 768 };
/** Pixels per CSS pixel: enough for sharp pictures on every screen. */
const DENSITY = 2;

/** Where each player spawns. The first one is at this page. */
const players = {
  maren: { username: "Maren", x: 800, y: 700 },
  friend: { username: "Falk", x: 860, y: 640 },
  asker: { username: "Ilse", x: 740, y: 640 },
  traitor: { username: "Jonas", x: 740, y: 760 },
  enemy: { username: "Runa", x: 860, y: 760 },
} as const;
/**
 * Derived from `players`, so a new player needs an entry there and nowhere else. The keys keep the
 * order in which they are written, so "maren" stays first in the list given to the match.
 */
type Name = keyof typeof players;
const names = Object.keys(players) as Name[];
/**
 * Fills the name up to eight characters: "maren" becomes "maren000" and "traitor" becomes
 * "traitor0".
 */
const clientID = (name: Name) => name.padEnd(8, "0");

/**
 * A union with one member for each intent type, so the compiler checks the other fields of an
 * order against its `type`.
 */
type Order = { [Type in IntentType]: IntentOf<Type> }[IntentType];

class Scenario {
  /**
   * The tick that the match has been asked to reach, counted from its start. `playTo` takes such a
   * total, not a number of further ticks, so playing past `playOn` would make the two disagree.
   */
  private tick = 0;

  constructor(private readonly page: Page) {}

  /**
   * Creates the match, puts the players on the map and leaves it at tick 120, which is 20 before
   * the spawn orders and 100 after them.
   */
  async open(): Promise<void> {
    const { gameID, config } = newMatch({ map, bots: "150", "game-id": "helpPage" });
    const startInfo = {
      gameID,
      config: { ...config, donateGold: true, donateTroops: true },
      lobbyCreatedAt: 0,
      players: names.map((name) => ({
        clientID: clientID(name),
        username: players[name].username,
      })),
    };
    // This function runs in the browser and can't see variables of this program, so the start
    // information is passed as an argument. The language is set first, so that the texts in the
    // pictures are English.
    await this.page.evaluate(async (info) => {
      await document.querySelector("lang-selector")?.changeLanguage("en");
      window.match = await window.preview.MatchPreview.create(info);
    }, startInfo);
    await this.playOn(20);
    for (const name of names) {
      const { x, y } = players[name];
      const tile = await this.page.evaluate(({ x, y }) => window.match.game.ref(x, y), { x, y });
      await this.order(name, { type: "spawn", tile });
    }
    await this.playOn(100);
  }

  async playOn(ticks: number): Promise<void> {
    this.tick += ticks;
    await this.page.evaluate((tick) => window.match.playTo(tick), this.tick);
  }

  /**
   * Only queues the order. It needs a following `playOn` to show its effect, and orders queued
   * without one in between are played together. `void` keeps the result of `push` from being sent
   * back from the page.
   */
  async order(name: Name, order: Order): Promise<void> {
    const intent = { ...order, clientID: clientID(name) };
    await this.page.evaluate((intent) => void window.match.orders.push(intent), intent);
  }

  /** All players take free land. */
  async grow(rounds: number): Promise<void> {
    // Orders are given anew in each round. The 14 rounds that `takeAll` asks for take 14 * 30 =
    // 420 ticks, from tick 120 to 540.
    for (let round = 0; round < rounds; round++) {
      for (const name of names)
        await this.order(name, { type: "attack", targetID: null, troops: null });
      await this.playOn(30);
    }
  }

  /**
   * Recipients and targets are named by the ID that the game gives a player, not by the client ID
   * that marks the sender of an order. The match has to be open before this can look one up.
   */
  idOf(name: Name): Promise<string> {
    return this.page.evaluate(
      (id) => window.match.game.playerByClientID(id)?.id() ?? "",
      clientID(name),
    );
  }

  /**
   * An alliance takes a request from each side. The two ticks in between let the first request
   * arrive before the other player answers it with the same kind of order, so the whole takes four
   * ticks.
   */
  async ally(a: Name, b: Name): Promise<void> {
    await this.order(a, { type: "allianceRequest", recipient: await this.idOf(b) });
    await this.playOn(2);
    await this.order(b, { type: "allianceRequest", recipient: await this.idOf(a) });
    await this.playOn(2);
  }
}

/** A point that no panel covers. */
const middle = { x: size.width / 2, y: size.height / 2 };

class Camera {
  constructor(private readonly page: Page) {}

  /** `part` is an element's selector, or the size of a square in the middle of the page. */
  async take(file: string, part: string | number): Promise<void> {
    // The changes of the last tick are drawn in the next frames.
    await this.page.waitForTimeout(400);
    // The square is given in CSS pixels around the middle: a `part` of 224 starts at 683 - 112 =
    // 571 across and 384 - 112 = 272 down. Whatever should be in it must first be brought there,
    // as `lookAtName` does.
    const picture =
      typeof part === "string"
        ? await this.page.locator(part).first().screenshot()
        : await this.page.screenshot({
            clip: { x: middle.x - part / 2, y: middle.y - part / 2, width: part, height: part },
          });
    await sharp(picture)
      .webp({ quality: 88 })
      .toFile(join(folder, `${file}.webp`));
    console.log(file);
  }

  /** Shows a player's name in the middle, in a readable size. The leader's name by default. */
  async lookAtName(id?: string): Promise<void> {
    // Without an ID, or with one that no player has, the player with the most tiles is shown. A
    // player whose name has no place leaves the view where it was. Long names get smaller letters:
    // 5 characters give min(40, 68) = 40 pixels, 20 characters give 17.
    await this.page.evaluate((clientID) => {
      const { game } = window.match;
      const [leader] = game.playerViews().sort((a, b) => b.numTilesOwned() - a.numTilesOwned());
      const player = (clientID && game.playerByClientID(clientID)) || leader;
      const place = player.nameLocation();
      if (!place) return;
      const fontSize = Math.min(40, 340 / player.displayName().length);
      // The icons stand above the name.
      const scale = fontSize / place.size;
      // The view centers on a point a third of the letter height above the name, to leave room for
      // the icons. Dividing by the scale turns pixels into tiles: with 40 pixel letters and a
      // scale of 5, the point lies 40 / 3 / 5, or about 2.7 tiles, higher.
      window.match.showTile(scale, place.x, place.y - fontSize / 3 / scale);
    }, id);
  }
}

/** The ring menu, and the player card behind its upper button. */
async function takeMenus(page: Page, camera: Camera, ring: string, card: string): Promise<void> {
  // The menu belongs to whatever lies in the middle of the page, so the caller has to move the
  // camera to the player first. The second click, 68 pixels higher, hits the upper button of the
  // ring.
  await page.mouse.click(middle.x, middle.y, { button: "right" });
  await camera.take(ring, 220);
  await page.mouse.click(middle.x, middle.y - 68);
  await camera.take(card, "player-panel .player-card");
  await page.keyboard.press("Escape");
  await page.keyboard.press("Escape");
}

async function takeAll(page: Page): Promise<void> {
  const scenario = new Scenario(page);
  const camera = new Camera(page);
  await scenario.open();
  await scenario.grow(14);
  const [maren, enemy] = [await scenario.idOf("maren"), await scenario.idOf("enemy")];

  await camera.lookAtName();
  await scenario.playOn(30);
  await camera.take("crown", 224);
  await scenario.ally("maren", "friend");
  await scenario.ally("traitor", "friend");
  // Breaking an alliance needs one to break, which is why the traitor was allied with the friend
  // just before.
  await scenario.order("traitor", {
    type: "breakAlliance",
    recipient: await scenario.idOf("friend"),
  });
  await scenario.order("enemy", { type: "embargo", targetID: maren, action: "start" });
  // No answer is ordered for this request, so that it is still open when the picture is taken. The
  // ten ticks below play this order together with the two before it.
  await scenario.order("asker", { type: "allianceRequest", recipient: maren });
  await scenario.playOn(10);
  // The friend has to stay last: the camera remains on that player, and the ring menu for an ally
  // is opened there right after the loop.
  for (const [file, name] of [
    ["traitor2", "traitor"],
    ["embargo", "enemy"],
    ["allianceRequest", "asker"],
    ["ally2", "friend"],
  ] as const) {
    await camera.lookAtName(clientID(name));
    await camera.take(file, 224);
  }
  await takeMenus(page, camera, "radialMenuAlly", "infoMenu2Ally");
  // The last click left the mouse at the upper button's place. Moving it back near the middle puts
  // it over the friend's land again for the overlay.
  await page.mouse.move(middle.x, middle.y + 5);
  await scenario.playOn(5);
  await camera.take("playerInfoOverlay", "player-info-overlay .player-info");
  await camera.lookAtName(clientID("enemy"));
  await takeMenus(page, camera, "radialMenu2", "infoMenu2");

  // Taken before the attacks are ordered, so this panel shows the events up to the embargo and the
  // requests.
  await camera.take("eventsPanel", "events-display .hud-panel");
  await scenario.order("maren", { type: "attack", targetID: enemy, troops: null });
  await scenario.order("enemy", { type: "attack", targetID: null, troops: null });
  await scenario.playOn(5);
  await camera.take("eventsPanelAttack", "attacks-display .hud-panel");
  await camera.take("controlPanel", "control-panel");
  await camera.take("options2", "game-right-sidebar .hud-panel");
  await page.locator("game-left-sidebar button").first().click();
  await scenario.playOn(20);
  await camera.take("leaderboard2", "leader-board .board");
}

await runProgram(async () => {
  // Refuses `--help` and all other options before it takes pictures.
  readArguments({});
  await localMaps(newMatch({ map }).config.gameMap);
  // sharp doesn't create missing folders, so this one must exist before the first picture is
  // saved. `recursive` also accepts a folder that is already there.
  await mkdir(folder, { recursive: true });
  await withPage(size, async (page) => {
    // `withPage` sets only the width and height of the page, so the pixel density is set through
    // the browser's own protocol. This has to happen before `takeAll` opens the match and takes
    // pictures.
    const devtools = await page.context().newCDPSession(page);
    await devtools.send("Emulation.setDeviceMetricsOverride", {
      ...size,
      deviceScaleFactor: DENSITY,
      mobile: false,
    });
    await takeAll(page);
  });
});
