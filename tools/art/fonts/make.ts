/*
 * Produces the font files in public/fonts. It draws a bitmap font as a sheet of letters with an
 * XML description of where each letter lies, copies web fonts out of the packages in
 * tools/art/node_modules, and writes a style sheet and a licence text beside them. The steps run
 * one after another, and a missing package makes the whole run fail.
 */
import { copyFile, readFile } from "node:fs/promises";
import { join } from "node:path";
import { projectRoot, save } from "../kit/files";
import { PixelCanvas } from "../kit/PixelCanvas";
import { ink } from "../style";
import { glyphs } from "./glyphs";

/**
 * The XML names the picture by this value, so both files must be saved under it.
 */
const name = "round_6x6_modified";
const cell = 16;
const columns = 13;
/**
 * The sheet is 208 pixels wide. Its height has room for 7 full rows of 16 pixels, which is 91
 * entries with the space; PixelCanvas drops what is drawn below the edge without an error.
 */
const sheet = { width: columns * cell, height: 114 };
/** At this font size, one pixel of the sheet is one pixel on the screen. */
const size = 14;

/** Draws a white letter with a dark outline, which is readable on land of any colour. */
function drawGlyph(rows: string[]): PixelCanvas {
  const glyph = new PixelCanvas(cell, cell);
  // Centres the letter, taking the width from its first row. Each mark becomes 2 by 2 pixels, so 5
  // marks are 10 pixels wide and start at 3.
  const left = (cell - rows[0].length * 2) / 2;
  rows.forEach((row, y) => {
    [...row].forEach((character, x) => {
      if (character === "#") glyph.fill(left + x * 2, 2 + y * 2, 2, 2, "#ffffff");
    });
  });
  // The outline follows the shape as it is now, so it has to come after all the fills.
  glyph.outline(ink.outline);
  return glyph;
}

const escapes: Record<string, string> = { "<": "&lt;", ">": "&gt;", "&": "&amp;", '"': "&quot;" };

async function makeMapFont(): Promise<void> {
  const letters = glyphs
    .trim()
    .split("\n")
    .map((line) => line.split(" "));
  const picture = new PixelCanvas(sheet.width, sheet.height);
  // The fields of a line are separated by spaces, so the space itself cannot be listed there and
  // is put in front. It is entry 0 and is not drawn, which is why entry 14 takes letters[13] and
  // lies at x 16, y 16.
  const entries = [" ", ...letters.map(([letter]) => letter)].map((letter, index) => {
    const x = (index % columns) * cell;
    const y = Math.floor(index / columns) * cell;
    if (index > 0) picture.draw(drawGlyph(letters[index - 1].slice(1)), x, y);
    const character = escapes[letter] ?? letter;
    return `    <char id="${letter.charCodeAt(0)}" x="${x}" y="${y}" width="${cell}" height="${cell}" xoffset="0" yoffset="0" xadvance="14" page="0" chnl="15" letter="${character}"/>`;
  });
  const xml = `<?xml version="1.0" encoding="UTF-8"?>
<font>
  <info face="${name}" size="${size}" bold="0" italic="0" charset="" unicode="1" stretchH="100" smooth="0" aa="1" padding="0,0,0,0" spacing="0,0"/>
  <common lineHeight="15" base="16" scaleW="${sheet.width}" scaleH="${sheet.height}" pages="1" packed="0"/>
  <pages>
    <page id="0" file="${name}.png"/>
  </pages>
  <chars count="${entries.length}">
${entries.join("\n")}
  </chars>
</font>
`;
  await save(`public/fonts/${name}.png`, await picture.png());
  await save(`public/fonts/${name}.xml`, xml);
}

const packages = join(projectRoot, "tools/art/node_modules");

const persianFaces = ["Vazirmatn-Regular", "Vazirmatn-Medium", "Vazirmatn-Bold"];

/** The font Overpass has one file for each script, and a style sheet that lists them. */
async function copyOverpass(): Promise<void> {
  const overpass = join(packages, "@fontsource-variable/overpass");
  const styles = (await readFile(join(overpass, "index.css"), "utf8"))
    .replaceAll("Overpass Variable", "Overpass")
    .replaceAll("./files/", "./")
    .replaceAll("woff2-variations", "woff2");
  // Reads the file names from the changed text: the pattern only matches after "./files/" has
  // become "./".
  for (const [, file] of styles.matchAll(/url\(\.\/([^)]+)\)/g)) {
    await copyFile(join(overpass, "files", file), join(projectRoot, "public/fonts", file));
  }
  await save("public/fonts/overpass.css", styles);
}

export async function make(): Promise<void> {
  // This goes first because save creates public/fonts if needed, while copyFile does not create
  // folders.
  await makeMapFont();
  for (const face of persianFaces) {
    const source = join(packages, "vazirmatn/fonts/webfonts", `${face}.woff2`);
    await copyFile(source, join(projectRoot, "public/fonts", `${face}.woff2`));
  }
  await copyOverpass();
  const licence = await readFile(join(packages, "vazirmatn/OFL.txt"), "utf8");
  const owners =
    "Copyright 2021 The Overpass Project Authors (https://github.com/RedHatOfficial/Overpass)\n";
  await save("public/fonts/OFL.txt", owners + licence);
}
