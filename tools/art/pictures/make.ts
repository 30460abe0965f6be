/*
 * Creates the pictures for cards, backgrounds and links, and saves them under `public/images`.
 * Building the object starts the work for all pictures, and the loop then waits for them and
 * writes them one by one.
 */
import sharp from "sharp";
import { toSvg } from "../icons/Glyph";
import { glyphs } from "../icons/glyphs";
import { save } from "../kit/files";
import { duelCard, privateLobbyCard, soloCard } from "./cards";
import { randomMap } from "./randomMap";
import { background, sharePicture } from "./scenery";

/** The icon of the messenger's channel, without the messenger's logo. */
function chatMark(): Promise<Buffer> {
  // Both replacements rely on the exact attribute text from `toSvg`; without a match they silently
  // change nothing. The icon gets 88 of 128 pixels, with 20 left on both sides.
  const sign = toSvg(glyphs.chat, { colour: "#ffffff" })
    .replace("<svg ", '<svg x="20" y="22" ')
    .replace('width="24" height="24"', 'width="88" height="88"');
  const tile = `<svg xmlns="http://www.w3.org/2000/svg" width="128" height="128"><path fill="#1f9d7a" d="M0 0h128v128H0z"/>${sign}</svg>`;
  return sharp(Buffer.from(tile)).jpeg({ quality: 90 }).toBuffer();
}

export async function make(): Promise<void> {
  // Drawn below at a density of 288, four times the usual 72, so an icon 24 wide becomes 96
  // pixels.
  const stopTrading = Buffer.from(toSvg(glyphs.stopTrade, { colour: "#ffffff" }));
  const pictures = {
    "cards/solo.png": soloCard(),
    "cards/duel.png": duelCard(),
    "home/private-lobby-card.svg": privateLobbyCard(),
    "RandomMap.webp": randomMap(),
    "Background.webp": background(),
    "ShareImage.jpg": sharePicture(),
    "BaleIcon.jpg": chatMark(),
    "helpModal/stopTrading.webp": sharp(stopTrading, { density: 288 })
      .webp({ lossless: true })
      .toBuffer(),
  };
  for (const [name, picture] of Object.entries(pictures)) {
    await save(`public/images/${name}`, await picture);
  }
}
