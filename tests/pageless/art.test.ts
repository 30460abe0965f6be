/*
 * Checks the game's pictures on disk, without a browser, against the sizes, colours and positions
 * that the tests expect of them. Where single pixels matter, `pixelsOf` decodes a file and gives
 * access by coordinates, and `ownerGreys` builds on it to count the colours that are replaced by
 * the owner's. The other tests read only an image's metadata or file size, or compare names found
 * in the source code with the files that exist.
 */
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { join } from "node:path";
import sharp from "sharp";
import { describe, expect, it } from "vitest";
import { markerDesigns } from "../../src/client/render/structures/icons/structureShapes";

const publicFolder = join(import.meta.dirname, "../../public");
const sheetFolder = join(import.meta.dirname, "../../src/client/render/effectSheets");
const images = join(publicFolder, "images");

/**
 * Every pixel takes four bytes, also in files without transparency, because an alpha channel is
 * added. In a picture 9 pixels wide, pixel 2, 1 therefore starts at byte (1 * 9 + 2) * 4 = 44.
 * Coordinates are not checked: an x beyond the width reads from the next row. A pixel counts as
 * drawn as soon as it is not fully transparent.
 */
async function pixelsOf(file: string) {
  const { data, info } = await sharp(file)
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  const at = (x: number, y: number) => [
    ...data.subarray((y * info.width + x) * 4, (y * info.width + x) * 4 + 4),
  ];
  const isDrawn = (x: number, y: number) => at(x, y)[3] > 0;
  return { width: info.width, height: info.height, at, isDrawn };
}

/** Counts the pixels of the two greys that become the owner's colours. They must be opaque. */
async function ownerGreys(file: string) {
  const { width, height, at } = await pixelsOf(file);
  const found = { 180: 0, 70: 0 };
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const [red, green, blue, alpha] = at(x, y);
      // Only the exact values count. A grey of 181 is an ordinary colour of the picture and is
      // skipped.
      if (red !== green || green !== blue || (red !== 180 && red !== 70)) continue;
      expect(alpha, `${file} at ${x}, ${y}`).toBe(255);
      found[red]++;
    }
  }
  return found;
}

describe("unit sprites", () => {
  it.each([
    ["transportship", 9],
    ["warship", 11],
    ["samMissile", 3],
    ["atombomb", 5],
    ["hydrogenbomb", 7],
    ["tradeship", 9],
    ["mirv2", 9],
    ["trainEngine", 3],
    ["trainCarriage", 3],
    ["trainCarriageLoaded", 3],
  ])("%s is %i pixels wide and high and takes its owner's colour", async (name, size) => {
    const file = join(publicFolder, "sprites", `${name}.png`);
    const { width, height, hasProfile } = await sharp(file).metadata();
    // An embedded colour profile could shift the colours when the file is decoded, and the greys
    // have to match exactly.
    expect({ width, height, hasProfile }).toEqual({ width: size, height: size, hasProfile: false });
    const greys = await ownerGreys(file);
    // One of the two greys is enough for a unit.
    expect(greys[180] + greys[70]).toBeGreaterThan(0);
  });
});

describe("effect sheets", () => {
  it.each([
    ["MiniFire", 42, 13, 6],
    ["MiniSmoke", 44, 12, 4],
    ["MiniBigSmoke", 120, 16, 5],
    ["MiniSmokeAndFire", 144, 16, 6],
    ["MiniExplosion", 52, 12, 4],
    ["Dust", 27, 7, 3],
    ["UnitExplosion", 76, 19, 4],
    ["BuildingExplosion", 170, 15, 10],
    ["SinkingShip", 224, 14, 14],
    ["Nuke", 540, 60, 9],
    ["SAMExplosion", 432, 38, 9],
    ["Conquest", 210, 20, 10],
  ])(
    "%s is %i by %i and draws something in each of its %i frames",
    async (name, width, height, frames) => {
      const sheet = await pixelsOf(join(sheetFolder, `${name}.png`));
      expect([sheet.width, sheet.height]).toEqual([width, height]);
      for (let frame = 0; frame < frames; frame++) {
        // The frames lie side by side and have equal widths, so the width must be divisible by
        // their number. MiniFire has 42 / 6 = 7 pixels per frame, and its frame 2 covers x from 14
        // to 20.
        const left = (frame * width) / frames;
        let drawn = 0;
        for (let y = 0; y < height; y++) {
          for (let x = left; x < left + width / frames; x++) drawn += Number(sheet.isDrawn(x, y));
        }
        expect(drawn, `frame ${frame}`).toBeGreaterThan(0);
      }
    },
  );

  it("gives the sinking ship its owner's two colours", async () => {
    const greys = await ownerGreys(join(sheetFolder, "SinkingShip.png"));
    // The smaller count must be above zero, so both greys have to occur.
    expect(Math.min(greys[180], greys[70])).toBeGreaterThan(0);
  });
});

it("the page has every picture that its code names", () => {
  const folder = join(import.meta.dirname, "../../src/client");
  const code = readdirSync(folder, { recursive: true, encoding: "utf8" })
    .filter((file) => /(?<!\.test)\.(ts|css)$/.test(file))
    .map((file) => readFileSync(join(folder, file), "utf8"))
    .join();
  const paths = code.match(/\/images\/[\w/.-]+\.\w+/g) ?? [];
  const markers = Object.values(markerDesigns).map(({ icon }) => icon.path);
  // Most icons are named without their path. `icon("…")` is for markers, whose icons are PNG files.
  const names = /(?<=(?:hudIcon\(|icon: )")\w+(?=")|(?<=(?<!\bicon\()")\w+Icon\w*(?=")/g;
  const icons = (code.match(names) ?? []).map((name) => `/images/${name}.svg`);
  // Collects the missing files first, so that a failure lists all of them at once.
  const missing = [...paths, ...markers, ...icons].filter(
    (path) => !existsSync(join(publicFolder, path)),
  );
  expect(missing).toEqual([]);
});

describe("structures", () => {
  it.each([
    ["CityIcon", 16],
    ["FactoryUnit", 16],
    ["AnchorIcon", 16],
    ["ShieldIcon", 16],
    ["SamLauncherUnit", 18],
    ["MissileSiloUnit", 16],
  ])("%s is %i pixels wide and high", async (name, size) => {
    const { width, height } = await sharp(join(images, `${name}.png`)).metadata();
    expect([width, height]).toEqual([size, size]);
  });

  it.each(["port1", "cityAlt1", "factoryAlt1", "silo1", "fortAlt3", "silo4"])(
    "the picture of the building %s fits into a circle around the building's tile",
    async (name) => {
      const { width, height, isDrawn } = await pixelsOf(join(images, "buildings", `${name}.png`));
      expect([width, height]).toEqual([20, 20]);
      for (let y = 0; y < height; y++) {
        for (let x = 0; x < width; x++) {
          // Pixels are measured in blocks of 2 by 2, from a centre near the lower edge. The block
          // in the upper left corner is hypot(4.5, 8.5) = 9.62 away and must be empty, while the
          // one to its right, at 9.19, may be drawn. Only the two upper corners are out of reach
          // in this way.
          const distance = Math.hypot(Math.floor(x / 2) - 4.5, Math.floor(y / 2) - 8.5);
          if (isDrawn(x, y)) expect(distance, `pixel ${x}, ${y}`).toBeLessThanOrEqual(9.25);
        }
      }
    },
  );
});

it("the map's font has a picture of every letter", async () => {
  const letters = `ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789 +-=()[]{}<>/*:#%!?.,'"&$@`;
  const xml = readFileSync(join(publicFolder, "fonts/round_6x6_modified.xml"), "utf8");
  const sheet = await pixelsOf(join(publicFolder, "fonts/round_6x6_modified.png"));
  expect([sheet.width, sheet.height]).toEqual([208, 114]);
  for (const letter of letters) {
    // A letter that is not in the list gets no coordinates. Nothing then counts as drawn, and the
    // check below fails with that letter as its message.
    const [, x, y] =
      xml.match(new RegExp(`<char id="${letter.charCodeAt(0)}" x="(\\d+)" y="(\\d+)"`)) ?? [];
    let drawn = 0;
    // Walks through a field of 16 by 16 pixels with a single counter: cell 35 is column 3 in row
    // 2.
    for (let cell = 0; cell < 256; cell++) {
      drawn += Number(sheet.isDrawn(Number(x) + (cell % 16), Number(y) + Math.floor(cell / 16)));
    }
    // The space is the exception: its field must be empty.
    expect(drawn > 0, letter).toBe(letter !== " ");
  }
});

describe("icons", () => {
  const names = `AllianceIcon AllianceIconFaded AllianceIconWhite AllianceRequestBlackIcon
    AllianceRequestWhiteIcon BackIconWhite BattleshipIconWhite BoatIconWhite BuildIconWhite ChatIconWhite
    CityIconWhite CrownIcon CursorPriceIconWhite DarkModeIconWhite DisconnectedIcon DonateGoldIconWhite
    DonateTroopIconWhite EmbargoBlackIcon EmbargoWhiteIcon EmojiIconWhite ExitIconWhite ExplosionIconWhite
    FactoryIconWhite FastForwardIconSolidWhite GoldCoinIcon InfoIcon LeaderboardIconRegularWhite
    LeaderboardIconSolidWhite MedalIconWhite Megaphone MIRVIcon MissileSiloIconWhite MouseIconWhite
    MushroomCloudIconWhite music NinjaIconWhite NukeIconRed NukeIconWhite PauseIconWhite PlayIconWhite
    PortIcon ProfileIcon QuestionMarkIcon SamLauncherIconWhite SettingIconWhite ShieldIconWhite
    SirenIconWhite SoldierIcon StartTradingIconWhite StopTradingIconWhite SwordIcon SwordIconWhite
    TargetIcon TargetIconWhite TeamIconRegularWhite TeamIconSolidWhite TraitorIcon TraitorIconWhite
    TreeIconWhite XIcon`.split(/\s+/);
  // These have to be white as well, although their names do not say so.
  const alsoWhite = [
    "PortIcon",
    "MIRVIcon",
    "InfoIcon",
    "XIcon",
    "music",
    "SwordIcon",
    "SoldierIcon",
  ];

  /** These icons are drawn on land of any colour, so they have a dark outline. */
  const outlined = ["AllianceRequestWhiteIcon", "EmbargoWhiteIcon", "NukeIconWhite"];

  it("are 24 pixels wide and high, and white if they are tinted or named so", async () => {
    for (const name of names) {
      const { width, height, at, isDrawn } = await pixelsOf(join(images, `${name}.svg`));
      expect([width, height], name).toEqual([24, 24]);
      // An outlined icon has `White` in its name but also contains dark pixels, so it is exempt.
      const white =
        (name.includes("White") && !outlined.includes(name)) || alsoWhite.includes(name);
      let drawn = 0;
      for (let y = 0; y < height; y++) {
        for (let x = 0; x < width; x++) {
          if (!isDrawn(x, y)) continue;
          drawn++;
          // Compares the colour without the alpha value, so soft edges may be partly transparent
          // but must not be grey.
          if (white) expect(at(x, y).slice(0, 3), `${name} at ${x}, ${y}`).toEqual([255, 255, 255]);
        }
      }
      // At least 41 of the 576 pixels, so that an icon that is nearly empty does not pass.
      expect(drawn, name).toBeGreaterThan(40);
    }
  });

  it("include a faded alliance that covers the full one, in the rows that the countdown reveals", async () => {
    const render = (name: string) =>
      sharp(join(images, `${name}.svg`), { density: 300 })
        .extractChannel("alpha")
        .raw()
        .toBuffer({ resolveWithObject: true });
    const [full, faded] = [await render("AllianceIcon"), await render("AllianceIconFaded")];
    const { width, height } = full.info;
    full.data.forEach((alpha, pixel) => {
      // The same index has to mean the same place in both pictures, so they must have equal sizes.
      // Pixels at soft edges are not compared.
      if (alpha > 250) expect(faded.data[pixel]).toBeGreaterThan(0);
      // Almost invisible pixels do not count as part of the icon.
      if (alpha < 8) return;
      // The row as a share of the height. At 100 by 100 pixels, pixel 4250 lies in row 42, which
      // gives 0.42.
      const row = Math.floor(pixel / width) / height;
      expect(row).toBeGreaterThanOrEqual(0.19);
      expect(row).toBeLessThanOrEqual(0.82);
    });
  });

  it.each([
    ["tier-coin", 48],
    ["icon-level", 40],
    ["icon-public-tier", 40],
    ["icon-solo-medal", 40],
    ["icon-trophy", 40],
    ["icon-check", 24],
    ["milestone-10", 40],
    ["milestone-50", 40],
    ["milestone-100", 40],
    ["milestone-500", 40],
  ])("the profile's %s is %i units wide", async (name, size) => {
    const { width, height } = await sharp(join(images, "profile", `${name}.svg`)).metadata();
    expect([width, height]).toEqual([size, size]);
  });

  it("are smaller than 200 KB together", () => {
    // Reading a folder does not include its subfolders, so the profile icons are listed
    // separately.
    const icons = ["", "profile"].flatMap((folder) =>
      readdirSync(join(images, folder))
        .filter((file) => file.endsWith(".svg"))
        .map((file) => statSync(join(images, folder, file)).size),
    );
    expect(icons.reduce((sum, size) => sum + size, 0)).toBeLessThan(200_000);
  });
});

describe("pictures", () => {
  it.each([
    ["cards/solo.png", "png", 1.6],
    ["cards/duel.png", "png", 1.6],
    ["home/private-lobby-card.svg", "svg", 1.6],
    ["RandomMap.webp", "webp", 1.6],
    ["Background.webp", "webp", 16 / 9],
    ["ShareImage.jpg", "jpeg", 1200 / 630],
    ["BaleIcon.jpg", "jpeg", 1],
    ["QuellmarkLoadingMark.webp", "webp", 1],
    ["helpModal/stopTrading.webp", "webp", 1],
  ])("%s is a %s with an aspect ratio of %f", async (name, format, ratio) => {
    const picture = await sharp(join(images, name)).metadata();
    expect(picture.format).toBe(format);
    // Two digits allow a difference of less than 0.005: for 1.6, a ratio of 1.604 passes and 1.61
    // does not.
    expect(picture.width / picture.height).toBeCloseTo(ratio, 2);
  });

  it("of the app's icons are listed in the web manifest with their real sizes", async () => {
    const manifest = JSON.parse(readFileSync(join(publicFolder, "manifest.json"), "utf8"));
    const sizes = new Set<number>();
    for (const icon of manifest.icons) {
      const { width, height } = await sharp(join(publicFolder, icon.src)).metadata();
      expect(icon.sizes).toBe(`${width}x${height}`);
      sizes.add(width);
    }
    // The set drops repeated sizes, so several icons may share one. The order is that of their
    // first appearance in the manifest, with the small size before the large one.
    expect([...sizes]).toEqual([192, 512]);
  });
});
